#pragma once
#include <boost/describe/class.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "base/Object.h"

namespace meta {

/// content/config/BadWords.json: what no name may contain, in lower case.
class BadWords final : public virtual base::Object {
public:
    std::vector<std::string> Words;
    BOOST_DESCRIBE_CLASS(BadWords, (), (Words), (), ())
};

namespace NicknameUtils {
inline constexpr int kLeast = 3, kMost = 10;   // characters
bool IsValid(std::string_view nickname, const BadWords& badWords);
inline constexpr int kMostGiven = 11;   // "Player_1615", until the player chooses one
/// No more characters than a name can have: others' names come from outside.
std::string Cut(std::string_view nickname);
}   // namespace NicknameUtils

}   // namespace meta
