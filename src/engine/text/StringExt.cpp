/*
 * Looks up words through the running `TextManager` and offers small helpers that cut, fill and
 * parse strings. The lookups need a manager that has been initialised; the other helpers depend
 * only on their arguments and return new strings or pairs.
 */
#include "engine/text/StringExt.h"

#include <charconv>

#include "base/checks/Guards.h"
#include "engine/text/TextManager.h"

namespace engine {
namespace {

/// "%D0%96" becomes its character. What is no escape stays as it is.
std::string Unescape(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        const char* digits = text.data() + i + 1;
        // The size test comes first, so the two digits are never read past the end of the view.
        // Both must be hex: in "%4G" the parse stops after the 4, so the "%" is kept and the rest
        // is copied as it stands.
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            plain += static_cast<char>(byte);
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

const TextManager& Words() {
    ReferenceTypeGuard::ShouldNotBeNull(TextManager::Instance(), "TextManager::Instance");
    return *TextManager::Instance();
}

}   // namespace

std::string StringExt::Translate(const std::string& id) { return Words().Translate(id); }
bool StringExt::HasTranslate(const std::string& id) { return Words().HasTranslate(id); }

std::string StringExt::DeletePrefix(std::string_view text, std::string_view prefix) {
    if (text.starts_with(prefix)) text.remove_prefix(prefix.size());
    return std::string(text);
}

std::string StringExt::DeleteSuffix(std::string_view text, std::string_view suffix) {
    if (text.ends_with(suffix)) text.remove_suffix(suffix.size());
    return std::string(text);
}

std::string StringExt::GetFirstLine(std::string_view text) { return std::string(text.substr(0, text.find('\n'))); }

std::string StringExt::SetMessageArgs(std::string_view text, std::span<const std::string> args) {
    std::string message;
    while (!text.empty()) {
        const std::size_t open = text.find('{');
        message += text.substr(0, open);
        if (open == text.npos) break;
        text.remove_prefix(open);
        std::size_t index = 0;
        const char* const end = text.data() + text.size();
        const auto [after, error] = std::from_chars(text.data() + 1, end, index);
        // With two arguments, "{1}" is replaced, while "{2}", "{x}", an unclosed "{1" and a number
        // too large for `size_t` fail this test. Then only the brace is copied, and the search
        // goes on right behind it.
        if (error == std::errc() && after != end && *after == '}' && index < args.size()) {
            message += args[index];
            text.remove_prefix(after + 1 - text.data());
        } else {
            message += '{';
            text.remove_prefix(1);
        }
    }
    return message;
}

std::string StringExt::RemoveSurrogatePairs(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // A lead byte of F0 or more starts a four-byte UTF-8 sequence. Three are skipped here and
        // the fourth by the loop's own step.
        if (static_cast<unsigned char>(text[i]) >= 0xF0) i += 3;   // the four bytes of a character beyond U+FFFF
        else plain += text[i];
    }
    return plain;
}

ZKDictionary<std::string, std::string> StringExt::ParseQueryString(std::string_view query) {
    ZKDictionary<std::string, std::string> pairs;
    if (query.empty()) return pairs;
    if (query.front() == '?') query.remove_prefix(1);
    for (bool more = true; more;) {
        const std::size_t end = query.find('&');
        const std::string_view pair = query.substr(0, end);
        const std::size_t equals = pair.find('=');
        const bool hasName = equals != pair.npos;
        // Names and values are unescaped only after the split, so "%26" or "%3D" can stand inside
        // a value. Only the first "=" divides: "a=b=c" gives "a" and "b=c".
        pairs.Add(hasName ? Unescape(pair.substr(0, equals)) : "", Unescape(hasName ? pair.substr(equals + 1) : pair));
        more = end != query.npos;
        if (more) query.remove_prefix(end + 1);
    }
    return pairs;
}

}   // namespace engine
