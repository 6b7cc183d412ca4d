#pragma once
// What has a fixed form in bytes and no type of its own in the language.
#include <cstdint>

#include "base/Clock.h"

namespace base {

class BinaryReader;
class BinaryWriter;

/// A record that writes and reads itself. Neither its length nor its type is written: the reader must know what stands
/// there.
template <class T>
concept IBinaryData = requires(const T& source, T& target, BinaryWriter& writer, BinaryReader& reader) {
    source.WriteTo(writer);
    target.ReadFrom(reader);
};

enum class DateTimeKind : std::uint8_t { Unspecified, Utc, Local };

/// A moment that says by which clock it is told, so that it may leave this machine and its time zone.
struct StampedTime {
    DateTime Time;
    DateTimeKind Kind = DateTimeKind::Unspecified;
    static constexpr std::int64_t kEndOfTicks = 3'155'378'976'000'000'000;   // the year 10000

    /// A moment of unspecified kind counts as local. None lies before the first moment of all.
    DateTime ToUtc() const;
    bool operator==(const StampedTime&) const = default;
};

/// A decimal number as databases and accounts have it: 96 bits, of which `Flags` says in bits 16 to 23 how many digits
/// stand behind the point, and in bit 31 whether it is negative.
struct Decimal {
    std::uint32_t Low = 0, Middle = 0, High = 0, Flags = 0;
    bool operator==(const Decimal&) const = default;
};

}   // namespace base
