/*
 * Runs dungeon battles one after another outside any run, and checks the room table those battles
 * use. The constructor fills one hero and one battle model from the balance tables, and each later
 * fight reuses both. For a fight, a room is chosen, a container is made with the run itself
 * standing behind several battle interfaces, and both models go to the gameplay code. Rewards
 * gather in the run while enemies are paid for. The room check is separate: it needs no run, only
 * the tables and the unit looks.
 */
#include "app/SingleBattle.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/Json.h"
#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/player/ExperienceLevelDef.h"
#include "platform/content/ContentCheck.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/flow/BattleEnd.h"
#include "rules/flow/DungeonBossNotification.h"
#include "rules/flow/TutorialController.h"
#include "rules/map/ITileMap.h"
#include "rules/view/IBattleScreen.h"
#include "stage/view/units/UnitViewFactories.h"

namespace app {

namespace {

/// A card as it comes, without upgrades.
class NewCard final : public virtual battle::IReadonlyCardModel {
public:
    NewCard(const meta::ICardsService& cards, battle::CardType type) : _cards(cards), _type(type) {}
    // Asked without a level, the card answers as level 1.
    battle::CardStatsModel GetStats() const override { return GetStats(1); }
    battle::CardStatsModel GetStats(int level) const override { return _cards.GetStats(_type, level); }

private:
    const meta::ICardsService& _cards;
    battle::CardType _type;
};

}   // namespace

SingleBattle::SingleBattle(Container& services, engine::IPrecedentNavigation& navigation,
                           const meta::ICardsService& cards, const meta::IConstantBalanceService& constants,
                           const battle::BattleGameplayConfig& pace, engine::IJsonSettingLoader& tables)
    : Hero(New<battle::HeroModel>()),
      Battle(New<battle::BattleModel>()),
      _services(services),
      _cards(cards),
      _navigation(navigation),
      _constants(constants.Values()),
      _rooms(tables.GetData<battle::LevelTemplate>()) {
    const auto levels = tables.GetData<meta::ExperienceLevelDef>();
    // The first row of the level table gives the hero's health, and he starts with all of it. An
    // empty table throws here.
    Hero->CurrentHp = Hero->MaxHp = levels.at(0).Hp;
    Hero->Look.HeroId = constants.Values().DefaultHero;
    SetDeck(constants.Values().DefaultDeck);
    // Needs `_rooms`, which the initializer list has filled by now. With an empty room table the
    // constructor ends here with an exception.
    EnterRoom(0);
    Battle->Visual.Background = "battle/Crypt";
    Battle->Visual.SpawnVisualSettings = pace.SpawnVisualSettings;
    Battle->Settings.DefaultBattleSpeed = pace.DefaultBattleSpeed;
    Battle->Settings.ClickHoldingThreshold = _constants.ClickHoldingThreshold;
    Battle->Settings.ClickHoldingDuration = _constants.ClickHoldingDuration;
}

void SingleBattle::SetDeck(std::span<const battle::CardType> cards) {
    Hero->DeckModel.clear();
    // A type listed twice gives two separate card objects. Each keeps a reference to the card
    // service, which must outlive the deck.
    for (const auto type : cards) Hero->DeckModel.push_back(New<NewCard>(_cards, type));
}

void SingleBattle::EnterRoom(std::size_t room) {
    if (_rooms.empty()) throw std::runtime_error("balance/LevelTemplate.json has no room to fight in");
    // Wraps around, so a caller may count upwards without end: with 3 rooms, 2 is the last one and
    // 3 is the first again.
    _room = room % _rooms.size();
    Battle->Level = _rooms[_room];
}

Ref<Container> SingleBattle::NewServices() {
    // A child of the outer container: what is registered here hides the outer registration for
    // this battle only, and the rest is still found outside.
    auto services = New<Container>(Ref(&_services));
    services
        ->Borrow<SingleBattle, battle::ILevelRewardService, battle::IBattleObserver, battle::IBattleProgressReceiver,
                 battle::IBattleProgressCounter, battle::IAutoBattleAvailableSource>(*this);
    services->Single<battle::EmptyTutorialController, battle::ITutorialController>();
    services->Single<battle::DefaultBossNotification, battle::IBossNotification>();
    services->Single<battle::DefaultLevelRule, battle::ILevelRule>();
    return services;
}

Task<battle::BattleResult> SingleBattle::Fight(Ref<Container> services, CancellationToken ct) {
    // This is no coroutine, so the old rewards are gone as soon as it is called, not when the task
    // is awaited.
    _rewards = {};
    return battle::BattleGameplay::Fight(_navigation, std::move(services), Battle, Hero, std::move(ct));
}

battle::DungeonRewards SingleBattle::AddReward(const battle::IEnemyModel& enemy) {
    // With 5 for an enemy and 2 for a level, an enemy of level 3 brings 5 + 2 * 3 = 11. The caller
    // gets these 11 alone, while `_rewards` holds the sum of the battle.
    const int soft = _constants.SoftForEnemy + _constants.SoftForLevelEnemy * enemy.Level();
    _rewards.BattleReward.Soft += soft;
    return {.BattleReward = {.Soft = soft}};
}

Task<> FightForever(engine::Host& host) {
    const auto run = host.Module().Services().Make<SingleBattle>();
    // The counter only grows, as `EnterRoom` wraps it. The loop has no exit of its own; only an
    // exception ends it.
    for (std::size_t room = 0;;) {
        run->EnterRoom(room);
        const battle::BattleResult result = co_await run->Fight(run->NewServices());
        if (result.Win) ++room;
    }
}

/// Tells of what stands outside the room or where something else stands.
static void CheckObstacles(const battle::LevelTemplate& room, battle::IObstacleViewFactory& views,
                           const platform::ContentCheck::Report& report) {
    std::vector<battle::TilePosition> taken;
    for (const auto& obstacle : room.ObstaclesSpawns) {
        const battle::GridSize size = views.GetSize(obstacle.ObstacleType);
        for (const auto tile : battle::ITileMap::GetObjectPosition(size, obstacle.TilePosition).Tiles()) {
            // The size is exclusive: in a room 5 wide, X runs from 0 to 4.
            const bool isInside = tile.X >= 0 && tile.X < room.Size.X && tile.Z >= 0 && tile.Z < room.Size.Z;
            if (!isInside || std::ranges::find(taken, tile) != taken.end()) {
                report.Tell(fmt::format("balance/LevelTemplate.json: in the room {} there is no place for the {} at {}",
                                        room.Id, battle::EnumText(obstacle.ObstacleType),
                                        obstacle.TilePosition.ToString()));
                // One report for an obstacle is enough. Its tiles noted before this one stay
                // taken, so a later obstacle on them is reported too.
                break;
            }
            taken.push_back(tile);
        }
    }
}

void AddRoomCheck(platform::ContentCheck& check, engine::IJsonSettingLoader& tables, battle::UnitLooks& looks) {
    // The check keeps references to both arguments, so they must live for as long as it can be
    // run.
    check.Add("rooms", [&tables, &looks](const platform::ContentCheck::Report& report) {
        const auto views = New<battle::UnitViewFactories>(looks);
        report.Try([&] {
            for (const auto& room : tables.GetData<battle::LevelTemplate>()) {
                views->BeginRoom();
                CheckObstacles(room, *views, report);
            }
        });
        // The result is dropped, since reading the table is the whole check.
        report.Try([&] { tables.GetData<meta::ExperienceLevelDef>(); });
    });
}

}   // namespace app
