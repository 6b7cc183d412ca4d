#include "base/TimeUtils.h"

#include <fmt/format.h>

namespace base {

DateTime TimeUtils::StartOfMonth(DateTime time) {
    const DateTime::Parts parts = time.Split();
    return DateTime::From(parts.Year, parts.Month, 1);
}

DateTime TimeUtils::NextDayOfWeek(DateTime time, int dayOfWeek) {
    return time + TimeSpan::FromDays((dayOfWeek - time.Split().Weekday + 7) % 7);
}

std::string TimeUtils::GetTime(const Clock& clock) {
    const auto now = clock.Now().Split();
    return fmt::format("{:02}-{:02}-{:02}_{:02}-{:02}-{:02}", now.Day, now.Month, now.Year % 100, now.Hour, now.Minute,
                       now.Second);
}

}   // namespace base
