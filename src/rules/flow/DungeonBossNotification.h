#pragma once
#include <string>

#include "rules/records/Choices.h"
#include "rules/records/Units.h"
#include "rules/run/BattleRun.h"
#include "rules/turns/ITutorialController.h"

namespace battle {

class IBattleUiNavigation;

/// Battles outside of dungeons have nothing to announce.
class DefaultBossNotification final : public virtual IBossNotification {
public:
    Task<> TryShowBossNotification(bool) override { return Task<>::Done(); }
};

/// The room of a dungeon in which a battle is fought.
struct DungeonRoom {
    std::string DungeonId;
    bool IsFirst = false;
    bool OnLastFloor = false;
    bool DungeonPassed = false;   // in an earlier run
};

/// Announces the final battle, and what the dungeon does to everybody in it.
class DungeonBossNotification final : public virtual IBossNotification {
public:
    DungeonBossNotification(DungeonRoom room, const BattleModel& battle, ITutorialFlags& tutorialFlags,
                            INotificationView& notificationView, IBattleUiNavigation& uiNavigation,
                            IBattleScreen& battleScreen, CancellationToken ct);
    Task<> TryShowBossNotification(bool again) override;
    void TryHideBossNotification() override;

private:
    Task<> ShowFinalBattle();
    Task<> ShowAura();

    DungeonRoom _room;
    ITutorialFlags& _tutorialFlags;
    INotificationView& _notificationView;
    IBattleUiNavigation& _uiNavigation;
    IBattleScreen& _battleScreen;
    CancellationToken _ct;
    // What the dungeon does, by the statuses that its run holds; each may be none
    const IKingOfUndeadAuraStatus* _kingsAura = nullptr;
    const ChangeCardLevelStatus* _cardLevelAura = nullptr;
    const SummonMobStatus* _summon = nullptr;
};

}   // namespace battle
