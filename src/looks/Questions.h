#pragma once
#include <functional>
#include <string>

#include <glm/vec2.hpp>

#include "engine/ui/ScreenUtils.h"

namespace screens {
class ConfirmScreenPresenter;
class ConfirmationScreenPresenter;
class ConsumablesScreenPresenter;
class DialogScreenPresenter;
}   // namespace screens

namespace battle {

/// A question with up to two answers. An answer without a text is not offered. `A` stands at the left; `B`, at the
/// right, is the safe one and stands out.
struct DialogScreenShowParam {
    std::string Title, Description, ButtonAText, ButtonBText;                 // already in the player's language
    std::function<void()> EventAButtonClick, EventBButtonClick, EventClose;   // run before the popup goes
};
inline constexpr engine::ScreenOf<screens::DialogScreenPresenter, void(DialogScreenShowParam param)> DialogScreen;

/// "Use it?", beside a point of the screen in pixels.
inline constexpr engine::ScreenOf<screens::ConfirmScreenPresenter, bool(glm::vec2 screenPoint)> ConfirmScreen;

/// Yes or no, to the question of a term; an empty one asks the usual question.
inline constexpr engine::ScreenOf<screens::ConfirmationScreenPresenter, bool(std::string term)> ConfirmationScreen;

/// What each choice does; it is done before the screen goes. One that does nothing may be left out.
struct ConsumablesScreenShowParam {
    std::function<void()> OnEventChooseHealthPack, OnEventChooseStimulator, OnEventChooseInvincibility;
};
inline constexpr engine::ScreenOf<screens::ConsumablesScreenPresenter, void(ConsumablesScreenShowParam param)>
    ConsumablesScreen;

}   // namespace battle
