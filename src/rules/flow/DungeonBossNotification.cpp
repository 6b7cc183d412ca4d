/*
 * Tells the player about the last floor and about what the dungeon's statuses do. A first call may
 * show the final battle and, in the first room, the aura; a repeated call shows the aura alone.
 * Each notice is awaited before the next one begins.
 */
#include "rules/flow/DungeonBossNotification.h"

#include <cstdlib>

#include "rules/EnemyType.h"
#include "rules/turns/PlayStep.h"
#include "rules/view/IBattleScreen.h"
#include "rules/view/INotificationView.h"

namespace battle {

// The statuses are looked up once, here, and kept as plain pointers. One that joins the run later
// is not noticed.
DungeonBossNotification::DungeonBossNotification(DungeonRoom room, const BattleModel& battle,
                                                 ITutorialFlags& tutorialFlags, INotificationView& notificationView,
                                                 IBattleUiNavigation& uiNavigation, IBattleScreen& battleScreen,
                                                 CancellationToken ct)
    : _room(std::move(room)),
      _tutorialFlags(tutorialFlags),
      _notificationView(notificationView),
      _uiNavigation(uiNavigation),
      _battleScreen(battleScreen),
      _ct(std::move(ct)),
      _kingsAura(FirstStatus<IKingOfUndeadAuraStatus>(battle.Statuses)),
      _cardLevelAura(FirstStatus<ChangeCardLevelStatus>(battle.Statuses)),
      _summon(FirstStatus<SummonMobStatus>(battle.Statuses)) {}

Task<> DungeonBossNotification::TryShowBossNotification(bool again) {
    try {
        if (!again) co_await ShowFinalBattle();
        if (again || _room.IsFirst) co_await ShowAura();
        // Also reached in later rooms, where the aura itself was not shown. A cancelled notice
        // skips it.
        if (_kingsAura || _cardLevelAura || _summon) _battleScreen.ActivateInfoButton();
    } catch (const OperationCancelled&) {
        // Another notice took its place, or the battle is over: nobody waits for this one any more.
    }
}

void DungeonBossNotification::TryHideBossNotification() { _notificationView.TryHideNotification(); }

Task<> DungeonBossNotification::ShowFinalBattle() {
    if (!_room.OnLastFloor || !_tutorialFlags.IsSet(TutorialFlag::BattleTutorialPassed)) co_return;
    co_await _notificationView.ShowNotification(NotificationType::FinalBattle);
    // The plot line is only for a dungeon that has not been passed yet.
    if (_room.DungeonPassed) co_return;
    // A dungeon may have no such line. Its aura is told all the same.
    co_await PlayStep(
        [this] { return _notificationView.ShowNotification(NotificationType::PlotEnemyMessage, _room.DungeonId); }, _ct,
        "the line of the dungeon's plot");
}

// Shows one aura at most: the king's goes before the card level's, and that before the summons. A
// summons of another type than DemonImp is not announced, though it still activates the info
// button.
Task<> DungeonBossNotification::ShowAura() {
    if (_kingsAura) {
        if (!_tutorialFlags.IsSet(TutorialFlag::DebuffMessageShown)) {
            co_await _uiNavigation.ShowTutorialMessage("Debuff", _ct)->Closed();
            // Set only after the message was closed. If the wait is cancelled, the message comes
            // again next time.
            _tutorialFlags.Set(TutorialFlag::DebuffMessageShown);
        }
        // The notice gets the amount without its sign: -20 becomes 20.
        co_await _notificationView.ShowNotification(NotificationType::DeadLordAura,
                                                    std::abs(_kingsAura->GetHpPercent()));
    } else if (_cardLevelAura) {
        co_await _notificationView.ShowNotification(NotificationType::MineLordAura,
                                                    std::abs(_cardLevelAura->DeltaLevel));
    } else if (_summon && _summon->EnemyType == EnemyType::DemonImp) {
        co_await _notificationView.ShowNotification(NotificationType::ImpSummon, _summon->NumberOfTurns);
    }
}

}   // namespace battle
