/*
 * Reads flags, time spans, dates, enumeration values and whole numbers from text that people
 * wrote. The parsers return an empty optional for what they cannot read, and `ToIso` only
 * rearranges its text without checking it. The templates in the header choose a parser by type and
 * check afterwards that the number fits that type.
 */
#include "base/text/SettingText.h"

#include <algorithm>
#include <charconv>
#include <regex>

namespace base {
namespace {

constexpr std::string_view kBlanks = " \t\r\n\v\f";

char Lower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; }
bool StartsIgnoringCase(std::string_view text, std::string_view start) {
    return text.size() >= start.size() && EqualsIgnoreCase(text.substr(0, start.size()), start);
}

/// Takes the text before the mark, or all of it.
std::string_view TakeUntil(std::string_view& text, char mark) {
    // Without the mark, `find` gives the largest number, which `min` turns into the length: all is
    // taken and nothing is left. With it, "A,B" gives "A" and leaves "B".
    const std::size_t end = std::min(text.find(mark), text.size());
    const std::string_view taken = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return taken;
}

}   // namespace

// The result points into the caller's text and is valid only as long as that is.
std::string_view Trimmed(std::string_view text) noexcept {
    const std::size_t begin = text.find_first_not_of(kBlanks);
    if (begin == std::string_view::npos) return {};
    return text.substr(begin, text.find_last_not_of(kBlanks) - begin + 1);
}

std::string ToLower(std::string_view text) {
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), Lower);
    return lower;
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b) noexcept {
    return std::ranges::equal(a, b, {}, Lower, Lower);
}

std::optional<bool> ParseFlag(std::string_view text) noexcept {
    if (EqualsIgnoreCase(Trimmed(text), "true")) return true;
    if (EqualsIgnoreCase(Trimmed(text), "false")) return false;
    return std::nullopt;
}

std::optional<TimeSpan> ParseTimeSpan(std::string_view text) {
    // The groups are minus, days, hours, minutes, seconds and fraction. The second form puts minus
    // and days under the same numbers, so one reading serves both.
    static const std::regex form(R"(\s*(-?)(?:(\d{1,7})\.)?(\d{1,2}):(\d{1,2})(?::(\d{1,2})(?:\.(\d{1,7}))?)?\s*)");
    static const std::regex daysOnly(R"(\s*(-?)(\d{1,7})\s*)");
    std::match_results<std::string_view::const_iterator> parts;
    if (!std::regex_match(text.begin(), text.end(), parts, form) &&
        !std::regex_match(text.begin(), text.end(), parts, daysOnly))
        return std::nullopt;
    // A group that is absent, or that the shorter form does not have, counts as 0. The patterns
    // allow seven digits at most, which keeps `stoi` within its range.
    const auto number = [&](std::size_t part) {
        return part < parts.size() && parts[part].matched ? std::stoi(parts[part].str()) : 0;
    };
    if (number(3) > 23 || number(4) > 59 || number(5) > 59) return std::nullopt;
    std::string fraction = parts.size() > 6 ? parts[6].str() : "";
    // Padded to seven digits, the fraction is a count of ticks: ".5" becomes 5000000.
    fraction.resize(7, '0');
    const TimeSpan span = TimeSpan::FromDays(number(2)) + TimeSpan::FromHours(number(3)) +
                          TimeSpan::FromMinutes(number(4)) + TimeSpan::FromSeconds(number(5)) +
                          TimeSpan{std::stoi(fraction)};
    // The minus applies to the whole sum: "-1.02:30" is one day, two hours and thirty minutes
    // back.
    return parts[1].length() ? TimeSpan{-span.Ticks} : span;
}

std::string ToIso(std::string text) {
    // The month comes first: "07/01/2024 10:00:00" becomes "2024-07-01 10:00:00", and the blank is
    // replaced by 'T' below.
    if (text.size() >= 10 && text[2] == '/' && text[5] == '/')
        text.replace(0, 10, text.substr(6, 4) + '-' + text.substr(0, 2) + '-' + text.substr(3, 2));
    if (text.size() == 10) text += "T00:00:00";
    else if (text.size() > 10 && text[10] == ' ') text[10] = 'T';
    return text;
}

std::optional<std::int64_t> detail::ParseEnum(std::string_view text, const EnumValues& known, LetterCase letterCase) {
    // A number is taken as it is, whether or not an enumerator has that value.
    if (const auto number = ParseNumber<std::int64_t>(Trimmed(text))) return number;
    std::int64_t combined = 0;
    do {
        const std::string_view name = Trimmed(TakeUntil(text, ','));
        const auto found = std::ranges::find_if(known, [&](const auto& value) {
            return letterCase == LetterCase::Exact ? value.first == name : EqualsIgnoreCase(value.first, name);
        });
        if (found == known.end()) return std::nullopt;
        // Values are joined bit by bit: names for 1 and 4 give 5.
        combined |= found->second;
    } while (!text.empty());
    return combined;
}

std::optional<std::int64_t> detail::ParseWhole(std::string_view text) noexcept {
    text = Trimmed(text);
    for (const std::string_view mark : {"#", "0x", "&h"}) {
        if (!StartsIgnoringCase(text, mark)) continue;
        text.remove_prefix(mark.size());
        std::int64_t value = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
        // `from_chars` stops at the first character that is no digit, so the end is compared too.
        // It would also accept a minus after the mark; "0x-5" is refused here.
        return error == std::errc{} && end == text.data() + text.size() && !text.starts_with('-') ? std::optional(value)
                                                                                                  : std::nullopt;
    }
    return ParseNumber<std::int64_t>(text);
}

}   // namespace base
