#include "base/text/StringExtensions.h"

namespace base {

std::string ToLowerWithUnderscores(std::string_view name) {
    const auto isUpper = [&](std::size_t i) { return i < name.size() && name[i] >= 'A' && name[i] <= 'Z'; };
    const auto isLower = [&](std::size_t i) { return i < name.size() && name[i] >= 'a' && name[i] <= 'z'; };
    const auto isDigit = [&](std::size_t i) { return i < name.size() && name[i] >= '0' && name[i] <= '9'; };

    std::string words;
    const auto take = [&](std::size_t i) { words += isUpper(i) ? static_cast<char>(name[i] - 'A' + 'a') : name[i]; };
    for (std::size_t i = 0; i < name.size(); ++i) {
        take(i);
        const bool startsWord = isUpper(i) && isUpper(i + 1) && isLower(i + 2);
        const bool endsWord = isLower(i) && (isUpper(i + 1) || isDigit(i + 1));
        if (!startsWord && !endsWord) continue;
        // A boundary uses up the letters around it, so none of them can open the next: "aBCd" has one, not two.
        words += '_';
        take(++i);
        if (startsWord) take(++i);
    }
    return words;
}

}   // namespace base
