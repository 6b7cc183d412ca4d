#pragma once
#include <string>
#include <vector>

#include "meta/run/Screens.h"
#include "rules/view/IBattleScreen.h"

namespace meta {

/// The screens of one run: its map, what happens in the rooms, what it ends with.
class DungeonUiNavigation final : public virtual Object {
public:
    explicit DungeonUiNavigation(engine::IPrecedentNavigation& navigation) : _navigation(navigation) {}

    /// Opens the map with the hero in `room`. False: it was open.
    Task<bool> TryShowDungeonScreenAsync(Ref<IDungeonInProgressModel> run, Ref<IDungeonLevelModel> room,
                                         CancellationToken ct, bool scrollAnimation);
    void TryHideDungeonScreen();
    /// The open map. Ask only between the two calls above.
    IDungeonScreen& DungeonScreen() const {
        if (!_dungeonScreen) throw OperationCancelled();   // the run is being closed
        return *_dungeonScreen;
    }

    // What waits in a room, each until the player has closed it
    Task<> ShowWaitHideChoicePopup(CancellationToken ct);   // between two floors
    Task<bool> ShowAltarRoom(CancellationToken ct);         // true: he uses it
    Task<bool> ShowChestRoom(CancellationToken ct);         // true: he opens it
    Task<> ShowBuffAsync(Ref<IChangeApStatus> status, CancellationToken ct);
    Task<> ShowDebuffAsync(Ref<IChangeApStatus> status, CancellationToken ct);
    Task<> ShowHealAsync(int heal, CancellationToken ct);
    Task<> ShowChestRewardAsync(Reward reward, CancellationToken ct);
    Task<> ShowDamageAsync(int damage, int currentHp, int maxHp, CancellationToken ct);
    Task<> ShowEmptyRoomAsync(CancellationToken ct);
    Task<> ShowFightAsync(bool altar, bool hard, CancellationToken ct);

    Task<> ShowTutorialMessage(std::string id, CancellationToken ct);   // until it has been read
    Task<battle::ResurrectionAnswer> ShowResurrectionAsync(CancellationToken ct);
    /// `rewards`: of the whole run, and for its end.
    Task<> ShowResultAsync(bool win, const IDungeonInProgressModel& run, DungeonRewards rewards, CancellationToken ct);
    Task<> ShowRewardAsync(std::vector<CardReward> rewards, CancellationToken ct);   // which are given afterwards

private:
    engine::IPrecedentNavigation& _navigation;
    Ref<IDungeonScreen> _dungeonScreen;
};

}   // namespace meta
