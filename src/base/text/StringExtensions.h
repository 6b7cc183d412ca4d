#pragma once
#include <string>
#include <string_view>

namespace base {

/// Words in lower case, joined by underscores, of a name in mixed case: "HeroSkin" becomes "hero_skin", "UIScreen"
/// "ui_screen", "Level2" "level_2". Effects and analytics events are named so. Letters beyond ASCII stay as they are.
std::string ToLowerWithUnderscores(std::string_view name);

/// For any kind of `optional`.
template <class OptionalText>
bool IsNullOrEmpty(const OptionalText& text) {
    return !text || text->empty();
}

inline std::string Copy(std::string_view text) { return std::string(text); }

/// The one copy that the program keeps, to its end, of a text that comes thousands of times. Any thread may ask.
const std::string& Intern(std::string_view text);
/// That copy; none if nobody has asked for it yet.
const std::string* IsInterned(std::string_view text);

}   // namespace base
