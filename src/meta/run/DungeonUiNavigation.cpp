/*
 * Opens the screens of a run through the navigation it was given, and returns their answers as
 * tasks. The map is the one screen kept in a member: TryShowDungeonScreenAsync stores it and
 * TryHideDungeonScreen takes it out again and disposes of it. The others are asked and forgotten:
 * each method passes its arguments to AskAsync of one screen and returns that task as it is, so
 * nothing about them is remembered here.
 */
#include "meta/run/DungeonUiNavigation.h"

#include "engine/precedents/PrecedentUtils.h"
#include "meta/Screens.h"
#include "meta/cards/Screens.h"
#include "meta/fight/Screens.h"

namespace meta {

// `run` and `room` are taken by value, so the coroutine has its own references to them through all
// the waits below.
Task<bool> DungeonUiNavigation::TryShowDungeonScreenAsync(Ref<IDungeonInProgressModel> run,
                                                          Ref<IDungeonLevelModel> room, CancellationToken ct,
                                                          bool scrollAnimation) {
    // The member is set further down, after the wait, so this test notices a map that has finished
    // opening and not one that is still on its way. Await one call before making the next.
    if (_dungeonScreen) co_return false;
    const auto screen = engine::Entry<IDungeonScreen>(*meta::DungeonScreen.Build(_navigation, ct, std::move(run)));
    co_await engine::WaitShowAsync(screen);
    // Stored after the wait, so a wait that throws leaves the member empty and the map can be
    // opened by a later call. The last two steps use the local `screen`, because
    // TryHideDungeonScreen may empty the member during the scroll.
    _dungeonScreen = screen;
    screen->UpdateCurrentLevel(*room);
    co_await screen->ScrollToCurrentFloor(scrollAnimation);
    co_return true;
}

void DungeonUiNavigation::TryHideDungeonScreen() {
    // The member is emptied before Dispose runs, so whatever Dispose sets off already finds no
    // open map, and a second call does nothing.
    if (const auto screen = std::exchange(_dungeonScreen, nullptr)) screen->Dispose();
}

Task<> DungeonUiNavigation::ShowWaitHideChoicePopup(CancellationToken ct) {
    return ChoicePopupScreen.AskAsync(_navigation, std::move(ct));
}
Task<bool> DungeonUiNavigation::ShowAltarRoom(CancellationToken ct) {
    return AltarScreen.AskAsync(_navigation, std::move(ct));
}
Task<bool> DungeonUiNavigation::ShowChestRoom(CancellationToken ct) {
    return ChestScreen.AskAsync(_navigation, std::move(ct));
}
Task<> DungeonUiNavigation::ShowBuffAsync(Ref<IChangeApStatus> status, CancellationToken ct) {
    return DungeonBuffScreen.AskAsync(_navigation, std::move(ct), std::move(status));
}
Task<> DungeonUiNavigation::ShowDebuffAsync(Ref<IChangeApStatus> status, CancellationToken ct) {
    return DungeonDebuffScreen.AskAsync(_navigation, std::move(ct), std::move(status));
}
Task<> DungeonUiNavigation::ShowHealAsync(int heal, CancellationToken ct) {
    return HealScreen.AskAsync(_navigation, std::move(ct), heal);
}
Task<> DungeonUiNavigation::ShowChestRewardAsync(Reward reward, CancellationToken ct) {
    return ChestRewardScreen.AskAsync(_navigation, std::move(ct), reward);
}
Task<> DungeonUiNavigation::ShowDamageAsync(int damage, int currentHp, int maxHp, CancellationToken ct) {
    return DamageScreen.AskAsync(_navigation, std::move(ct), damage, currentHp, maxHp);
}
Task<> DungeonUiNavigation::ShowEmptyRoomAsync(CancellationToken ct) {
    return EmptyRoomScreen.AskAsync(_navigation, std::move(ct));
}
Task<> DungeonUiNavigation::ShowFightAsync(bool altar, bool hard, CancellationToken ct) {
    return FightScreen.AskAsync(_navigation, std::move(ct), altar, hard);
}

Task<> DungeonUiNavigation::ShowTutorialMessage(std::string id, CancellationToken ct) {
    return TutorialMessageScreen.AskAsync(_navigation, std::move(ct), std::move(id), {});
}

Task<battle::ResurrectionAnswer> DungeonUiNavigation::ShowResurrectionAsync(CancellationToken ct) {
    return ResurrectionScreen.AskAsync(_navigation, std::move(ct));
}

Task<> DungeonUiNavigation::ShowResultAsync(bool win, const IDungeonInProgressModel& run, DungeonRewards rewards,
                                            CancellationToken ct) {
    // This is no coroutine: the counts are read from `run` at the call, before the task is
    // returned, and later turns or levels don't change them.
    const auto& dungeon = run.DungeonInfo();
    return DungeonResultScreen.AskAsync(_navigation, std::move(ct),
                                        {.Name = dungeon.Def().Name,
                                         .Rewards = rewards,
                                         .CardRewardForPass = dungeon.CardRewardForPass(),
                                         .Win = win,
                                         .LevelsCountCompleted = run.LevelsCountCompleted(),
                                         .TurnsCountMade = run.TurnsCountMade()});
}

Task<> DungeonUiNavigation::ShowRewardAsync(std::vector<CardReward> rewards, CancellationToken ct) {
    return RewardScreen.AskAsync(_navigation, std::move(ct), std::move(rewards), RewardGrant::Afterwards,
                                 CardObtaining::Battle);
}

}   // namespace meta
