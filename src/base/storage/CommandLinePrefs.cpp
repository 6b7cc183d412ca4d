#include "base/storage/CommandLinePrefs.h"

#include "base/text/SettingText.h"

namespace base {
namespace {

template <class T>
T Parsed(const std::string& key, const std::string& text) {
    std::optional<T> value;
    if constexpr (std::is_same_v<T, bool>) value = ParseFlag(text);
    else value = ParseNumber<T>(Trimmed(text));
    if (value) return *value;
    throw std::invalid_argument("The option -" + key + " cannot be \"" + text + "\"; use " +
                                (std::is_same_v<T, bool>           ? "true or false"
                                 : std::is_same_v<T, std::int32_t> ? "a whole number"
                                                                   : "a number such as 1.5"));
}

}   // namespace

bool CommandLinePrefs::Load() {
    m_args.Clear();
    const auto isName = [](const std::string& argument) { return argument.starts_with(Prefix); };
    for (std::size_t i = 0; i + 1 < _arguments.size(); ++i) {
        if (isName(_arguments[i]) && !isName(_arguments[i + 1]))
            m_args.Add(_arguments[i].substr(Prefix.size()), _arguments[i + 1]);
    }
    return true;
}

float CommandLinePrefs::GetFloat(const std::string& key) const { return Parsed<float>(key, m_args.At(key)); }
float CommandLinePrefs::GetFloat(const std::string& key, float defaultValue) const {
    return HasKey(key) ? GetFloat(key) : defaultValue;
}
void CommandLinePrefs::SetFloat(const std::string& key, float value) { m_args.Set(key, NumberText(value)); }
std::int32_t CommandLinePrefs::GetInt(const std::string& key) const {
    return Parsed<std::int32_t>(key, m_args.At(key));
}
std::int32_t CommandLinePrefs::GetInt(const std::string& key, std::int32_t defaultValue) const {
    return HasKey(key) ? GetInt(key) : defaultValue;
}
void CommandLinePrefs::SetInt(const std::string& key, std::int32_t value) { m_args.Set(key, NumberText(value)); }
std::string CommandLinePrefs::GetString(const std::string& key) const { return m_args.At(key); }
std::string CommandLinePrefs::GetString(const std::string& key, std::string defaultValue) const {
    return HasKey(key) ? GetString(key) : defaultValue;
}
bool CommandLinePrefs::GetBool(const std::string& key) const { return Parsed<bool>(key, m_args.At(key)); }
bool CommandLinePrefs::GetBool(const std::string& key, bool defaultValue) const {
    return HasKey(key) ? GetBool(key) : defaultValue;
}

std::size_t CommandLinePrefs::AnyCase::operator()(const std::string& name) const {
    return std::hash<std::string>()(ToLower(name));
}
bool CommandLinePrefs::AnyCase::operator()(const std::string& a, const std::string& b) const {
    return EqualsIgnoreCase(a, b);
}

}   // namespace base
