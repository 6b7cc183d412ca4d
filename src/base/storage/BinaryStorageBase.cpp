#include "base/storage/BinaryStorageBase.h"

#include <bit>
#include <stdexcept>

#include "base/Text.h"
#include "base/checks/Assert.h"

namespace base {
namespace {

class Writer {
public:
    void Write(std::int32_t value) {
        const auto bits = static_cast<std::uint32_t>(value);
        for (int shift = 0; shift < 32; shift += 8) _data.push_back(static_cast<std::uint8_t>(bits >> shift));
    }
    void Write(float value) { Write(std::bit_cast<std::int32_t>(value)); }
    void Write(bool value) { _data.push_back(value ? 1 : 0); }
    void Write(const std::string& value) {
        Write(static_cast<std::int32_t>(Utf16Count(value) * 2));
        for (std::string_view left = value; !left.empty();) {
            const char32_t character = TakeCharacter(left);
            if (character < 0x10000) {
                WriteUnit(character);
            } else {
                WriteUnit(0xD800 + ((character - 0x10000) >> 10));
                WriteUnit(0xDC00 + ((character - 0x10000) & 0x3FF));
            }
        }
    }
    template <class T>
    void WriteSection(const ZKDictionary<std::string, T>& section) {
        Write(static_cast<std::int32_t>(section.Count()));
        for (const auto& [key, value] : section) {
            Write(key);
            Write(value);
        }
    }
    Bytes Take() { return std::move(_data); }

private:
    void WriteUnit(char32_t unit) {
        _data.push_back(static_cast<std::uint8_t>(unit));
        _data.push_back(static_cast<std::uint8_t>(unit >> 8));
    }
    Bytes _data;
};

/// Raises on everything that does not fit the layout, before it takes memory for it.
class Reader {
public:
    explicit Reader(const Bytes& data) : _data(data) {}

    void Read(std::int32_t& value) {
        Need(4);
        std::uint32_t bits = 0;
        for (int shift = 0; shift < 32; shift += 8) bits |= std::uint32_t{_data[_at++]} << shift;
        value = static_cast<std::int32_t>(bits);
    }
    void Read(float& value) {
        std::int32_t bits = 0;
        Read(bits);
        value = std::bit_cast<float>(bits);
    }
    void Read(bool& value) {
        Need(1);
        value = _data[_at++] != 0;
    }
    void Read(std::string& value) {
        std::int32_t length = 0;
        Read(length);
        if (length < 0 || length % 2 != 0) Fail("a text of " + std::to_string(length) + " bytes");
        Need(static_cast<std::size_t>(length));
        const std::size_t end = _at + static_cast<std::size_t>(length);
        while (_at < end) {
            const char32_t unit = ReadUnit();
            const bool isHigh = unit >= 0xD800 && unit < 0xDC00, isLow = unit >= 0xDC00 && unit < 0xE000;
            const char32_t low = isHigh && _at < end ? PeekUnit() : 0;
            if (low >= 0xDC00 && low < 0xE000) {
                AppendCharacter(value, 0x10000 + ((unit - 0xD800) << 10) + (ReadUnit() - 0xDC00));
            } else {
                AppendCharacter(value, isHigh || isLow ? 0xFFFD : unit);
            }
        }
    }
    template <class T>
    void ReadSection(ZKDictionary<std::string, T>& section) {
        std::int32_t count = 0;
        Read(count);
        for (std::int32_t i = 0; i < count; ++i) {
            std::string key;
            T value{};
            Read(key);
            Read(value);
            section.Add(std::move(key), std::move(value));
        }
    }

private:
    [[noreturn]] void Fail(const std::string& what) const {
        throw std::runtime_error("The stored data is damaged at byte " + std::to_string(_at) + ": " + what);
    }
    void Need(std::size_t count) const {
        if (_data.size() - _at < count) Fail("it ends too early");
    }
    char32_t PeekUnit() const { return _data[_at] | char32_t{_data[_at + 1]} << 8; }
    char32_t ReadUnit() {
        const char32_t unit = PeekUnit();
        _at += 2;
        return unit;
    }

    const Bytes& _data;
    std::size_t _at = 0;
};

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
    Writer writer;
    writer.WriteSection(_ints);
    writer.WriteSection(_floats);
    writer.WriteSection(_strings);
    writer.WriteSection(_bools);
    return writer.Take();
}

void BinaryStorageBase::LoadFromBytes(const Bytes& bytes) {
    Reader reader(bytes);
    reader.ReadSection(_ints);
    reader.ReadSection(_floats);
    reader.ReadSection(_strings);
    reader.ReadSection(_bools);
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
    if (!IsAvailable()) Save();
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
