/*
 * Connects a fight with what lies around it through `battle::IBattleObserver`, so that the fight
 * needs to know only the interface. The constructor just stores what it is given; nothing is
 * subscribed before a victory. References need no more than a declaration, so several of the
 * services are only named here and included in the source file.
 */
#pragma once
#include "base/Event.h"
#include "engine/precedents/IPrecedent.h"
#include "meta/balance/IPlayerStatsModel.h"
#include "meta/run/Run.h"

namespace battle {
class EnemyLifecycleController;
class HeroPresenter;
}   // namespace battle
namespace platform {
class IAnalytics;
class ISocialNetwork;
}   // namespace platform

namespace meta {

class IComicsService;
class IPersonalOfferCalculationService;

/// What a battle in a run tells the run, the offers and analytics.
class BattleObserver final : public virtual battle::IBattleObserver {
public:
    // All but `ct` are kept as references, so each of these objects has to outlive the observer.
    BattleObserver(const IDungeonLevelModel& room, const IDungeonModel& dungeon, const IPlayerStatsModel& player,
                   engine::IPrecedentNavigation& navigation, IComicsService& comicsService,
                   battle::IBattleProgressReceiver& progress, const battle::EnemyLifecycleController& enemies,
                   battle::HeroPresenter& hero, IPersonalOfferCalculationService& personalOffers,
                   platform::IAnalytics& analytics, platform::ISocialNetwork& socialNetwork, Frames& frames,
                   CancellationToken ct)
        : _room(room),
          _dungeon(dungeon),
          _player(player),
          _navigation(navigation),
          _comicsService(comicsService),
          _progress(progress),
          _enemies(enemies),
          _hero(hero),
          _personalOffers(personalOffers),
          _analytics(analytics),
          _socialNetwork(socialNetwork),
          _frames(frames),
          _ct(std::move(ct)) {}

    // By value, unlike in `LevelComplete`: this is a coroutine, and a reference could be dead when
    // it goes on after a wait.
    Task<> BeforeBattleFinish(BattleResult result) override;
    void Resurrect(bool forHard) override;
    void SaveProgress() override;
    void LevelComplete(const BattleResult& result) override;

private:
    const IDungeonLevelModel& _room;
    const IDungeonModel& _dungeon;
    const IPlayerStatsModel& _player;
    engine::IPrecedentNavigation& _navigation;
    IComicsService& _comicsService;
    battle::IBattleProgressReceiver& _progress;
    const battle::EnemyLifecycleController& _enemies;
    battle::HeroPresenter& _hero;
    IPersonalOfferCalculationService& _personalOffers;
    platform::IAnalytics& _analytics;
    platform::ISocialNetwork& _socialNetwork;
    Frames& _frames;
    CancellationToken _ct;
    // A member, since the heal may come when `BeforeBattleFinish` has already ended. Its handler
    // uses `this`, so it must not outlast the observer.
    Subscription _healing;   // after a victory
};

}   // namespace meta
