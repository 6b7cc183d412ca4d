#pragma once
#include <string>
#include <string_view>

#include "core/Fwd.h"

namespace core {

/// Words in lower case, joined by underscores, of a name in mixed case: "HeroSkin" becomes "hero_skin", "UIScreen"
/// "ui_screen", "Level2" "level_2". Effects and analytics events are named so. Letters beyond ASCII stay as they are.
std::string ToLowerWithUnderscopes(std::string_view name);

}   // namespace core
