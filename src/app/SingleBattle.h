#pragma once
#include "meta/balance/Constants.h"
#include "meta/cards/ICardsService.h"
#include "meta/fight/BattleGameplay.h"
#include "rules/flow/BattleGameplayConfig.h"
#include "rules/input/IAutoBattleAvailableSource.h"

namespace engine {
class Host;
}
namespace platform {
class ContentCheck;
}
namespace battle {
class UnitLooks;
}

namespace app {

using namespace base;

/// One battle without a run around it, with the hero and the deck of a new player. Collects the rewards, and counts the
/// rooms of the table `LevelTemplate` as the floors of its dungeon.
class SingleBattle final : public virtual battle::ILevelRewardService,
                           public virtual battle::IBattleObserver,
                           public virtual battle::IBattleProgressReceiver,
                           public virtual battle::IBattleProgressCounter,
                           public virtual battle::IAutoBattleAvailableSource {
public:
    SingleBattle(Container& services, engine::IPrecedentNavigation& navigation, const meta::ICardsService& cards,
                 const meta::IConstantBalanceService& constants, const battle::BattleGameplayConfig& pace,
                 engine::IJsonSettingLoader& tables);

    // What the next battle begins with
    Ref<battle::HeroModel> Hero;
    Ref<battle::BattleModel> Battle;   // in the first room
    void SetDeck(std::span<const battle::CardType> cards);
    void EnterRoom(std::size_t room);   // after the last one comes the first

    /// `services` is this battle's own container, for who wants to look into it or to add something; see `NewServices`.
    Task<battle::BattleResult> Fight(Ref<Container> services, CancellationToken ct = {});
    Ref<Container> NewServices();

    battle::DungeonRewards Reward() const override { return _rewards; }
    battle::DungeonRewards AddReward(const battle::IEnemyModel& enemy) override;
    Task<> BeforeBattleFinish(battle::BattleResult) override { return Task<>::Done(); }
    void Resurrect(bool) override {}
    void SaveProgress() override {}
    void LevelComplete(const battle::BattleResult&) override {}
    bool Available() const override { return true; }

    bool CountsTurns() const override { return false; }
    int Current() const override { return static_cast<int>(_room) + 1; }
    int Last() const override { return static_cast<int>(_rooms.size()); }
    Event<>& ChangedEvent() override { return _changed; }

private:
    Container& _services;
    const meta::ICardsService& _cards;
    engine::IPrecedentNavigation& _navigation;
    const meta::BattleConstants& _constants;
    const std::vector<battle::LevelTemplate> _rooms;
    std::size_t _room = 0;
    Event<> _changed;   // never in a battle
    battle::DungeonRewards _rewards;
};

/// Each fight is followed by the next. A lost one is tried again.
Task<> FightForever(engine::Host& host);

/// Reads the tables of the rooms and of the hero's levels, and finds obstacles outside their room or in one another's
/// place.
void AddRoomCheck(platform::ContentCheck& check, engine::IJsonSettingLoader& tables, battle::UnitLooks& looks);

}   // namespace app
