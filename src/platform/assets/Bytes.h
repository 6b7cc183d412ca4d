/*
 * Writes values, texts and arrays one after another into a string and reads them back. Nothing in
 * the block tells the types, so a reader has to take them in the order and with the types in which
 * they were put. Values are copied as they lie in memory, while texts and arrays have their count
 * in front. All reading goes through Next, which checks the length before it moves on.
 */
#pragma once
#include <bit>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Blocks of bytes that one machine bakes and another reads: little-endian, sizes in 32 bits.
namespace platform {
// Values are copied without swapping bytes, so the format holds only on such machines.
static_assert(std::endian::native == std::endian::little);

class ByteWriter {
public:
    std::string Bytes;

    template <class T>
        requires std::is_trivially_copyable_v<T>
    void Put(const T& value) {
        Bytes.append(reinterpret_cast<const char*>(&value), sizeof(T));
    }
    // Preferred to the template above for a string_view, so the size goes first: "ab" becomes 02
    // 00 00 00 61 62.
    void Put(std::string_view text) {
        Put(static_cast<std::uint32_t>(text.size()));
        Bytes.append(text);
    }
    template <class T>
        requires std::is_trivially_copyable_v<T>
    void Put(const std::vector<T>& values) {
        Put(static_cast<std::uint32_t>(values.size()));
        Bytes.append(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T));
    }
};

/// Throws std::out_of_range instead of reading over the end.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : _rest(bytes) {}
    std::size_t Left() const noexcept { return _rest.size(); }

    template <class T>
        requires std::is_trivially_copyable_v<T>
    T Take() {
        T value;
        // Copied rather than cast, because a value may begin at any address in the block.
        std::memcpy(&value, Next(sizeof(T)), sizeof(T));
        return value;
    }
    std::string TakeText() {
        const auto size = Take<std::uint32_t>();
        return std::string(Next(size), size);
    }
    template <class T>
        requires std::is_trivially_copyable_v<T>
    std::vector<T> TakeMany() {
        // Held in 64 bits so that the product below cannot wrap round in 32. Next checks it before
        // the vector is made, so a damaged count throws instead of asking for a huge amount of
        // memory.
        const std::uint64_t count = Take<std::uint32_t>();
        const char* from = Next(count * sizeof(T));
        std::vector<T> values(static_cast<std::size_t>(count));
        if (count) std::memcpy(values.data(), from, values.size() * sizeof(T));
        return values;
    }

private:
    const char* Next(std::uint64_t size) {
        // Thrown before anything is taken, so _rest stays as it was.
        if (size > _rest.size()) throw std::out_of_range("the block ends too early");
        const char* from = _rest.data();
        _rest.remove_prefix(static_cast<std::size_t>(size));
        return from;
    }
    std::string_view _rest;
};

}   // namespace platform
