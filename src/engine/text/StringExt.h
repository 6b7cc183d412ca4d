#pragma once
#include <span>
#include <string>
#include <string_view>

#include "base/Collections.h"
#include "engine/Fwd.h"

namespace engine {

/// Small things that are done to texts.
class StringExt {
public:
    // By the words of the `TextManager`, which must have begun
    static std::string Translate(const std::string& id);
    static bool HasTranslate(const std::string& id);

    static std::string DeletePrefix(std::string_view text, std::string_view prefix);
    static std::string DeleteSuffix(std::string_view text, std::string_view suffix);
    /// Up to the first line feed.
    static std::string GetFirstLine(std::string_view text);
    /// Every "{0}" becomes the first argument, every "{1}" the second one, and so on. An argument is not searched
    /// again.
    static std::string SetMessageArgs(std::string_view text, std::span<const std::string> args);
    /// Without the characters beyond the basic ones (emoji, for instance), which old typefaces lack.
    static std::string RemoveSurrogatePairs(std::string_view text);
    /// The pairs of an address such as "?name=Ysolde&turns=3", in their order. What has no "=" gets the empty name.
    /// A repeated name is refused, as by the dictionary itself.
    static ZKDictionary<std::string, std::string> ParseQueryString(std::string_view query);
};

}   // namespace engine
