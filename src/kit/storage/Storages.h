#pragma once
// Stores made of other stores, and more kinds of values for all of them.
#include <stdexcept>
#include <vector>

#include "base/Clock.h"
#include "base/storage/IStorage.h"
#include "base/text/SettingText.h"
#include "kit/Guid.h"

namespace base {

/// Reads from the first store that knows the key, under whatever kind, and writes to the first of all. What concerns a
/// whole store is done to each of them.
class MultiStorage final : public IStorage {
public:
    explicit MultiStorage(std::vector<Ref<IStorage>> storages) : Storages(std::move(storages)) {}
    const std::vector<Ref<IStorage>> Storages;

    // True when it is so for each; none is skipped.
    bool IsAvailable() override;
    bool Save() override;
    bool Load() override;
    bool Load(const Bytes& bytes) override;

    bool HasKey(const std::string& key) const override { return Find(key) != nullptr; }
    // Without a default they raise an error when no store knows the key.
    float GetFloat(const std::string& key) const override { return Known(key, "GetFloat").GetFloat(key); }
    std::int32_t GetInt(const std::string& key) const override { return Known(key, "GetInt").GetInt(key); }
    std::string GetString(const std::string& key) const override { return Known(key, "GetString").GetString(key); }
    bool GetBool(const std::string& key) const override { return Known(key, "GetBool").GetBool(key); }
    float GetFloat(const std::string& key, float defaultValue) const override;
    std::int32_t GetInt(const std::string& key, std::int32_t defaultValue) const override;
    std::string GetString(const std::string& key, std::string defaultValue) const override;
    bool GetBool(const std::string& key, bool defaultValue) const override;
    ZKDictionary<std::string, float> GetAllFloat(std::string_view keyPrefix) const override;
    ZKDictionary<std::string, std::int32_t> GetAllInt(std::string_view keyPrefix) const override;
    ZKDictionary<std::string, std::string> GetAllString(std::string_view keyPrefix) const override;
    ZKDictionary<std::string, bool> GetAllBool(std::string_view keyPrefix) const override;

    void SetFloat(const std::string& key, float value) override { First().SetFloat(key, value); }
    void SetInt(const std::string& key, std::int32_t value) override { First().SetInt(key, value); }
    void SetString(const std::string& key, std::string value) override { First().SetString(key, std::move(value)); }
    void SetBool(const std::string& key, bool value) override { First().SetBool(key, value); }

    void Clear() override;
    void DeleteAll() override;
    void DeleteKey(const std::string& key) override;

private:
    IStorage& First() const;
    const IStorage* Find(const std::string& key) const;
    const IStorage& Known(const std::string& key, std::string_view getter) const;
};

/// Knows whether a store was changed since it was last saved or loaded.
class ModifiedStorageDecorator final : public IStorage {
public:
    explicit ModifiedStorageDecorator(Ref<IStorage> storage);
    bool IsModified() const noexcept { return _isModified; }

    bool IsAvailable() override { return _storage->IsAvailable(); }
    bool Save() override { return Agreed(_storage->Save()); }
    bool Load() override { return Agreed(_storage->Load()); }
    bool Load(const Bytes& bytes) override { return Agreed(_storage->Load(bytes)); }

    bool HasKey(const std::string& key) const override { return _storage->HasKey(key); }
    float GetFloat(const std::string& key) const override { return _storage->GetFloat(key); }
    std::int32_t GetInt(const std::string& key) const override { return _storage->GetInt(key); }
    std::string GetString(const std::string& key) const override { return _storage->GetString(key); }
    bool GetBool(const std::string& key) const override { return _storage->GetBool(key); }
    float GetFloat(const std::string& key, float otherwise) const override {
        return _storage->GetFloat(key, otherwise);
    }
    std::int32_t GetInt(const std::string& key, std::int32_t otherwise) const override {
        return _storage->GetInt(key, otherwise);
    }
    std::string GetString(const std::string& key, std::string otherwise) const override {
        return _storage->GetString(key, std::move(otherwise));
    }
    bool GetBool(const std::string& key, bool otherwise) const override { return _storage->GetBool(key, otherwise); }
    ZKDictionary<std::string, float> GetAllFloat(std::string_view prefix) const override {
        return _storage->GetAllFloat(prefix);
    }
    ZKDictionary<std::string, std::int32_t> GetAllInt(std::string_view prefix) const override {
        return _storage->GetAllInt(prefix);
    }
    ZKDictionary<std::string, std::string> GetAllString(std::string_view prefix) const override {
        return _storage->GetAllString(prefix);
    }
    ZKDictionary<std::string, bool> GetAllBool(std::string_view prefix) const override {
        return _storage->GetAllBool(prefix);
    }

    void SetFloat(const std::string& key, float value) override { _storage->SetFloat(key, value), _isModified = true; }
    void SetInt(const std::string& key, std::int32_t value) override {
        _storage->SetInt(key, value), _isModified = true;
    }
    void SetString(const std::string& key, std::string value) override {
        _storage->SetString(key, std::move(value)), _isModified = true;
    }
    void SetBool(const std::string& key, bool value) override { _storage->SetBool(key, value), _isModified = true; }

    void Clear() override { _storage->Clear(), _isModified = false; }   // nothing is left in memory or persisted
    void DeleteAll() override { _storage->DeleteAll(), _isModified = true; }
    void DeleteKey(const std::string& key) override { _storage->DeleteKey(key), _isModified = true; }

private:
    bool Agreed(bool wasDone) {
        if (wasDone) _isModified = false;
        return wasDone;
    }
    Ref<IStorage> _storage;
    bool _isModified = false;
};

/// More kinds of values in any store. Long numbers and moments stand there as decimal text, identities in hexadecimal.
class IStorageExtensions {
public:
    /// The low 16 bits of the whole number.
    static std::uint16_t GetUShort(const IStorage& storage, const std::string& key) {
        return static_cast<std::uint16_t>(storage.GetInt(key));
    }
    static std::uint16_t GetUShort(const IStorage& storage, const std::string& key, std::uint16_t defaultValue) {
        return static_cast<std::uint16_t>(storage.GetInt(key, defaultValue));
    }
    static void SetLong(IStorage& storage, const std::string& key, std::int64_t value);
    /// Raises `std::invalid_argument` for a text that is no such number.
    static std::int64_t GetLong(const IStorage& storage, const std::string& key, std::int64_t defaultValue);
    static void SetGuid(IStorage& storage, const std::string& key, const Guid& value) {
        storage.SetString(key, value.ToText());
    }
    /// Raises `std::invalid_argument` for a text that is none.
    static Guid GetGuid(const IStorage& storage, const std::string& key, const Guid& defaultValue);
    static void SetDateTime(IStorage& storage, const std::string& key, DateTime value) {
        SetLong(storage, key, value.Ticks);
    }
    static DateTime GetDateTime(const IStorage& storage, const std::string& key, DateTime defaultValue) {
        return {GetLong(storage, key, defaultValue.Ticks)};
    }
    /// Stored by its name or its number. Raises `std::invalid_argument` for a text that is neither.
    template <class T>
    static T GetEnum(const IStorage& storage, const std::string& key) {
        return Named<T>(key, storage.GetString(key));
    }
    template <class T>
    static T GetEnum(const IStorage& storage, const std::string& key, T defaultValue) {
        if (!storage.HasKey(key)) return defaultValue;
        // The key may hold a value of another kind only.
        return Named<T>(key, storage.GetString(key, std::to_string(static_cast<std::int64_t>(defaultValue))));
    }

private:
    template <class T>
    static T Named(const std::string& key, const std::string& text) {
        if (const auto value = ParseEnum<T>(text, LetterCase::Exact)) return *value;
        throw std::invalid_argument("\"" + text + "\" under \"" + key + "\" names no value");
    }
};

}   // namespace base
