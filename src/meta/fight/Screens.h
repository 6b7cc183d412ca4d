#pragma once
// What opens over a fight, and asks for the way back into one.
#include <functional>

#include "engine/ui/ScreenUtils.h"
#include "rules/view/IBattleScreen.h"

namespace screens {
class BattleCardInfoPopupScreenPresenter;
class NextLevelScreenPresenter;
class ResumeScreenPresenter;
class ResurrectionScreenPresenter;
class WinScreenPresenter;
}   // namespace screens

namespace meta {

using engine::ScreenOf;
/// Implements battle::IBattleCardInfoPopup.
inline constexpr ScreenOf<screens::BattleCardInfoPopupScreenPresenter, void(base::Ref<battle::IAbilityCard> card)>
    BattleCardInfoPopup;
inline constexpr ScreenOf<screens::ResumeScreenPresenter, bool()> ResumeScreen;   // true: on with the run
inline constexpr ScreenOf<screens::ResurrectionScreenPresenter, battle::ResurrectionAnswer()> ResurrectionScreen;

struct WinScreenShowParam {
    std::function<void()> RestartEvent;   // or none
};
inline constexpr ScreenOf<screens::WinScreenPresenter, void(WinScreenShowParam param)> WinScreen;

struct NextLevelScreenShowParam {
    std::function<void()> OnClickEvent;   // or none
};
inline constexpr ScreenOf<screens::NextLevelScreenPresenter, bool(NextLevelScreenShowParam param)> NextLevelScreen;

}   // namespace meta
