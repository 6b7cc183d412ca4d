/*
 * Checks small helpers for text conversion, allowed characters, random draws, IP addresses and
 * word tables. Draws that take a Random get one with a fixed seed, so their results repeat from
 * run to run, and counts are compared with the expected share within a wide margin. Where a helper
 * answers bad input with an empty result instead of an exception, the log is silenced around the
 * call and restored after it.
 */
#include <gtest/gtest.h>

#include <boost/describe/enum.hpp>
#include <set>
#include <thread>

#include "base/RandomUtils.h"
#include "base/ThreadSafeRandom.h"
#include "base/log/EngineLog.h"
#include "base/text/ConvertExtensions.h"
#include "base/text/IPAddressUtils.h"
#include "base/text/StringUtils.h"
#include "base/text/TextManagerUtils.h"

namespace base {
namespace {

TEST(Conversions, bytes_come_back_from_their_texts) {
    // One, two and three bytes need two, one and no padding signs. The last row is not valid UTF-8
    // and must still come back byte for byte.
    for (const auto& [text, base64] : std::map<std::string, std::string>{
             {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xff\xfe\xfd\x10", "//79EA=="}}) {
        EXPECT_EQ(ToBase64String(ToBytesFromUTF8(text)), base64);
        EXPECT_EQ(ToUTF8String(ToBytesFromBase64(base64)), text);
    }
    // In turn: a missing end, a single character, a sign outside the alphabet, text after the
    // padding, and padding alone.
    for (const char* broken : {"Zg", "Z", "Zm9*", "Zg=a", "===="})
        EXPECT_THROW(ToBytesFromBase64(broken), std::invalid_argument);

    EXPECT_EQ(ToBytesFromHex("0aFF"), (Bytes{10, 255}));
    EXPECT_EQ(ToHexString({10, 255}), "0aff");
    EngineLog::SetOutput([](const auto&) {});
    // An odd number of digits, like a wrong digit below, gives no value, where Base64 throws.
    EXPECT_EQ(ToBytesFromHex("0aF"), std::nullopt);
    EXPECT_EQ(ToBytesFromHex("0g"), std::nullopt);
    EngineLog::SetOutput({});
}

TEST(StringUtils, names_may_hold_only_allowed_characters) {
    EXPECT_TRUE(StringUtils::IsAllowedAllSymbols("Ёж", "", StringUtils::RussianChars));
    EXPECT_FALSE(StringUtils::IsAllowedAllSymbols("Ёж", ""));
    EXPECT_FALSE(StringUtils::IsAllowedAllSymbols(" ab", ""));
    EXPECT_FALSE(StringUtils::IsAllowedAllSymbols(" ab", "", StringUtils::Chars, true));
    // The second argument adds the space to the allowed characters; the flag alone did not do so
    // in the line before.
    EXPECT_TRUE(StringUtils::IsAllowedAllSymbols(" ab", " ", StringUtils::Chars, true));
    // With the same arguments a space at the end is refused, though one at the start was accepted.
    EXPECT_FALSE(StringUtils::IsAllowedAllSymbols("ab ", " ", StringUtils::Chars, true));
    Random random(1);
    const std::string text = StringUtils::RandomString(random, 300, "жx");
    EXPECT_NE(text.find("ж"), std::string::npos);
    EXPECT_NE(text.find('x'), std::string::npos);
    // ж takes two bytes in UTF-8, so a draw by bytes instead of whole characters would leave
    // halves that fail here.
    EXPECT_TRUE(StringUtils::IsAllowedAllSymbols(text, "", "жx"));
}

TEST(RandomUtils, draws_by_weight) {
    Random random(7);
    const ZKDictionary<std::string, int> weights{{"never", 0}, {"rare", 1}, {"often", 3}};
    std::map<std::string, int> drawn;
    for (int i = 0; i < 4000; ++i) ++drawn[*RandomUtils::GetRandomElementWeighted(random, weights)];
    EXPECT_EQ(drawn.count("never"), 0u);
    // The weights add up to 4, so rare gets a quarter of the 4000 draws, 1000 on average.
    EXPECT_NEAR(drawn["rare"], 1000, 150);

    const auto exact = RandomUtils::GetRandomDistributionElementWeighted(random, weights, 8);
    // 8 divides evenly by the weights: 8 * 1 / 4 = 2 and 8 * 3 / 4 = 6, with nothing left to
    // chance.
    EXPECT_EQ(exact, (ZKDictionary<std::string, int>{{"never", 0}, {"rare", 2}, {"often", 6}}));
    const auto shared = RandomUtils::GetRandomDistributionElementWeighted(random, weights, 9);
    EXPECT_EQ(shared.At("never"), 0);
    // The even shares of 9 would be 2.25 and 6.75, so only the sum is certain.
    EXPECT_EQ(shared.At("rare") + shared.At("often"), 9);

    const ZKDictionary<std::string, int> nothing{{"a", 0}};
    // With no weight at all nothing is handed out, and the 5 asked for are dropped without an
    // error.
    EXPECT_EQ(RandomUtils::GetRandomDistributionElementWeighted(random, nothing, 5), nothing);
    EngineLog::SetOutput([](const auto&) {});
    EXPECT_EQ(RandomUtils::GetRandomElementWeighted(random, nothing), nullptr);
    EngineLog::SetOutput({});
    EXPECT_TRUE(weights.ContainsKey(RandomUtils::GetRandomElement(random, weights).first));
}

TEST(RandomUtils, the_highest_priority_shuts_out_all_others) {
    struct Drop {
        int Weight, Priority;
    };
    Random random(7);
    // Priority 2 is the highest and has the weights 1, 0 and 2. The zero is never drawn, which
    // leaves two entries, and the weights of 1000 at lower priorities do not matter.
    const std::vector<Drop> drops{{1000, 1}, {1, 2}, {0, 2}, {1000, 0}, {2, 2}};
    std::map<const Drop*, int> drawn;
    for (int i = 0; i < 300; ++i) ++drawn[RandomUtils::GetRandomElementPriorityWeighted(random, drops)];
    EXPECT_EQ(drawn.size(), 2u);
    EXPECT_GT(drawn[&drops[4]], drawn[&drops[1]]);
}

TEST(RandomUtils, every_slot_is_selected_alike) {
    Random random(3);
    std::vector<int> times(5);
    for (int i = 0; i < 2000; ++i) {
        const auto selected = RandomUtils::GetRandomSelectDistribution(random, 5, 2);
        EXPECT_EQ(std::ranges::count(selected, true), 2);
        for (std::size_t slot = 0; slot < 5; ++slot) times[slot] += selected[slot];
    }
    // Two of five slots in 2000 rounds make 800 for each slot on average.
    for (const int count : times) EXPECT_NEAR(count, 800, 100);
    EXPECT_EQ(RandomUtils::GetRandomSelectDistribution(random, 3, 3), std::vector<bool>(3, true));
    EXPECT_EQ(RandomUtils::GetRandomDistribution(random, 3, 0), std::vector<int>(3));
}

// The values are negative and far apart, so a draw from a plain range of numbers would give values
// without a name. The description after it lets the draw know the named ones.
enum class Suit { Sword = -1, Bow = 5 };
BOOST_DESCRIBE_ENUM(Suit, Sword, Bow)

TEST(RandomUtils, numbers_stay_below_the_end_of_their_range) {
    Random random(3);
    for (int i = 0; i < 1000; ++i) {
        const double share = RandomUtils::GetRandomNumber(random),
                     from = RandomUtils::GetRandomNumber(random, 2.0, 4.0);
        ASSERT_TRUE(share >= 0 && share < 1 && from >= 2 && from < 4);
        // The upper end is excluded, so the range from 0 to 1 holds only the 0.
        ASSERT_EQ(RandomUtils::GetRandomNumber(random, 0, 1), 0);
    }
    // An empty range gives its start and is not an error.
    EXPECT_EQ(RandomUtils::GetRandomNumber(random, 5, 5), 5);
    EXPECT_EQ(RandomUtils::GetRandomNumber(random, 1.5f, 1.5f), 1.5f);
}

TEST(ThreadSafeRandom, gives_each_thread_a_course_of_its_own) {
    ThreadSafeRandom random;
    std::array<std::string, 4> drawn;
    std::vector<std::thread> threads;
    for (std::string& text : drawn) {
        // Capturing the reference binds to the string in the array, so each thread writes to its
        // own element even after the loop has moved on.
        threads.emplace_back([&] {
            text = StringUtils::RandomString(20);
            for (int i = 0; i < 1000; ++i) {
                const int number = random.Next(3, 5);
                if (random.Next() < 0 || number < 3 || number > 4 || random.Next(1) != 0 || random.NextDouble() >= 1)
                    text = "wrong";
            }
        });
    }
    for (auto& thread : threads) thread.join();
    // Equal texts would mean that two threads had drawn the same course of numbers.
    EXPECT_EQ(std::set(drawn.begin(), drawn.end()).size(), drawn.size());
    Bytes bytes(100);
    random.NextBytes(bytes);
    // 100 even draws from 256 values give about 83 different ones, so 20 is a very low bar that a
    // buffer left at zero still fails.
    EXPECT_GT(std::set(bytes.begin(), bytes.end()).size(), 20u);
}

TEST(RandomUtils, draws_only_named_values) {
    Random random(3);
    std::set<Suit> drawn;
    for (int i = 0; i < 50; ++i) drawn.insert(RandomUtils::GetRandomEnum<Suit>(random));
    EXPECT_EQ(drawn, (std::set<Suit>{Suit::Sword, Suit::Bow}));
}

TEST(IPAddressUtils, knows_the_addresses_with_a_meaning) {
    const auto address = [](std::string_view text) { return IPAddress::Parse(text).value(); };
    EXPECT_TRUE(IPAddressUtils::IsLoopback(address("127.0.0.1")));
    EXPECT_FALSE(IPAddressUtils::IsLoopback(address("127.0.0.2")));
    EXPECT_TRUE(IPAddressUtils::IsIPv6Loopback(address("::1")));
    EXPECT_TRUE(IPAddressUtils::IsAny(address("0.0.0.0")));
    // The unspecified address of IPv6 does not count as any, only that of IPv4.
    EXPECT_FALSE(IPAddressUtils::IsAny(address("::")));
    EXPECT_TRUE(IPAddressUtils::IsNullOrNone(address("255.255.255.255")));
    // The first number is above 255, so Parse gives no address, and that counts as none as well.
    EXPECT_TRUE(IPAddressUtils::IsNullOrNone(IPAddress::Parse("256.0.0.1")));
}

TEST(TextTables, later_words_replace_earlier_ones) {
    ZKDictionary<std::string, std::string> table{{"old", "gone"}};
    // The nested word replaces "1" by "2", and the empty text after it does not replace "2". The
    // element with a capital W is not read, and the old entry is gone because the table is filled
    // anew.
    TextManagerUtils::ParseXML(R"(<t><word id="a" text="1"/><g><word id="a" text="2"/><word id="a" text=""/></g>
                                  <Word id="b" text="3"/></t>)",
                               table);
    EXPECT_EQ(table, (ZKDictionary<std::string, std::string>{{"a", "2"}}));
    EXPECT_THROW(TextManagerUtils::ParseXML("<t><word", table), std::runtime_error);
    EXPECT_THROW(TextManagerUtils::ParseXML("<t><word text='x'/></t>", table), std::runtime_error);
    // Both refused texts have left the table as it was.
    EXPECT_EQ(table.Count(), 1u);
}

}   // namespace
}   // namespace base
