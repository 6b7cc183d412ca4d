/*
 * Checks the length limits and the bad words of nicknames in Cyrillic and Latin letters.
 */
#include "meta/player/Nickname.h"

namespace meta {
namespace {

TEST(Nickname, has_three_to_ten_letters_of_either_alphabet_and_no_bad_word) {
    BadWords bad;
    bad.Words = {"ёлка", "fir"};
    const auto isValid = [&](std::string_view name) { return NicknameUtils::IsValid(name, bad); };
    EXPECT_FALSE(isValid("Ян"));
    EXPECT_TRUE(isValid("Яна"));
    EXPECT_TRUE(isValid("Полководец"));
    // Eleven letters, one too many; letters count, not bytes.
    EXPECT_FALSE(isValid("Полководица"));
    // Bad words are found inside a name, whatever their case.
    EXPECT_FALSE(isValid("МояЁлка"));
    EXPECT_FALSE(isValid("myFIR"));
}

}   // namespace
}   // namespace meta
