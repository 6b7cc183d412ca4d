/*
 * Derives dates, weekdays and fixed text forms from the parts of a moment, and rounds spans to
 * milliseconds.
 */
#include "kit/TimeUtils.h"

#include <fmt/format.h>

#include <cmath>

namespace base {

DateTime TimeUtils::StartOfMonth(DateTime time) {
    const DateTime::Parts parts = time.Split();
    return DateTime::From(parts.Year, parts.Month, 1);
}

DateTime TimeUtils::NextDayOfWeek(DateTime time, int dayOfWeek) {
    // Adding 7 keeps the remainder from being negative: from Wednesday (3) to Monday (1) it is (1
    // - 3 + 7) % 7 = 5 days. This needs a `dayOfWeek` from 0 to 6.
    return time + TimeSpan::FromDays((dayOfWeek - time.Split().Weekday + 7) % 7);
}

std::string TimeUtils::ToShortDateString(DateTime time) {
    const auto at = time.Split();
    return fmt::format("{:02}/{:02}/{:04}", at.Month, at.Day, at.Year);
}
std::string TimeUtils::ToShortTimeString(DateTime time) {
    const auto at = time.Split();
    return fmt::format("{:02}:{:02}", at.Hour, at.Minute);
}
std::string TimeUtils::ToLongTimeString(DateTime time) {
    return ToShortTimeString(time) + fmt::format(":{:02}", time.Split().Second);
}

TimeSpan TimeUtils::ToMilliseconds(TimeSpan span) {
    constexpr double kTicks = TimeSpan::kPerSecond / 1000;
    // Halves round away from zero, so 1.5 milliseconds become 2 and -1.5 become -2.
    return {std::llround(static_cast<double>(span.Ticks) / kTicks) * static_cast<std::int64_t>(kTicks)};
}

}   // namespace base
