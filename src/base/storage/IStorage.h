#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "base/Collections.h"
#include "base/Object.h"
#include "base/text/ConvertExtensions.h"

namespace base {

/// Small persistent data: whole numbers, floats, texts and flags under text keys. The four kinds have separate keys:
/// one key may hold a value of each. Setting changes memory only; `Save` persists.
class IStorage : public virtual Object {
public:
    /// Whether anything has been persisted.
    virtual bool IsAvailable() = 0;
    /// False: the data was not written.
    virtual bool Save() = 0;
    /// False: the persisted data could not be read, and the store is empty now.
    virtual bool Load() = 0;
    virtual bool Load(const Bytes& bytes) = 0;

    /// Whether a value of any kind stands under the key.
    virtual bool HasKey(const std::string& key) const = 0;

    // A key without a value of that kind gives the default; without one that is 0, an empty text or false.
    virtual float GetFloat(const std::string& key) const { return GetFloat(key, 0); }
    virtual float GetFloat(const std::string& key, float defaultValue) const = 0;
    virtual ZKDictionary<std::string, float> GetAllFloat(std::string_view keyPrefix) const = 0;
    virtual void SetFloat(const std::string& key, float value) = 0;

    virtual std::int32_t GetInt(const std::string& key) const { return GetInt(key, 0); }
    virtual std::int32_t GetInt(const std::string& key, std::int32_t defaultValue) const = 0;
    virtual ZKDictionary<std::string, std::int32_t> GetAllInt(std::string_view keyPrefix) const = 0;
    virtual void SetInt(const std::string& key, std::int32_t value) = 0;

    virtual std::string GetString(const std::string& key) const { return GetString(key, std::string()); }
    virtual std::string GetString(const std::string& key, std::string defaultValue) const = 0;
    virtual ZKDictionary<std::string, std::string> GetAllString(std::string_view keyPrefix) const = 0;
    virtual void SetString(const std::string& key, std::string value) = 0;

    virtual bool GetBool(const std::string& key) const { return GetBool(key, false); }
    virtual bool GetBool(const std::string& key, bool defaultValue) const = 0;
    virtual ZKDictionary<std::string, bool> GetAllBool(std::string_view keyPrefix) const = 0;
    virtual void SetBool(const std::string& key, bool value) = 0;

    /// Empties the store; one that persists by itself also removes what it persisted.
    virtual void Clear() = 0;
    /// Empties the store in memory.
    virtual void DeleteAll() = 0;
    /// Removes the value of one kind only: the first that the key holds of whole number, float, text, flag.
    virtual void DeleteKey(const std::string& key) = 0;
};

}   // namespace base
