#pragma once
#include <string>
#include <string_view>

namespace base {

/// Words in lower case, joined by underscores, of a name in mixed case: "HeroSkin" becomes "hero_skin", "UIScreen"
/// "ui_screen", "Level2" "level_2". Effects and analytics events are named so. Letters beyond ASCII stay as they are.
std::string ToLowerWithUnderscores(std::string_view name);

}   // namespace base
