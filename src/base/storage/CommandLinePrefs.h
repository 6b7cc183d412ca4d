#pragma once
#include <vector>

#include "base/storage/SettingsStorage.h"

namespace base {

/// The options of the command line as a store: `-name value` pairs, whose names may be written in any case. Setting one
/// changes it in memory only. An option without a value is left out, and a value cannot begin with a dash: there are no
/// negative numbers. What is asked for and missing, or no number, raises an error.
class CommandLinePrefs final : public SettingsStorage {
public:
    static constexpr std::string_view Prefix = "-";

    /// As `main` has them, the program's own name first. There are no options before `Load`.
    explicit CommandLinePrefs(std::vector<std::string> arguments) : _arguments(std::move(arguments)) {}

    /// Takes the options anew. Refuses a name that comes twice; the options before it stay.
    bool Load() override;
    using SettingsStorage::Load;

    bool HasKey(const std::string& key) const override { return m_args.ContainsKey(key); }
    float GetFloat(const std::string& key) const override;
    float GetFloat(const std::string& key, float defaultValue) const override;
    void SetFloat(const std::string& key, float value) override;
    std::int32_t GetInt(const std::string& key) const override;
    std::int32_t GetInt(const std::string& key, std::int32_t defaultValue) const override;
    void SetInt(const std::string& key, std::int32_t value) override;
    std::string GetString(const std::string& key) const override;
    std::string GetString(const std::string& key, std::string defaultValue) const override;
    void SetString(const std::string& key, std::string value) override { m_args.Set(key, std::move(value)); }
    bool GetBool(const std::string& key) const override;
    bool GetBool(const std::string& key, bool defaultValue) const override;
    void SetBool(const std::string& key, bool value) override { m_args.Set(key, value ? "True" : "False"); }

    void DeleteAll() override { m_args.Clear(); }
    void DeleteKey(const std::string&) override { Refuse("deleted one by one"); }

private:
    struct AnyCase {
        std::size_t operator()(const std::string& name) const;
        bool operator()(const std::string& a, const std::string& b) const;
    };
    std::vector<std::string> _arguments;
    ZKDictionary<std::string, std::string, AnyCase, AnyCase> m_args;
};

}   // namespace base
