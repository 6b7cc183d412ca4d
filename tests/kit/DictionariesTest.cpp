/*
 * Checks how loosely typed values are read from a dictionary as the type the caller wants, and how
 * dictionaries are extended and searched. One table of fields serves both the conversions that
 * work and those that are refused; two small lambdas take the wanted type from their argument. A
 * last test covers hashing without a provider.
 */
#include <gtest/gtest.h>

#include <boost/describe/enum.hpp>

#include "ErrorOf.h"
#include "kit/DictionaryExtensions.h"
#include "kit/text/CryptoUtils.h"

namespace base {
namespace {

enum class Door : std::int32_t { Open = 1, Locked = 2 };
BOOST_DESCRIBE_ENUM(Door, Open, Locked)
constexpr auto kOpenAndLocked = static_cast<Door>(3);

TEST(AnyFields, are_read_as_what_is_wanted) {
    const Guid id = *Guid::Parse("0f8fad5b-d9cb-469f-a165-70867728950e");
    const AnyFields fields{{"real", 2.9},
                           {"minus", -2.9f},
                           {"text", std::string(" 42")},
                           {"point", std::string("4.2")},
                           {"large", std::int64_t{5'000'000'000}},
                           {"nothing", std::any()},
                           {"id", id},
                           {"idText", id.ToText()},
                           {"span", std::string("-1.02:30:15.5")},
                           {"moment", std::string("07/01/2024 10:00:00")},
                           {"day", std::string("2024-07-01")},
                           {"door", std::string("Open, Locked")},
                           {"not", NAN}};
    // The type of the expected value selects the conversion. Fractions are cut towards zero, so
    // 2.9 gives 2 and -2.9 gives -2; a bare number in a text counts as days for a TimeSpan, and
    // the 15.5 seconds of "span" are 155,000,000 ticks of 100 nanoseconds.
    const auto get = [&]<class T>(const char* name, T expected) {
        EXPECT_EQ(IDictionaryExtensions::Get<T>(fields, name), expected) << name;
    };
    get("real", 2), get("minus", -2), get("text", 42), get("point", 4.2), get("large", 5e9f), get("real", true);
    get("id", id), get("text", TimeSpan::FromDays(42)), get("door", kOpenAndLocked);
    get("span", TimeSpan{-(TimeSpan::FromDays(1) + TimeSpan::FromMinutes(150)).Ticks - 155'000'000});
    get("text", std::string(" 42"));
    get("moment", DateTime::From(2024, 7, 1, 10)), get("day", DateTime::From(2024, 7, 1));
    // Callers pass a value that differs from T(), so the second check proves that a failed read
    // resets it.
    const auto fails = [&]<class T>(const char* name, T value) {
        EXPECT_FALSE(IDictionaryExtensions::GetTry(fields, name, value)) << name;
        EXPECT_EQ(value, T()) << name;
    };
    // "4.2" is no whole number, five thousand million does not fit an int, and NaN has no integer
    // value.
    fails("point", 1), fails("large", 1), fails("nothing", 1), fails("absent", 1), fails("not", 1);
    // Conversion does not go every way: a negative number is no unsigned one, a number is not
    // turned into text, and the text of an id does not become a Guid.
    fails("minus", std::uint32_t{1}), fails("real", std::string("x")), fails("idText", id), fails("real", Door::Open);
    fails("real", TimeSpan{1});
    EXPECT_THROW(IDictionaryExtensions::Get<int>(fields, "absent"), std::bad_cast);
    Bytes bytes;
    Door door{};
    // Text that cannot be parsed for these two types throws, where the reads above return false.
    EXPECT_THROW(IDictionaryExtensions::GetTry(fields, "point", bytes), std::invalid_argument);
    EXPECT_THROW(IDictionaryExtensions::GetTry(fields, "point", door), std::invalid_argument);
}

TEST(Dictionaries, take_ranges_and_are_searched) {
    ZKDictionary<std::string, int> numbers{{"a", 1}};
    const std::vector<std::pair<std::string, int>> more{{"b", 2}, {"a", 3}, {"c", 4}};
    // Items go in one at a time: "b" is added, "a" is a duplicate and throws, and "c" is never
    // reached. What was added before the failure stays.
    EXPECT_THROW(IDictionaryExtensions::AddRange(numbers, more), std::invalid_argument);
    EXPECT_EQ(numbers, (ZKDictionary<std::string, int>{{"a", 1}, {"b", 2}}));
    const auto isLarge = [](const std::string&, int value) { return value > 1; };
    EXPECT_EQ(IDictionaryExtensions::FindKey(numbers, isLarge), "b");
    // Without a match the result is the default value, here 0, which a caller cannot tell from a
    // stored 0.
    EXPECT_EQ(IDictionaryExtensions::FindValue(ZKDictionary<std::string, int>(), isLarge), 0);
    // The error text of a missing key is the key itself.
    EXPECT_EQ(ErrorOf([&] { IDictionaryExtensions::GetValue(numbers, "z"); }), "z");
}

// Nothing here has installed a provider, so the call must fail and not return an empty hash.
TEST(CryptoUtils, need_a_provider) { EXPECT_THROW(CryptoUtils::GetMD5Hash("abc"), std::runtime_error); }

}   // namespace
}   // namespace base
