#pragma once
#include <cstdint>
#include <string>

#include "base/Clock.h"

namespace base {

/// Moments are taken as they are given: nothing here converts between local time and UTC.
class TimeUtils {
public:
    /// Whole seconds since 1970, toward zero. A moment before 1970 wraps around to a huge number.
    static std::uint64_t ToUNIXFormat(DateTime time) {
        return static_cast<std::uint64_t>((time - DateTime::UnixEpoch()).Ticks / TimeSpan::kPerSecond);
    }
    static DateTime FromUnixTime(std::int64_t seconds) {
        return DateTime::UnixEpoch() + TimeSpan::FromSeconds(seconds);
    }
    /// The time since 1970 in whole milliseconds, and back.
    static TimeSpan ToUnixTime(DateTime time) { return ToMilliseconds(time - DateTime::UnixEpoch()); }
    static DateTime FromUnixTime(TimeSpan unixTime) { return DateTime::UnixEpoch() + ToMilliseconds(unixTime); }

    /// Whether a time of day lies behind `left` and not behind `right`. A range may not pass midnight.
    static constexpr bool IsInRange(TimeSpan value, TimeSpan left, TimeSpan right) {
        return left < value && value <= right;
    }

    static DateTime StartOfMonth(DateTime time);
    /// The last whole second of the day.
    static DateTime EndOfDay(DateTime time) {
        return time.StartOfDay() + TimeSpan::FromDays(1) - TimeSpan::FromSeconds(1);
    }
    static DateTime AddWeeks(DateTime time, int weeks) { return time + TimeSpan::FromDays(7 * weeks); }
    /// The same time on the next such day; a day that is one already stays. 0 is Sunday.
    static DateTime NextDayOfWeek(DateTime time, int dayOfWeek);

    /// "03/07/2025", "14:05" and "14:05:09", whatever language the machine speaks.
    static std::string ToShortDateString(DateTime time);
    static std::string ToShortTimeString(DateTime time);
    static std::string ToLongTimeString(DateTime time);

private:
    static TimeSpan ToMilliseconds(TimeSpan span);   // the nearest
};

}   // namespace base
