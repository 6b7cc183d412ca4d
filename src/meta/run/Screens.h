/*
 * Declares what a run can ask of its map, the values for the result screen, and a constant for
 * each screen. Each constant ties a presenter type to a function signature, which lists what the
 * screen is opened with and what comes back.
 */
#pragma once
// The screens of a run, as the run opens them.
#include "engine/ui/ScreenUtils.h"
#include "meta/run/Run.h"
#include "rules/records/ActionPoints.h"

namespace screens {
// The constants below need only the names, so this header pulls in no presenter.
class AltarScreenPresenter;
class ChestScreenPresenter;
class ChestRewardScreenPresenter;
class ChoicePopupScreenPresenter;
class DamageScreenPresenter;
class DungeonBuffScreenPresenter;
class DungeonDebuffScreenPresenter;
class DungeonResultScreenPresenter;
class DungeonScreenPresenter;
class EmptyRoomScreenPresenter;
class FightScreenPresenter;
class HealScreenPresenter;
}   // namespace screens

namespace meta {

/// The map of a run. Its five animations hold the fingers.
class IDungeonScreen : public virtual engine::IScreen {
public:
    // Like the next four it returns a task, so the run can wait for the end before its next step.
    virtual Task<> PlayStartAnimationAsync() = 0;
    virtual Task<> PlayProgressAnimationAsync() = 0;   // what changed since the rooms were last drawn
    // Takes a Ref, unlike UpdateCurrentLevel, so that the room stays alive while the animation
    // runs.
    virtual Task<> PlayStartLevelAnimationAsync(Ref<IDungeonLevelModel> room) = 0;
    virtual Task<> PlayOpenChestAsync(int rewardsCardCount) = 0;
    virtual Task<> ScrollToCurrentFloor(bool animated) = 0;
    // Returns no task, so the caller has nothing to wait for.
    virtual void UpdateCurrentLevel(const IDungeonLevelModel& room) = 0;
    virtual void ShowBossLevelHint() = 0;
    virtual void HideBossLevelHint() = 0;
    virtual void ShowNextLevelHint() = 0;
};

// Holds plain values and no reference to the run, so it stays valid when the run is dropped.
struct DungeonResultModel {
    std::string Name;
    battle::DungeonRewards Rewards;
    int CardRewardForPass = 0;
    bool Win = false;
    int LevelsCountCompleted = 0, TurnsCountMade = 0;
    // Empty outside that mode, which is not the same as a rating of 0.
    std::optional<int> Rating;   // the endless mode: before this battle
    // Not yet contained in Rating: 100 there and 15 here mean 115 after the battle.
    int RatingToAdd = 0;
};

using engine::ScreenOf;
inline constexpr ScreenOf<screens::DungeonScreenPresenter, void(Ref<IDungeonInProgressModel>)> DungeonScreen;
inline constexpr ScreenOf<screens::ChoicePopupScreenPresenter, void()> ChoicePopupScreen;
// This screen and the chest's answer with a bool; the others give nothing back.
inline constexpr ScreenOf<screens::AltarScreenPresenter, bool()> AltarScreen;
inline constexpr ScreenOf<screens::ChestScreenPresenter, bool()> ChestScreen;
inline constexpr ScreenOf<screens::ChestRewardScreenPresenter, void(Reward)> ChestRewardScreen;
inline constexpr ScreenOf<screens::DamageScreenPresenter, void(int damage, int hp, int maxHp)> DamageScreen;
inline constexpr ScreenOf<screens::HealScreenPresenter, void(int heal)> HealScreen;
inline constexpr ScreenOf<screens::DungeonBuffScreenPresenter, void(Ref<IChangeApStatus>)> DungeonBuffScreen;
inline constexpr ScreenOf<screens::DungeonDebuffScreenPresenter, void(Ref<IChangeApStatus>)> DungeonDebuffScreen;
inline constexpr ScreenOf<screens::EmptyRoomScreenPresenter, void()> EmptyRoomScreen;
inline constexpr ScreenOf<screens::FightScreenPresenter, void(bool altar, bool hard)> FightScreen;
inline constexpr ScreenOf<screens::DungeonResultScreenPresenter, void(DungeonResultModel)> DungeonResultScreen;

}   // namespace meta
