#include "PlayedYear.h"
#include "base/log/EngineLog.h"

/// The whole year, and how fast a player gets on in it, is told by `balance year`.
TEST(Year, no_day_is_without_its_gifts_and_no_offer_without_its_price) {
    base::EngineLog::SetOutput([](const base::EngineLog::Line&) {});
    meta::PlayedYear year(2, [](const std::string&, int) { return 60; });
    while (year.Day() < 16) year.PlayDay();   // the first offers, their successors, and two rounds of the calendar
    EXPECT_EQ(year.Faults, std::vector<std::string>());
    const auto owned = year.Wealth();
    EXPECT_GT(owned.Passed, 3);
    EXPECT_GT(owned.Level, 3);
    base::EngineLog::SetOutput({});
}
