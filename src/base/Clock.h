#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/Object.h"

namespace base {

/// A length of time in steps of 100 ns.
struct TimeSpan {
    std::int64_t Ticks = 0;

    static constexpr std::int64_t kPerSecond = 10'000'000;
    static constexpr TimeSpan FromSeconds(std::int64_t seconds) { return {seconds * kPerSecond}; }
    static constexpr TimeSpan FromMinutes(std::int64_t minutes) { return FromSeconds(minutes * 60); }
    static constexpr TimeSpan FromHours(std::int64_t hours) { return FromMinutes(hours * 60); }
    static constexpr TimeSpan FromDays(std::int64_t days) { return FromHours(days * 24); }

    constexpr double Seconds() const { return static_cast<double>(Ticks) / kPerSecond; }

    friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) { return {a.Ticks + b.Ticks}; }
    friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) { return {a.Ticks - b.Ticks}; }
    constexpr auto operator<=>(const TimeSpan&) const = default;
};

/// A moment as a calendar and a wall clock show it, in steps of 100 ns since 0001-01-01 00:00. Whether it is local time
/// or UTC is said by whoever gives it. The default, the first moment of all, stands for "never".
struct DateTime {
    std::int64_t Ticks = 0;

    struct Parts {
        int Year, Month, Day, Hour, Minute, Second;
        int Weekday;   // 0 is Sunday
    };
    static DateTime From(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static constexpr DateTime UnixEpoch() { return {621'355'968'000'000'000}; }
    Parts Split() const;

    DateTime StartOfDay() const;
    constexpr TimeSpan TimeOfDay() const { return {Ticks % TimeSpan::FromDays(1).Ticks}; }

    friend constexpr DateTime operator+(DateTime a, TimeSpan b) { return {a.Ticks + b.Ticks}; }
    friend constexpr DateTime operator-(DateTime a, TimeSpan b) { return {a.Ticks - b.Ticks}; }
    friend constexpr TimeSpan operator-(DateTime a, DateTime b) { return {a.Ticks - b.Ticks}; }
    constexpr auto operator<=>(const DateTime&) const = default;
};

/// By the time zone of this machine.
DateTime ToLocal(DateTime utc);
DateTime ToUtc(DateTime local);

/// ISO 8601 with seven digits of the second and the offset of the local time zone: what is written reads back as the
/// same moment, in another time zone too. "Never" is written without an offset.
std::string FormatIso(DateTime local);
/// The local time of such a text; empty when it is none.
std::optional<DateTime> ParseIso(std::string_view text);

/// What time it is. Take a `Clock&` in the constructor: daily rewards and timers are tested with a `ManualClock`.
class Clock : public virtual Object {
public:
    virtual DateTime UtcNow() const = 0;
    virtual DateTime Now() const { return ToLocal(UtcNow()); }
};

class SystemClock final : public Clock {
public:
    DateTime UtcNow() const override;
};

/// Stands still until it is told otherwise. Its local time is UTC, so that a test means the same everywhere.
class ManualClock final : public Clock {
public:
    explicit ManualClock(DateTime now) : _now(now) {}
    DateTime UtcNow() const override { return _now; }
    DateTime Now() const override { return _now; }
    void Set(DateTime now) { _now = now; }
    void Advance(TimeSpan by) { _now = _now + by; }

private:
    DateTime _now;
};

}   // namespace base
