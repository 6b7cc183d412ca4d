#pragma once
#include <string>

#include <glm/vec2.hpp>

#include "engine/ui/ScreenUtils.h"

namespace screens {
class HeroEditScreenPresenter;
class HeroScreenPresenter;
class HeroSkillInfoPopupScreenPresenter;
}   // namespace screens

namespace meta {

using engine::ScreenOf;
inline constexpr ScreenOf<screens::HeroScreenPresenter, void()> HeroScreen;
inline constexpr ScreenOf<screens::HeroEditScreenPresenter, void()> HeroEditScreen;
/// The description is a term, the place that of the skill's icon in the user interface.
inline constexpr ScreenOf<screens::HeroSkillInfoPopupScreenPresenter, void(std::string description, glm::vec2 place)>
    HeroSkillInfoPopup;

}   // namespace meta
