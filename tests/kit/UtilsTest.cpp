/*
 * Pins the exact results of hash combining and date arithmetic at their edges, with expected
 * values worked out by hand.
 */
#include <gtest/gtest.h>

#include "kit/TimeUtils.h"
#include "kit/text/HashUtils.h"

namespace base {
namespace {

TEST(HashUtils, combines_from_the_left) {
    EXPECT_EQ(HashUtils::CombineImpl(1, 0), 33);
    // Both values fit a rotation by five bits plus the number itself: 1 gives 32 + 1, and -1,
    // unchanged by rotation, gives -2. Multiplying by 33 would give -33 here.
    EXPECT_EQ(HashUtils::CombineImpl(-1, 0), -2);
    EXPECT_EQ(HashUtils::Combine(1, 2, 3), HashUtils::CombineImpl(HashUtils::Combine(1, 2), 3));
    EXPECT_NE(HashUtils::Combine(1, 2), HashUtils::Combine(2, 1));
}

TEST(TimeUtils, moves_between_days_and_seconds) {
    const DateTime tuesday = DateTime::From(2024, 3, 5, 17, 45);
    EXPECT_EQ(TimeUtils::EndOfDay(tuesday), DateTime::From(2024, 3, 5, 23, 59, 59));
    EXPECT_EQ(TimeUtils::StartOfMonth(tuesday), DateTime::From(2024, 3, 1));
    EXPECT_EQ(TimeUtils::NextDayOfWeek(tuesday, 2), tuesday);
    // Days count from Sunday as 0, so Monday is six days ahead; the time of day stays.
    EXPECT_EQ(TimeUtils::NextDayOfWeek(tuesday, 1), DateTime::From(2024, 3, 11, 17, 45));
    EXPECT_EQ(TimeUtils::ToUNIXFormat(DateTime::From(1970, 1, 1, 0, 0, 1)), 1u);
    EXPECT_EQ(TimeUtils::ToUNIXFormat(DateTime::From(1969, 12, 31, 23, 59, 59)), ~std::uint64_t{0});
    EXPECT_EQ(TimeUtils::FromUnixTime(86400 * 59), DateTime::From(1970, 3, 1));
    EXPECT_EQ(TimeUtils::ToUnixTime(DateTime::UnixEpoch() + TimeSpan{15'000}), TimeSpan{20'000});   // 1.5 ms
    EXPECT_EQ(TimeUtils::ToShortDateString(tuesday) + " " + TimeUtils::ToLongTimeString(tuesday),
              "03/05/2024 17:45:00");
    // The lower bound is excluded and the upper one included.
    EXPECT_FALSE(TimeUtils::IsInRange(TimeSpan::FromHours(8), TimeSpan::FromHours(8), TimeSpan::FromHours(10)));
    EXPECT_TRUE(TimeUtils::IsInRange(TimeSpan::FromHours(10), TimeSpan::FromHours(8), TimeSpan::FromHours(10)));
}

}   // namespace
}   // namespace base
