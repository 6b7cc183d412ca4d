/*
 * Calendar steps computed from a DateTime's parts.
 */
#include "core/common/TimeUtils.h"

namespace core {

DateTime TimeUtils::StartOfMonth(DateTime time) {
    const DateTime::Parts parts = time.Split();
    return DateTime::From(parts.Year, parts.Month, 1);
}

DateTime TimeUtils::NextDayOfWeek(DateTime time, int dayOfWeek) {
    // Adding 7 avoids negative remainders: weekday 5 to 1 gives 3; the same weekday gives 0.
    return time + TimeSpan::FromDays((dayOfWeek - time.Split().Weekday + 7) % 7);
}

}   // namespace core
