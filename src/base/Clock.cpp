/*
 * Converts between ticks, calendar parts, local time, UTC and ISO text. Everything rests on ticks
 * of 100 ns since the year 1, with the standard calendar types doing the date arithmetic. The
 * system's time zone rules enter through `OffsetAt` alone, on which both conversions are built.
 * Text is written from local time and read back into local time, passing through UTC whenever it
 * names an offset.
 */
#include "base/Clock.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <limits>

#include "base/Text.h"

namespace base {
namespace {

constexpr std::int64_t kDay = TimeSpan::FromDays(1).Ticks;
constexpr int kDaysToUnixEpoch = 719'162;

/// How far the local clock is ahead at that moment.
TimeSpan OffsetAt(DateTime utc) {
    const std::int64_t seconds = (utc - DateTime::UnixEpoch()).Ticks / TimeSpan::kPerSecond;
    // time_t has 32 bits on some phones; beyond its end the last known rule goes on.
    const auto moment = static_cast<std::time_t>(std::clamp<std::int64_t>(
        seconds, std::numeric_limits<std::time_t>::min(), std::numeric_limits<std::time_t>::max()));
    std::tm parts{};
    // If the system can't tell the local time, the offset is zero and local time equals UTC.
    if (!localtime_r(&moment, &parts)) return {};
    return TimeSpan::FromSeconds(parts.tm_gmtoff);
}

}   // namespace

DateTime DateTime::From(int year, int month, int day, int hour, int minute, int second) {
    using namespace std::chrono;
    const year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                              std::chrono::day(static_cast<unsigned>(day))};
    // The calendar refuses days such as 2023-02-29. Hour, minute and second are not checked but
    // simply added, so hour 24 gives the next day.
    if (!date.ok() || year < 1 || year > 9999)
        throw std::invalid_argument(fmt::format("There is no date {}-{}-{}", year, month, day));
    const std::int64_t days = sys_days(date).time_since_epoch().count() + kDaysToUnixEpoch;
    return DateTime{days * kDay} + TimeSpan::FromHours(hour) + TimeSpan::FromMinutes(minute) +
           TimeSpan::FromSeconds(second);
}

DateTime::Parts DateTime::Split() const {
    using namespace std::chrono;
    const sys_days day{days(static_cast<int>(Ticks / kDay) - kDaysToUnixEpoch)};
    const year_month_day date{day};
    // Seconds since midnight: 63900 gives 63900 / 3600 = 17 hours, 63900 / 60 % 60 = 45 minutes
    // and 0 seconds.
    const auto second = static_cast<int>(TimeOfDay().Ticks / TimeSpan::kPerSecond);
    return {int(date.year()), int(unsigned(date.month())),   int(unsigned(date.day())), second / 3600, second / 60 % 60,
            second % 60,      int(weekday(day).c_encoding())};
}

DateTime DateTime::StartOfDay() const { return {Ticks - Ticks % kDay}; }

DateTime ToLocal(DateTime utc) { return utc + OffsetAt(utc); }

DateTime ToUtc(DateTime local) {
    // The offset belongs to the UTC moment, which is what we look for; the first guess is wrong only beside a change of
    // the clocks, and the second one is right there.
    const DateTime guess = local - OffsetAt(local);
    // Say the offset goes from +1 to +2 at 01:00 UTC. For 01:30 local the first lookup, at 01:30
    // UTC, says +2 and the guess is 23:30 the day before; there the offset is +1, which gives the
    // right 00:30.
    return local - OffsetAt(guess);
}

std::string FormatIso(DateTime local) {
    const auto p = local.Split();
    std::string text =
        fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", p.Year, p.Month, p.Day, p.Hour, p.Minute, p.Second);
    if (local == DateTime{}) return text;
    // The sign is written apart from the digits: -210 minutes become "-", 210 / 60 = 3 and 210 %
    // 60 = 30, so "-03:30".
    const std::int64_t minutes = (local - ToUtc(local)).Ticks / TimeSpan::FromMinutes(1).Ticks;
    return text + fmt::format(".{:07}{}{:02}:{:02}", local.Ticks % TimeSpan::kPerSecond, minutes < 0 ? '-' : '+',
                              std::abs(minutes) / 60, std::abs(minutes) % 60);
}

std::optional<DateTime> ParseIso(std::string_view text) {
    // Fixed places: 2024-03-05T17:45:00
    if (text.size() < 19 || text[4] != '-' || text[7] != '-' || text[10] != 'T' || text[13] != ':' || text[16] != ':')
        return {};
    int parts[6];
    constexpr std::size_t starts[] = {0, 5, 8, 11, 14, 17};
    for (int i = 0; i < 6; ++i) {
        const auto part = ParseNumber<int>(text.substr(starts[i], i == 0 ? 4 : 2));
        if (!part || *part < 0) return {};
        parts[i] = *part;
    }
    // `From` would carry such values over into the next minute or day, so they are refused here.
    if (parts[3] > 23 || parts[4] > 59 || parts[5] > 59) return {};
    DateTime time;
    try {
        time = DateTime::From(parts[0], parts[1], parts[2], parts[3], parts[4], parts[5]);
    } catch (const std::invalid_argument&) {
        return {};
    }
    text.remove_prefix(19);

    if (!text.empty() && text[0] == '.') {
        text.remove_prefix(1);
        // Each digit is worth a tenth of the one before: ".25" adds 2 * 1'000'000 + 5 * 100'000 =
        // 2'500'000 ticks. After seven digits the unit is 0, and further ones are skipped without
        // effect.
        std::int64_t unit = TimeSpan::kPerSecond;
        for (; !text.empty() && text[0] >= '0' && text[0] <= '9'; text.remove_prefix(1))
            time.Ticks += (text[0] - '0') * (unit /= 10);
    }
    // Without an offset the text is taken as local time already.
    if (text.empty()) return time;
    if (text == "Z") return ToLocal(time);
    if (text.size() != 6 || (text[0] != '+' && text[0] != '-') || text[3] != ':') return {};
    const auto hours = ParseNumber<int>(text.substr(1, 2)), minutes = ParseNumber<int>(text.substr(4, 2));
    if (!hours || !minutes) return {};
    const TimeSpan offset = TimeSpan::FromHours(*hours) + TimeSpan::FromMinutes(*minutes);
    // A positive offset is ahead of UTC and must be taken off: 17:45+02:00 is 15:45 UTC.
    return ToLocal(text[0] == '-' ? time + offset : time - offset);
}

DateTime SystemClock::UtcNow() const {
    auto since = std::chrono::system_clock::now().time_since_epoch();
    // Seconds of 32 bits begin anew in 1901 when they should say 2038.
    if (sizeof(std::time_t) == 4 && since.count() < 0) since += std::chrono::seconds(std::int64_t{1} << 32);
    return DateTime::UnixEpoch() + TimeSpan{std::chrono::duration_cast<std::chrono::nanoseconds>(since).count() / 100};
}

}   // namespace base
