#include "base/storage/BinaryStorageBase.h"

#include <stdexcept>

#include "base/Text.h"
#include "base/checks/Assert.h"
#include "base/serialization/BinaryReader.h"

namespace base {
namespace {

// Texts have a form of their own here: UTF-16 behind their length in bytes.
void Write(BinaryWriter& writer, const std::string& value) {
    writer.WriteCount(Utf16Count(value) * 2);
    const auto writeUnit = [&](char32_t unit) { writer.Write(static_cast<std::uint16_t>(unit)); };
    for (std::string_view left = value; !left.empty();) {
        const char32_t character = TakeCharacter(left);
        if (character < 0x10000) {
            writeUnit(character);
        } else {
            writeUnit(0xD800 + ((character - 0x10000) >> 10));
            writeUnit(0xDC00 + ((character - 0x10000) & 0x3FF));
        }
    }
}
template <BinaryNumber T>
void Write(BinaryWriter& writer, T value) {
    writer.Write(value);
}

std::string ReadText(BinaryReader& reader) {
    const auto length = reader.Read<std::int32_t>();
    if (length < 0 || length % 2 != 0) reader.Fail("a text of " + std::to_string(length) + " bytes");
    const auto bytes = reader.Take(static_cast<std::size_t>(length));
    const auto unitAt = [&](std::size_t at) {
        return at < bytes.size() ? static_cast<char32_t>(bytes[at] | bytes[at + 1] << 8) : 0;
    };
    std::string text;
    for (std::size_t at = 0; at < bytes.size(); at += 2) {
        const char32_t unit = unitAt(at), low = unitAt(at + 2);
        const bool isHigh = unit >= 0xD800 && unit < 0xDC00, isLow = unit >= 0xDC00 && unit < 0xE000;
        if (isHigh && low >= 0xDC00 && low < 0xE000) {
            AppendCharacter(text, 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00));
            at += 2;
        } else {
            AppendCharacter(text, isHigh || isLow ? 0xFFFD : unit);
        }
    }
    return text;
}

template <class T>
void WriteSection(BinaryWriter& writer, const ZKDictionary<std::string, T>& section) {
    const auto write = [](BinaryWriter& to, const auto& value) { Write(to, value); };
    writer.WriteDictionary(section, write, write);
}
template <class T>
void ReadSection(BinaryReader& reader, ZKDictionary<std::string, T>& section) {
    reader.ReadDictionary(section, ReadText, [](BinaryReader& from) {
        if constexpr (std::is_same_v<T, std::string>) return ReadText(from);
        else return from.Read<T>();
    });
}

template <class T>
T ValueOr(const ZKDictionary<std::string, T>& values, const std::string& key, T defaultValue) {
    const T* value = values.Find(key);
    return value ? *value : std::move(defaultValue);
}

template <class T>
ZKDictionary<std::string, T> WithPrefix(const ZKDictionary<std::string, T>& values, std::string_view keyPrefix) {
    ZKDictionary<std::string, T> found;
    for (const auto& [key, value] : values)
        if (key.starts_with(keyPrefix)) found.Add(key, value);
    return found;
}

std::string Shown(std::int32_t value) { return std::to_string(value); }
std::string Shown(float value) { return NumberText(value); }
std::string Shown(bool value) { return value ? "True" : "False"; }
std::string Shown(const std::string& value) { return value; }

template <class T>
std::string Listed(std::string_view kind, const ZKDictionary<std::string, T>& values) {
    std::string list = "- " + std::string(kind) + " fields (" + std::to_string(values.Count()) + "):\n";
    for (const auto& [key, value] : values) list += key + " = " + Shown(value) + "\n";
    return list;
}

}   // namespace

Bytes BinaryStorageBase::GetAsByteArray() const {
    BinaryWriter writer;
    WriteSection(writer, _ints);
    WriteSection(writer, _floats);
    WriteSection(writer, _strings);
    WriteSection(writer, _bools);
    return writer.Take();
}

void BinaryStorageBase::LoadFromBytes(const Bytes& bytes) {
    BinaryReader reader(bytes);
    ReadSection(reader, _ints);
    ReadSection(reader, _floats);
    ReadSection(reader, _strings);
    ReadSection(reader, _bools);
}

std::string BinaryStorageBase::GetAsString() const {
    return Listed("int", _ints) + Listed("float", _floats) + Listed("string", _strings) + Listed("bool", _bools);
}

bool BinaryStorageBase::Save() {
    Bytes data;
    try {
        data = PackData(GetAsByteArray());
    } catch (const std::exception& error) {
        Assert::Throw("Error while encrypt data! Exception:\n" + std::string(error.what()));
        return false;
    }
    return SaveBytes(data);
}

bool BinaryStorageBase::Load() {
    DeleteAll();
    if (!IsAvailable()) Create();
    try {
        std::optional<Bytes> data = LoadBytes();
        if (!data) throw std::runtime_error("nothing is stored");
        LoadFromBytes(UnpackData(std::move(*data)));
        return true;
    } catch (const std::exception& error) {
        Assert::Throw("Error while loading progress! " + std::string(error.what()));
        DeleteAll();
        return false;
    }
}

bool BinaryStorageBase::Load(const Bytes& bytes) {
    DeleteAll();
    try {
        LoadFromBytes(bytes);
        return true;
    } catch (const std::exception&) {
        Assert::Throw("Error while loading progress!");
        DeleteAll();
        return false;
    }
}

bool BinaryStorageBase::HasKey(const std::string& key) const {
    return _ints.ContainsKey(key) || _floats.ContainsKey(key) || _strings.ContainsKey(key) || _bools.ContainsKey(key);
}

float BinaryStorageBase::GetFloat(const std::string& key, float defaultValue) const {
    return ValueOr(_floats, key, defaultValue);
}
std::int32_t BinaryStorageBase::GetInt(const std::string& key, std::int32_t defaultValue) const {
    return ValueOr(_ints, key, defaultValue);
}
std::string BinaryStorageBase::GetString(const std::string& key, std::string defaultValue) const {
    return ValueOr(_strings, key, std::move(defaultValue));
}
bool BinaryStorageBase::GetBool(const std::string& key, bool defaultValue) const {
    return ValueOr(_bools, key, defaultValue);
}

ZKDictionary<std::string, float> BinaryStorageBase::GetAllFloat(std::string_view keyPrefix) const {
    return WithPrefix(_floats, keyPrefix);
}
ZKDictionary<std::string, std::int32_t> BinaryStorageBase::GetAllInt(std::string_view keyPrefix) const {
    return WithPrefix(_ints, keyPrefix);
}
ZKDictionary<std::string, std::string> BinaryStorageBase::GetAllString(std::string_view keyPrefix) const {
    return WithPrefix(_strings, keyPrefix);
}
ZKDictionary<std::string, bool> BinaryStorageBase::GetAllBool(std::string_view keyPrefix) const {
    return WithPrefix(_bools, keyPrefix);
}

void BinaryStorageBase::SetFloat(const std::string& key, float value) { _floats.Set(key, value); }
void BinaryStorageBase::SetInt(const std::string& key, std::int32_t value) { _ints.Set(key, value); }
void BinaryStorageBase::SetString(const std::string& key, std::string value) { _strings.Set(key, std::move(value)); }
void BinaryStorageBase::SetBool(const std::string& key, bool value) { _bools.Set(key, value); }

void BinaryStorageBase::DeleteAll() {
    _ints.Clear();
    _floats.Clear();
    _strings.Clear();
    _bools.Clear();
}

void BinaryStorageBase::DeleteKey(const std::string& key) {
    static_cast<void>(_ints.Remove(key) || _floats.Remove(key) || _strings.Remove(key) || _bools.Remove(key));
}

}   // namespace base
