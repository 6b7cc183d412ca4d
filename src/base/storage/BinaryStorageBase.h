#pragma once
#include <optional>

#include "base/storage/IStorage.h"

namespace base {

/// Keeps the values in memory and persists them together as one array of bytes. Derived classes say where that array
/// lives, and may pack it on its way out. A store is used by one thread at a time.
///
/// The layout is fixed, little-endian and without a header. Four sections follow each other: whole numbers, floats,
/// texts, flags. Each is a 32-bit count and its entries, a key and a value. Keys and texts are a 32-bit length in bytes
/// and their UTF-16 units, a flag is one byte.
class BinaryStorageBase : public IStorage {
public:
    /// False when packing or writing failed; what was persisted before then stays.
    bool Save() override;
    /// Persists what the store holds, for the first time. Whether that works shows when it is loaded.
    void Create() { Save(); }
    /// A store that has never been persisted is persisted empty first.
    bool Load() override;
    /// Reads an array in the layout, as `GetAsByteArray` gives it. False: it is damaged, and the store is empty now.
    bool Load(const Bytes& bytes) override;
    Bytes GetAsByteArray() const;
    /// The content for people to read.
    std::string GetAsString() const;

    bool HasKey(const std::string& key) const override;
    using IStorage::GetBool, IStorage::GetFloat, IStorage::GetInt, IStorage::GetString;
    float GetFloat(const std::string& key, float defaultValue) const override;
    ZKDictionary<std::string, float> GetAllFloat(std::string_view keyPrefix) const override;
    void SetFloat(const std::string& key, float value) override;
    std::int32_t GetInt(const std::string& key, std::int32_t defaultValue) const override;
    ZKDictionary<std::string, std::int32_t> GetAllInt(std::string_view keyPrefix) const override;
    void SetInt(const std::string& key, std::int32_t value) override;
    std::string GetString(const std::string& key, std::string defaultValue) const override;
    ZKDictionary<std::string, std::string> GetAllString(std::string_view keyPrefix) const override;
    void SetString(const std::string& key, std::string value) override;
    bool GetBool(const std::string& key, bool defaultValue) const override;
    ZKDictionary<std::string, bool> GetAllBool(std::string_view keyPrefix) const override;
    void SetBool(const std::string& key, bool value) override;

    void Clear() override { DeleteAll(); }
    void DeleteAll() override;
    void DeleteKey(const std::string& key) override;

protected:
    /// True when the array was written.
    virtual bool SaveBytes(const Bytes& data) = 0;
    /// Nothing: none was ever written.
    virtual std::optional<Bytes> LoadBytes() = 0;
    /// The place for compression or a cipher; what `PackData` makes, `UnpackData` takes apart.
    virtual Bytes PackData(Bytes data) { return data; }
    virtual Bytes UnpackData(Bytes data) { return data; }

private:
    void LoadFromBytes(const Bytes& bytes);

    ZKDictionary<std::string, std::int32_t> _ints;
    ZKDictionary<std::string, float> _floats;
    ZKDictionary<std::string, std::string> _strings;
    ZKDictionary<std::string, bool> _bools;
};

}   // namespace base
