#pragma once
// What opens over a fight, and asks for the way back into one.
#include "engine/ui/ScreenUtils.h"
#include "rules/view/IBattleScreen.h"

namespace screens {
class BattleCardInfoPopupScreenPresenter;
class ResumeScreenPresenter;
class ResurrectionScreenPresenter;
}   // namespace screens

namespace meta {

using engine::ScreenOf;
/// Implements battle::IBattleCardInfoPopup.
inline constexpr ScreenOf<screens::BattleCardInfoPopupScreenPresenter, void(base::Ref<battle::IAbilityCard> card)>
    BattleCardInfoPopup;
inline constexpr ScreenOf<screens::ResumeScreenPresenter, bool()> ResumeScreen;   // true: on with the run
inline constexpr ScreenOf<screens::ResurrectionScreenPresenter, battle::ResurrectionAnswer()> ResurrectionScreen;

}   // namespace meta
