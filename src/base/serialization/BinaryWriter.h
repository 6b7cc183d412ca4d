#pragma once
#include <algorithm>
#include <array>
#include <bit>
#include <concepts>
#include <cstdint>
#include <optional>
#include <ranges>
#include <span>
#include <string_view>
#include <utility>

#include "base/serialization/BinaryForms.h"
#include "base/text/ConvertExtensions.h"

namespace base {

struct IPAddress;

template <class T>
concept BinaryNumber = std::integral<T> || std::same_as<T, float> || std::same_as<T, double>;
/// Anything with items, but no text.
template <class T>
concept BinaryList = std::ranges::sized_range<T> && !std::convertible_to<const T&, std::string_view>;

/// Puts values behind each other as bytes. Each form is read back by the operation of `BinaryReader` that is named like
/// it.
///
/// Numbers are little-endian, a flag is one byte. A text is its length in bytes, seven bits in each byte and the lowest
/// first, then its UTF-8. A list is a 32-bit count and its items.
class BinaryWriter {
public:
    template <BinaryNumber T>
    void Write(T value) {
        if constexpr (std::same_as<T, bool>) {
            _data.push_back(value ? 1 : 0);
        } else {
            auto bytes = std::bit_cast<std::array<std::uint8_t, sizeof(T)>>(value);
            if constexpr (std::endian::native == std::endian::big) std::ranges::reverse(bytes);
            _data.insert(_data.end(), bytes.begin(), bytes.end());
        }
    }
    void Write(std::string_view text);
    void Write(const char* text) { Write(std::string_view(text)); }
    /// 64 bits: the time, and its kind in the highest two. Local time is written as UTC.
    void Write(StampedTime time);
    void Write(const Decimal& value) { WriteAll(value.Low, value.Middle, value.High, value.Flags); }
    /// A count, then 4 or 16 bytes.
    void Write(const IPAddress& address);
    template <IBinaryData T>
    void Write(const T& data) {
        data.WriteTo(*this);
    }
    template <BinaryList List>
    void Write(const List& list) {
        WriteCollection(list, [](BinaryWriter& writer, const auto& item) { writer.Write(item); });
    }
    template <class... Values>
    void WriteAll(const Values&... values) {
        (Write(values), ...);
    }

    void WriteByteArray(std::span<const std::uint8_t> data);
    /// `itemWriter(writer, item)` writes one.
    template <class List, class ItemWriter>
    void WriteCollection(const List& list, ItemWriter itemWriter) {
        WriteCount(std::ranges::size(list));
        for (const auto& item : list) itemWriter(*this, item);
    }
    template <class Dictionary, class KeyWriter, class ValueWriter>
    void WriteDictionary(const Dictionary& dictionary, KeyWriter keyWriter, ValueWriter valueWriter) {
        WriteCount(std::ranges::size(dictionary));
        for (const auto& [key, value] : dictionary) {
            keyWriter(*this, key);
            valueWriter(*this, value);
        }
    }
    template <class Dictionary>
    void WriteDictionary(const Dictionary& dictionary) {
        const auto plainly = [](BinaryWriter& writer, const auto& item) { writer.Write(item); };
        WriteDictionary(dictionary, plainly, plainly);
    }

    /// A flag that is 1 when the value is there, then the value.
    template <class T>
    void WriteNullable(const std::optional<T>& value) {
        Write(value.has_value());
        if (value) Write(*value);
    }
    /// A flag that is 1 when the record is missing; else 0 and the record. The opposite of a nullable value.
    template <IBinaryData T>
    void WriteIfAny(const T* data) {
        Write(data == nullptr);
        if (data) Write(*data);
    }

    /// What `dataWriter(writer)` writes, then the bytes that `hasher(bytes)` finds for it.
    template <class DataWriter, class Hasher>
    void WriteDataHashed(DataWriter dataWriter, Hasher hasher) {
        const std::size_t begin = _data.size();
        dataWriter(*this);
        const Bytes hash = hasher(CheckedBlock(std::span(_data).subspan(begin)));
        WriteByteArray(hash);
    }
    /// The same with a signature.
    template <class DataWriter, class Signer>
    void WriteDataSigned(DataWriter dataWriter, Signer signer) {
        WriteDataHashed(std::move(dataWriter), std::move(signer));
    }

    /// Raises `std::length_error` for more than 32 bits with a sign can count.
    void WriteCount(std::size_t count);
    const Bytes& Data() const noexcept { return _data; }
    Bytes Take() noexcept { return std::exchange(_data, {}); }

    /// Raises `std::length_error` if a count could not tell its length.
    static std::span<const std::uint8_t> CheckedBlock(std::span<const std::uint8_t> block);

private:
    Bytes _data;
};

}   // namespace base
