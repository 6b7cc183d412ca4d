/*
 * Pins down results that replays and saved data rely on: the numbers a seeded Random yields, the
 * ticks and ISO texts of a DateTime, and how UTF-8 text is counted and numbers are parsed.
 * Expected values are written out in full, so a changed algorithm fails even if it is just as
 * good.
 */
#include "TimeZone.h"
#include "base/Clock.h"
#include "base/Random.h"
#include "base/Text.h"

using namespace base;

namespace {

TEST(Random, the_same_seed_plays_the_same_battle) {
    // Written down once: a replay must also hold on another machine and after an update.
    Random random(7);
    std::vector<int> deck{1, 2, 3, 4, 5, 6};
    random.Shuffle(deck);
    EXPECT_EQ(deck, (std::vector<int>{1, 6, 5, 2, 3, 4}));
    // Drawn from the same generator after the shuffle, so it also notices when Shuffle uses up
    // more or fewer numbers than before.
    EXPECT_EQ(random.Below(1000), 347);
}

TEST(Random, every_result_is_equally_likely_and_inside_its_range) {
    Random random(1);
    int counts[6] = {};
    // The upper bound is excluded: results run from 3 to 8 and give the indices 0 to 5. A 9 would
    // write past the array.
    for (int i = 0; i < 60000; ++i) ++counts[random.Range(3, 9) - 3];
    for (const int count : counts) EXPECT_NEAR(count, 10000, 500);
    for (int i = 0; i < 10000; ++i) {
        const auto [x, y] = random.InUnitCircle();
        ASSERT_LE(x * x + y * y, 1.0f);
        const float value = random.Range(0.1f, 0.3f);
        ASSERT_TRUE(value >= 0.1f && value <= 0.3f);
    }
    EXPECT_THROW(random.Below(0), std::invalid_argument);
}

TEST(Clock, calendar_and_ticks_agree) {
    const DateTime time = DateTime::From(2024, 2, 29, 17, 45, 9);
    EXPECT_EQ(time.Ticks, 638'448'255'090'000'000);
    const auto parts = time.Split();
    EXPECT_EQ(std::tuple(parts.Year, parts.Month, parts.Day, parts.Hour, parts.Minute, parts.Second, parts.Weekday),
              std::tuple(2024, 2, 29, 17, 45, 9, 4));
    EXPECT_EQ(DateTime::From(1, 1, 1), DateTime{});
    EXPECT_THROW(DateTime::From(2023, 2, 29), std::invalid_argument);
}

TEST(Clock, a_saved_moment_survives_a_journey_to_another_time_zone) {
    std::string saved;
    {
        // POSIX zone texts count westwards, so CET-1 lies one hour ahead of UTC and its summer
        // time two.
        const TimeZone berlin("CET-1CEST,M3.5.0,M10.5.0/3");
        saved = FormatIso(DateTime::From(2024, 7, 1, 12, 0, 0) + TimeSpan{1234567});
        EXPECT_EQ(saved, "2024-07-01T12:00:00.1234567+02:00");
        EXPECT_EQ(ToUtc(DateTime::From(2024, 1, 1, 12)), DateTime::From(2024, 1, 1, 11));
    }
    const TimeZone moscow("MSK-3");
    // 12:00 at +02:00 is 10:00 in UTC, which is 13:00 in a zone three hours ahead.
    EXPECT_EQ(ParseIso(saved), DateTime::From(2024, 7, 1, 13) + TimeSpan{1234567});
    EXPECT_EQ(FormatIso({}), "0001-01-01T00:00:00");
    EXPECT_EQ(ParseIso(FormatIso({})), DateTime{});
    for (const char* wrong : {"", "yesterday", "2024-13-01T00:00:00", "2024-07-01T25:00:00", "2024-07-01T12:00:00+2"})
        EXPECT_EQ(ParseIso(wrong), std::nullopt) << wrong;
}

TEST(Text, lengths_count_characters_and_not_bytes) {
    // The emoji is one character but takes two UTF-16 units, hence 3 and 4. Each byte that forms
    // no valid UTF-8 counts as one of both.
    const struct {
        const char* Text;
        std::size_t Characters, Units;
    } cases[] = {{"", 0, 0}, {"Мир", 3, 3}, {"a€😀", 3, 4}, {"\xC3(", 2, 2}, {"\xC0\xAF", 2, 2}, {"x\xE2\x82", 3, 3}};
    for (const auto& c : cases) {
        EXPECT_EQ(CharacterCount(c.Text), c.Characters) << c.Text;
        EXPECT_EQ(Utf16Count(c.Text), c.Units) << c.Text;
    }
    std::string copy;
    for (std::string_view rest = "aß€😀"; !rest.empty();) AppendCharacter(copy, TakeCharacter(rest));
    EXPECT_EQ(copy, "aß€😀");
}

TEST(Text, only_a_whole_number_is_a_number) {
    EXPECT_EQ(ParseNumber<float>("1.5"), 1.5f);
    EXPECT_EQ(ParseNumber<int>("+7"), 7);
    for (const char* wrong : {"", "+", "+-1", "1,5", "5 ", "99999999999"})
        EXPECT_EQ(ParseNumber<int>(wrong), std::nullopt) << wrong;
    EXPECT_EQ(NumberText(0.1f), "0.1");
}

}   // namespace
