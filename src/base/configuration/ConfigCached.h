#pragma once
#include <any>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <type_traits>

#include "base/Collections.h"
#include "base/TypeName.h"
#include "base/storage/SettingsStorage.h"
#include "base/text/SettingText.h"
#include "base/threads/DdMonitor.h"

namespace base {

/// The functions of a class that read one setting each, so that all can be read when the program starts:
///
///     struct Sizes {
///         static int Width() { return config.GetInt("Width"); }
///         float Scale() const { return _config.GetFloat("Scale"); }
///         using Settings = base::ConfigFields<&Sizes::Width, &Sizes::Scale>;
///     };
template <auto... Getters>
struct ConfigFields {};

/// Settings that arrive as text under keys, each fetched and converted once. Any thread may read. A key has one type:
/// reading it as another raises an error, as do a missing key without a default and a text that does not fit.
class ConfigCached {
public:
    /// Nothing for an unknown key. It is called under the lock.
    using ValueGetter = std::function<std::optional<std::string>(const std::string& key)>;
    /// Raises an error for a text that it cannot read.
    template <class T>
    using Converter = std::function<T(const std::string& text)>;

    explicit ConfigCached(ValueGetter configValueGetter) : m_configValueGetter(std::move(configValueGetter)) {}
    ConfigCached(const ConfigCached&) = delete;
    ConfigCached& operator=(const ConfigCached&) = delete;

    /// Without a converter the text is read as `ParseSetting` does. A value stands above the default, even a wrong one.
    template <class T>
    T Get(const std::string& key, const Converter<T>& converter = {}, const std::optional<T>& defaultValue = {}) {
        const auto cookie = DdMonitor::Lock(m_valueCacheLock);
        if (const Entry* known = m_valueCache.Find(key)) return Held<T>(key, known->Value);
        const auto text = m_configValueGetter(key);
        if (!text && !defaultValue) throw std::runtime_error("Config no value for key " + key);
        T value = text ? Converted(key, *text, converter) : *defaultValue;
        m_valueCache.Set(key, {value, [=](ConfigCached& newer) { newer.Get<T>(key, converter, defaultValue); }});
        return value;
    }
    template <class T>
    T TryGet(const std::string& key, const std::type_identity_t<T>& defaultValue, const Converter<T>& converter = {}) {
        return Get<T>(key, converter, defaultValue);
    }

    std::string GetString(const std::string& key) { return Get<std::string>(key); }
    bool GetBool(const std::string& key) { return Get<bool>(key); }
    std::int32_t GetInt(const std::string& key) { return Get<std::int32_t>(key); }
    std::uint32_t GetUInt(const std::string& key) { return Get<std::uint32_t>(key); }
    std::uint16_t GetUShort(const std::string& key) { return Get<std::uint16_t>(key); }
    float GetFloat(const std::string& key) { return Get<float>(key); }
    std::string GetString(const std::string& key, const std::string& otherwise) {
        return TryGet<std::string>(key, otherwise);
    }
    bool GetBool(const std::string& key, bool otherwise) { return TryGet<bool>(key, otherwise); }
    std::int32_t GetInt(const std::string& key, std::int32_t otherwise) { return TryGet<std::int32_t>(key, otherwise); }
    std::uint16_t GetUShort(const std::string& key, std::uint16_t otherwise) {
        return TryGet<std::uint16_t>(key, otherwise);
    }
    float GetFloat(const std::string& key, float otherwise) { return TryGet<float>(key, otherwise); }
    template <class T>
    T GetEnum(const std::string& key) {
        return Get<T>(key);
    }
    /// The parts between the separators; empty ones are left out. Every caller gets the same list.
    template <class T>
    std::shared_ptr<ZKList<T>> GetStringAsList(const std::string& key, char separator,
                                               const Converter<T>& converter = {}) {
        return Get<std::shared_ptr<ZKList<T>>>(key, [=](const std::string& text) {
            const auto list = std::make_shared<ZKList<T>>();
            for (const std::string& part : Split(text, separator))
                list->push_back(converter ? converter(part) : Standard<T>(part));
            return list;
        });
    }

    /// Whether a value is held or can be fetched.
    bool HasKey(const std::string& key);
    /// In memory, in place of what the source says.
    template <class T>
    void Set(const std::string& key, T value) {
        const auto cookie = DdMonitor::Lock(m_valueCacheLock);
        m_valueCache.Set(key, {std::move(value), {}});
    }
    /// The next read fetches it again.
    void Remove(const std::string& key);
    void RemoveAll();

    /// Forgets everything and goes on with another source.
    void LoadFrom(ValueGetter configGetter);
    /// Reads from its own source whatever the other has read, with the same types, converters and defaults. What was
    /// set there in memory is taken as it is. Ends with the first error.
    void CacheValuesLike(const ConfigCached& other);

    /// Reads all settings of a class once, so that a missing or wrong one is an error now.
    template <class Config>
    static void CheckAllFields(const Config& config) {
        [&]<auto... Getters>(ConfigFields<Getters...>) {
            (static_cast<void>(std::invoke(Getters, config)), ...);
        }(typename Config::Settings());
    }
    /// The same for a class whose functions are all static.
    template <class Config>
    static void CheckAllFields() {
        []<auto... Getters>(ConfigFields<Getters...>) {
            (static_cast<void>(Getters()), ...);
        }(typename Config::Settings());
    }

private:
    struct Entry {
        std::any Value;
        std::function<void(ConfigCached& newer)> ReadAgain;   // none for what was set in memory
    };

    template <class T>
    static T Held(const std::string& key, const std::any& value) {
        if (const T* held = std::any_cast<T>(&value)) return *held;
        throw std::invalid_argument("Config key " + key + " was read as another type than " +
                                    std::string(TypeName<T>()) + " before");
    }
    template <class T>
    static T Standard(const std::string& text) {
        if (auto value = ParseSetting<T>(text)) return *std::move(value);
        throw std::invalid_argument("\"" + text + "\" is none");
    }
    template <class T>
    static T Converted(const std::string& key, const std::string& text, const Converter<T>& converter) {
        try {
            if constexpr (SettingValue<T>) return converter ? converter(text) : Standard<T>(text);
            else return converter(text);
        } catch (const std::exception& error) {
            std::throw_with_nested(std::runtime_error("Config. Fail to parse key '" + key + "'-" +
                                                      std::string(TypeName<T>()) + ": " + error.what()));
        }
    }
    static std::vector<std::string> Split(const std::string& text, char separator);

    ValueGetter m_configValueGetter;
    ZKDictionary<std::string, Entry> m_valueCache;
    mutable DdLock m_valueCacheLock{"ConfigCached"};
};

/// A configuration as a store. Several may stand on one, each on its own thread.
class ConfigStorage final : public SettingsStorage {
public:
    explicit ConfigStorage(std::shared_ptr<ConfigCached> config) : _config(std::move(config)) {}

    bool Load() override { return true; }
    using SettingsStorage::Load;
    bool HasKey(const std::string& key) const override { return _config->HasKey(key); }
    float GetFloat(const std::string& key) const override { return _config->GetFloat(key); }
    float GetFloat(const std::string& key, float otherwise) const override { return _config->GetFloat(key, otherwise); }
    void SetFloat(const std::string& key, float value) override { _config->Set(key, value); }
    std::int32_t GetInt(const std::string& key) const override { return _config->GetInt(key); }
    std::int32_t GetInt(const std::string& key, std::int32_t otherwise) const override {
        return _config->GetInt(key, otherwise);
    }
    void SetInt(const std::string& key, std::int32_t value) override { _config->Set(key, value); }
    std::string GetString(const std::string& key) const override { return _config->GetString(key); }
    std::string GetString(const std::string& key, std::string otherwise) const override {
        return _config->GetString(key, otherwise);
    }
    void SetString(const std::string& key, std::string value) override { _config->Set(key, std::move(value)); }
    bool GetBool(const std::string& key) const override { return _config->GetBool(key); }
    bool GetBool(const std::string& key, bool otherwise) const override { return _config->GetBool(key, otherwise); }
    void SetBool(const std::string& key, bool value) override { _config->Set(key, value); }
    void DeleteAll() override { _config->RemoveAll(); }
    void DeleteKey(const std::string& key) override { _config->Remove(key); }

private:
    std::shared_ptr<ConfigCached> _config;
};

}   // namespace base
