#pragma once
#include "base/storage/BinaryStorageBase.h"
#include "engine/Fwd.h"
#include "platform/preferences/Preferences.h"

namespace engine {

/// The typed store of the game: every key goes straight into the preferences, behind a prefix. Each key holds one kind
/// of value, a flag is the whole number 0 or 1.
class PreferencesStorage final : public IStorage {
public:
    PreferencesStorage(platform::Preferences& preferences, std::string keyPrefix)
        : _preferences(preferences), _keyPrefix(std::move(keyPrefix)) {}

    bool IsAvailable() override { return true; }
    /// Another thread writes everything together, or nothing: then it says so in the log, and the next save tries
    /// again.
    bool Save() override;
    bool Load() override { return true; }
    bool HasKey(const std::string& key) const override { return _preferences.Has(Full(key)); }
    using IStorage::GetBool, IStorage::GetFloat, IStorage::GetInt, IStorage::GetString;

    float GetFloat(const std::string& key, float otherwise) const override {
        return _preferences.GetFloat(Full(key), otherwise);
    }
    void SetFloat(const std::string& key, float value) override { _preferences.SetFloat(Full(key), value); }
    std::int32_t GetInt(const std::string& key, std::int32_t otherwise) const override {
        return _preferences.GetInt(Full(key), otherwise);
    }
    void SetInt(const std::string& key, std::int32_t value) override { _preferences.SetInt(Full(key), value); }
    std::string GetString(const std::string& key, std::string otherwise) const override {
        return _preferences.GetText(Full(key), otherwise);
    }
    void SetString(const std::string& key, std::string value) override { _preferences.SetText(Full(key), value); }
    bool GetBool(const std::string& key, bool otherwise) const override { return GetInt(key, otherwise) == 1; }
    void SetBool(const std::string& key, bool value) override { SetInt(key, value); }

    /// Deletes the preferences of the whole program, those of other prefixes too.
    void DeleteAll() override { _preferences.DeleteAll(); }
    void DeleteKey(const std::string& key) override { _preferences.Delete(Full(key)); }

    // The preferences cannot list their keys, nor be replaced as a whole.
    bool Load(const Bytes& bytes) override;
    void Clear() override;
    ZKDictionary<std::string, float> GetAllFloat(std::string_view keyPrefix) const override;
    ZKDictionary<std::string, std::int32_t> GetAllInt(std::string_view keyPrefix) const override;
    ZKDictionary<std::string, std::string> GetAllString(std::string_view keyPrefix) const override;
    ZKDictionary<std::string, bool> GetAllBool(std::string_view keyPrefix) const override;

private:
    std::string Full(const std::string& key) const { return _keyPrefix + key; }

    platform::Preferences& _preferences;
    std::string _keyPrefix;
};

/// Keeps a whole store as one text under one key of the preferences, or in numbered pieces when it is long.
class BinaryStoragePreferences final : public BinaryStorageBase {
public:
    BinaryStoragePreferences(platform::Preferences& preferences, std::string key)
        : _preferences(preferences), _key(std::move(key)) {}

    bool IsAvailable() override { return !GetAvailableKeys().empty(); }
    void Clear() override;

    static constexpr std::size_t kChunkLength = 500'000;

protected:
    bool SaveBytes(const Bytes& data) override;
    std::optional<Bytes> LoadBytes() override;

private:
    std::string GetKey(std::size_t index) const { return _key + "_" + std::to_string(index); }
    std::vector<std::string> GetAvailableKeys() const;
    void DeleteAllKeys();

    platform::Preferences& _preferences;
    std::string _key;
};

}   // namespace engine
