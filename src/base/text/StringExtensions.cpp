#include "base/text/StringExtensions.h"

#include <functional>
#include <mutex>
#include <set>

namespace base {
namespace {

struct Pool {
    std::mutex Lock;
    std::set<std::string, std::less<>> Texts;   // they never move
};
Pool& Interned() {
    static auto* pool = new Pool();   // never destroyed: others hold its texts while the program ends
    return *pool;
}

}   // namespace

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

const std::string& Intern(std::string_view text) {
    const std::lock_guard lock(Interned().Lock);
    auto& texts = Interned().Texts;
    const auto place = texts.lower_bound(text);
    return place != texts.end() && *place == text ? *place : *texts.emplace_hint(place, text);
}

const std::string* IsInterned(std::string_view text) {
    const std::lock_guard lock(Interned().Lock);
    const auto found = Interned().Texts.find(text);
    return found == Interned().Texts.end() ? nullptr : &*found;
}

}   // namespace base
