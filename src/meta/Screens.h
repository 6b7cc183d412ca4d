#pragma once
// The screens that every flow may open.
#include <optional>
#include <string>

#include "engine/ui/ScreenUtils.h"
#include "meta/Fwd.h"

namespace screens {
class FadeScreenPresenter;
class PreloadingScreenPresenter;
class TutorialMessageScreenPresenter;
}   // namespace screens

namespace meta {

/// What one caller wants otherwise than the message's own line in the configuration says.
struct MessageShowParams {
    std::optional<bool> BlockInput, HideOnClick, EnableTypeAnimation;
};

using engine::ScreenOf;
inline constexpr ScreenOf<screens::FadeScreenPresenter, void(engine::FadeScreenAnimation animation)> FadeScreen;
inline constexpr ScreenOf<screens::PreloadingScreenPresenter, void()> PreloadingScreen;   // before a battle
/// Implements battle::ITutorialMessage. Ends when the player has read it, or by its opener's hand.
inline constexpr ScreenOf<screens::TutorialMessageScreenPresenter, void(std::string id, MessageShowParams params)>
    TutorialMessageScreen;

}   // namespace meta
