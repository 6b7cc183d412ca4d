#pragma once
#include <algorithm>
#include <stdexcept>
#include <string>

#include "base/Collections.h"
#include "base/serialization/BinaryWriter.h"
#include "base/text/IPAddressUtils.h"

namespace base {

/// Bytes that are not what their reader expects.
class BinaryError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Takes apart what a `BinaryWriter` wrote. `Read<T>()` gives numbers, texts, moments, decimals, addresses, records and
/// lists of them. Damaged bytes raise a `BinaryError` before memory is taken for what they promise.
class BinaryReader {
public:
    /// The bytes must outlive the reader.
    explicit BinaryReader(std::span<const std::uint8_t> data) : _data(data) {}

    template <class T>
    T Read() {
        if constexpr (std::same_as<T, bool>) {
            return Take(1)[0] != 0;
        } else if constexpr (BinaryNumber<T>) {
            std::array<std::uint8_t, sizeof(T)> bytes;
            std::ranges::copy(Take(sizeof(T)), bytes.begin());
            if constexpr (std::endian::native == std::endian::big) std::ranges::reverse(bytes);
            return std::bit_cast<T>(bytes);
        } else if constexpr (std::same_as<T, std::string>) {
            return ReadText();
        } else if constexpr (std::same_as<T, StampedTime>) {
            return ReadTime();
        } else if constexpr (std::same_as<T, Decimal>) {
            return ReadDecimal();
        } else if constexpr (std::same_as<T, IPAddress>) {
            return ReadIPAddress();
        } else if constexpr (IBinaryData<T>) {
            T data;
            data.ReadFrom(*this);
            return data;
        } else {
            T list;
            if (Fill(list, ReadPlainly<typename T::value_type>) < 0) Fail("a list of less than nothing");
            return list;
        }
    }
    template <class... Values>
    void ReadAll(Values&... values) {
        ((values = Read<Values>()), ...);
    }

    Bytes ReadByteArray();
    // They replace what the container holds; a negative count counts as none. `itemReader(reader)` gives one item.
    template <class List>
    List& ReadList(List& list) {
        list.clear();
        Fill(list, ReadPlainly<typename List::value_type>);
        return list;
    }
    /// Leaves the list as it is if not even the count can be read.
    template <class List, class ItemReader>
    void ReadCollection(List& list, ItemReader itemReader) {
        Fill(list, itemReader);
    }
    /// Refuses a key that comes twice. For the maps of the standard library, too.
    template <class Dictionary, class KeyReader, class ValueReader>
    void ReadDictionary(Dictionary& dictionary, KeyReader keyReader, ValueReader valueReader) {
        dictionary = Dictionary();
        const auto count = Read<std::int32_t>();
        for (std::int32_t i = 0; i < count; ++i) {
            auto key = keyReader(*this);
            auto value = valueReader(*this);
            if constexpr (requires { dictionary.Add(std::move(key), std::move(value)); })
                dictionary.Add(std::move(key), std::move(value));
            else if (!dictionary.try_emplace(std::move(key), std::move(value)).second) Fail("a key that comes twice");
        }
    }
    template <class TKey, class TValue>
    void ReadDictionary(ZKDictionary<TKey, TValue>& dictionary) {
        ReadDictionary(dictionary, ReadPlainly<TKey>, ReadPlainly<TValue>);
    }

    template <class T>
    std::optional<T> ReadNullable() {
        return Read<bool>() ? std::optional(Read<T>()) : std::nullopt;
    }
    template <IBinaryData T>
    std::optional<T> ReadIfAny() {
        return Read<bool>() ? std::nullopt : std::optional(Read<T>());
    }

    /// False when the data is not what was hashed. What `dataReader(reader)` kept of it stands all the same.
    template <class DataReader, class Hasher>
    bool ReadDataHashed(DataReader dataReader, Hasher hasher) {
        return ReadDataSigned(std::move(dataReader), [&](std::span<const std::uint8_t> data, const Bytes& hash) {
            return hasher(data) == hash;
        });
    }
    /// `signVerifier(data, signature)` decides.
    template <class DataReader, class SignVerifier>
    bool ReadDataSigned(DataReader dataReader, SignVerifier signVerifier) {
        const std::size_t begin = _at;
        dataReader(*this);
        const auto data = BinaryWriter::CheckedBlock(_data.subspan(begin, _at - begin));
        return signVerifier(data, ReadByteArray());
    }

    /// The ticks of a moment; others than the calendar has are refused.
    DateTime ReadTicks();
    std::span<const std::uint8_t> Take(std::size_t count);
    std::span<const std::uint8_t> TakeRest() { return Take(_data.size() - _at); }
    bool StartsWith(std::span<const std::uint8_t> bytes) const {
        return std::ranges::equal(_data.subspan(_at, std::min(bytes.size(), _data.size() - _at)), bytes);
    }
    bool IsAtEnd() const noexcept { return _at == _data.size(); }
    [[noreturn]] void Fail(const std::string& what) const;

private:
    template <class T>
    static T ReadPlainly(BinaryReader& reader) {
        return reader.Read<T>();
    }
    // The list grows with what arrives: a damaged count ends with the data.
    template <class List, class ItemReader>
    std::int32_t Fill(List& list, ItemReader itemReader) {
        const auto count = Read<std::int32_t>();
        list.clear();
        for (std::int32_t i = 0; i < count; ++i) list.push_back(itemReader(*this));
        return count;
    }
    std::string ReadText();
    StampedTime ReadTime();
    Decimal ReadDecimal();
    IPAddress ReadIPAddress();
    DateTime Checked(std::int64_t ticks) const;

    std::span<const std::uint8_t> _data;
    std::size_t _at = 0;
};

}   // namespace base
