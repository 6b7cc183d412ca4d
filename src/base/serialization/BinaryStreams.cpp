/*
 * Turns texts, moments, addresses and byte arrays into bytes and back. Each reading function
 * mirrors the layout of its writing partner, so a change to one needs the same change in the
 * other. Reading goes through `Take`, which checks what is left before it moves on, and bad values
 * end in `Fail`.
 */
#include <algorithm>
#include <limits>

#include "base/serialization/BinaryReader.h"

namespace base {
namespace {

// Greater than any tick of the calendar, so ticks fit below the kind, and a negative one can be
// stored by adding this.
constexpr std::int64_t kTicksOfKind = std::int64_t{1} << 62;   // the two highest bits are the kind
constexpr std::uint64_t kUtc = std::uint64_t{1} << 62, kLocal = std::uint64_t{1} << 63;

}   // namespace

DateTime StampedTime::ToUtc() const {
    if (Kind == DateTimeKind::Utc || Time == DateTime{}) return Time;   // "never" is so in every time zone
    // 01:00 on the first day, two hours east of Greenwich, would be an hour before the calendar
    // and becomes its first moment.
    return std::max(base::ToUtc(Time), DateTime{});
}

void BinaryWriter::Write(std::string_view text) {
    auto length = static_cast<std::uint32_t>(
        CheckedBlock({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()}).size());
    // Seven bits at a time, lowest first, with the high bit set while more follow: 300 becomes AC
    // 02.
    for (; length >= 0x80; length >>= 7) _data.push_back(static_cast<std::uint8_t>(length | 0x80));
    _data.push_back(static_cast<std::uint8_t>(length));
    _data.insert(_data.end(), text.begin(), text.end());
}

void BinaryWriter::Write(StampedTime time) {
    if (time.Kind != DateTimeKind::Local) {
        Write(static_cast<std::uint64_t>(time.Time.Ticks) | (time.Kind == DateTimeKind::Utc ? kUtc : 0));
        return;
    }
    // East of Greenwich, the first hours of the calendar lie before it in UTC.
    const std::int64_t ticks = ToUtc(time.Time).Ticks;
    Write(static_cast<std::uint64_t>(ticks < 0 ? ticks + kTicksOfKind : ticks) | kLocal);
}

void BinaryWriter::Write(const IPAddress& address) {
    WriteByteArray(std::span(address.Octets).first(address.IsV6 ? 16 : 4));
}

void BinaryWriter::WriteByteArray(std::span<const std::uint8_t> data) {
    WriteCount(data.size());
    _data.insert(_data.end(), data.begin(), data.end());
}

void BinaryWriter::WriteCount(std::size_t count) {
    // Checked before the cast, which would turn a larger count negative.
    if (count > std::numeric_limits<std::int32_t>::max())
        throw std::length_error("More than 2 147 483 647 items cannot be written as one");
    Write(static_cast<std::int32_t>(count));
}

std::span<const std::uint8_t> BinaryWriter::CheckedBlock(std::span<const std::uint8_t> block) {
    if (block.size() > std::numeric_limits<std::int32_t>::max())
        throw std::length_error("More than 2 147 483 647 bytes cannot be written as one block");
    return block;
}

std::span<const std::uint8_t> BinaryReader::Take(std::size_t count) {
    // Compares with what is left, because `_at + count` could overflow. On failure `_at` stays
    // where it was.
    if (_data.size() - _at < count) Fail("it ends too early");
    _at += count;
    return _data.subspan(_at - count, count);
}

void BinaryReader::Fail(const std::string& what) const {
    throw BinaryError("The stored data is damaged at byte " + std::to_string(_at) + ": " + what);
}

Bytes BinaryReader::ReadByteArray() {
    const auto count = Read<std::int32_t>();
    if (count < 0) Fail("a list of less than nothing");
    // Fails on a count beyond the data before the copy takes memory.
    const auto bytes = Take(static_cast<std::size_t>(count));
    return Bytes(bytes.begin(), bytes.end());
}

std::string BinaryReader::ReadText() {
    std::uint64_t length = 0;
    for (int shift = 0;; shift += 7) {
        const std::uint8_t group = Take(1)[0];
        // AC 02 gives 44 + (2 << 7) = 300. The fifth group can reach past 32 bits, hence the
        // 64-bit length.
        length |= std::uint64_t{group & 0x7Fu} << shift;
        if (length > std::numeric_limits<std::int32_t>::max()) Fail("a text of " + std::to_string(length) + " bytes");
        if (group < 0x80) break;
        if (shift == 28) Fail("the length of a text does not end");
    }
    const auto bytes = Take(static_cast<std::size_t>(length));
    return std::string(bytes.begin(), bytes.end());
}

DateTime BinaryReader::Checked(std::int64_t ticks) const {
    if (ticks < 0 || ticks >= StampedTime::kEndOfTicks) Fail("there is no moment " + std::to_string(ticks));
    return {ticks};
}

DateTime BinaryReader::ReadTicks() { return Checked(Read<std::int64_t>()); }

StampedTime BinaryReader::ReadTime() {
    const auto bits = Read<std::uint64_t>();
    auto ticks = static_cast<std::int64_t>(bits & (kUtc - 1));
    if (!(bits & kLocal)) return {Checked(ticks), bits & kUtc ? DateTimeKind::Utc : DateTimeKind::Unspecified};
    // Undoes the shift of `Write`: values less than a day below 2^62 were negative.
    if (ticks > kTicksOfKind - TimeSpan::FromDays(1).Ticks) ticks -= kTicksOfKind;
    // West of Greenwich the first moments would fall before the calendar, so they are raised to
    // its start.
    return {Checked(std::max(ToLocal({ticks}), DateTime{}).Ticks), DateTimeKind::Local};
}

Decimal BinaryReader::ReadDecimal() {
    Decimal value;
    ReadAll(value.Low, value.Middle, value.High, value.Flags);
    const std::uint32_t scale = value.Flags >> 16 & 0xFF;
    // The mask covers the bits of `Flags` that are neither scale nor sign.
    if (scale > 28 || (value.Flags & 0x7F00FFFF)) Fail("this is no decimal number");
    return value;
}

IPAddress BinaryReader::ReadIPAddress() {
    const Bytes octets = ReadByteArray();
    // Checked before the copy, so that no more than 16 octets are written.
    if (octets.size() != 4 && octets.size() != 16)
        Fail("an address has 4 or 16 bytes, not " + std::to_string(octets.size()));
    IPAddress address{octets.size() == 16};
    std::ranges::copy(octets, address.Octets.begin());
    return address;
}

}   // namespace base
