/*
 * Plays a run through a dungeon, room after room. Play sets up a game of its own from a seed,
 * while PlayRooms takes the services of a game that is already in a dungeon. Rooms then walks from
 * floor to floor: it starts a room, settles it peacefully or by a fight, and picks the next one by
 * chance. The progress service carries health, statuses and rewards between rooms; each fight is
 * equipped from it and hands its result back to it.
 */
#include "Runs.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "base/Numbers.h"
#include "base/RandomUtils.h"
#include "careful/Marks.h"
#include "meta/player/ExperienceLevelBalanceService.h"
#include "rules/EnumText.h"
#include "rules/StatusType.h"
#include "rules/input/AutoBattle.h"
#include "rules/records/ActionPoints.h"
#include "rules/view/IBattleScreen.h"
#include "rules/view/IPlayerMarkersPresenter.h"

namespace balance {

using namespace meta;

namespace {

constexpr float kHealPercent = 30;   // the choice that he always takes
constexpr int kMostRounds = 60;      // then he gives up

/// He blocks some blows from ahead, and some of his strong ones stun.
const StatusDef kKnightsSkills[] = {{.StatusType = StatusType::BlockFrontDamage, .Params = {"999", "15"}},
                                    {.StatusType = StatusType::StunningStrongAttack, .Params = {"999", "20", "1"}}};

// A card at a fixed level, whatever the player owns. It refers to the cards service, which must
// outlive it.
class GrownCard final : public virtual IReadonlyCardModel {
public:
    GrownCard(const meta::ICardsService& cards, CardType type, int level) : _cards(cards), _type(type), _level(level) {}
    CardStatsModel GetStats() const override { return GetStats(_level); }
    CardStatsModel GetStats(int level) const override { return _cards.GetStats(_type, level); }

private:
    const meta::ICardsService& _cards;
    CardType _type;
    int _level;
};

const char* NameOf(CurrencyType type) { return type == CurrencyType::Soft ? "coins" : "gems"; }

std::string TextOf(const Reward& reward) {
    return fmt::format("{} {}, {} {}, {} cards", reward.Soft, NameOf(CurrencyType::Soft), reward.Hard,
                       NameOf(CurrencyType::Hard), reward.Cards);
}

std::string TextOf(const LevelTemplate& room) {
    std::vector<std::string> enemies;
    for (const auto& enemy : room.SpawnInfos) {
        enemies.push_back(fmt::format("{}{} {}", enemy.EnemyMode == EnemyMode::Elite ? "elite " : "",
                                      EnumText(enemy.EnemyType), enemy.Level));
    }
    return fmt::format("{}", fmt::join(enemies, ", "));
}

class Rooms {
public:
    // Keeps references to the run, the decks and the teller, so they must live until Play is done.
    // The seed of the fights is drawn from the run's own chance, which ties them to its seed as
    // well.
    Rooms(const OpenRun& run, const std::vector<DeckDef>& decks, PlayerKind player,
          const std::function<void(const std::string&)>& tell)
        : _game(run),
          _decks(decks),
          _player(player),
          _temper(TemperOf(player)),
          _tell(tell),
          _fights(static_cast<std::uint32_t>(run.Chance.Below(1 << 30)), New<MarkedStage>()) {}

    // Can be called once only, since it moves the outcome out at the end.
    RunOutcome Play() {
        TellMap();
        IDungeonLevelModel* room = _game.Progress.CurrentDungeon()->GetLevel(0);
        while (room) {
            _game.Progress.OnStartLevel(*room);
            Enter(*room);
            const auto& run = *_game.Progress.CurrentDungeon();
            // A room that is not passed ends the run, even if the hero lives.
            if (run.IsHeroDead() || !room->Passed()) break;
            // No floor after this one means that the dungeon is won. The choice of healing is only
            // for those who go on.
            if (!run.GetNextFloor()) _outcome.Won = true;
            else if (room->Floor().HasChoice) Heal(kHealPercent, "choice");
            room = Next();
        }
        const auto& run = *_game.Progress.CurrentDungeon();
        _tell(fmt::format("{} after {} turns with {}", _outcome.Won ? "won" : "lost", run.TurnsCountMade(),
                          TextOf(run.Rewards().Value().BattleReward + run.Rewards().Value().DungeonReward)));
        return std::move(_outcome);
    }

private:
    void TellMap() {
        const auto& run = *_game.Progress.CurrentDungeon();
        _tell(fmt::format("{}, {}, health {}", run.DungeonInfo().Def().Id, run.Structure().Id,
                          run.Health().Value().MaximumPoints));
        for (const auto& room : run.Levels()) {
            _tell(fmt::format("  floor {}  room {}  {:9} leads to {}", room->FloorId(), room->Id(),
                              EnumText(room->LevelType()), fmt::join(room->NextLevels(), ", ")));
        }
    }

    // One of the rooms open now, each as likely as the others, or null if there is none, which
    // ends the run.
    IDungeonLevelModel* Next() {
        std::vector<IDungeonLevelModel*> open;
        for (const auto& room : _game.Progress.CurrentDungeon()->Levels()) {
            if (room->Available()) open.push_back(room.Get());
        }
        return open.empty() ? nullptr : RandomUtils::GetRandomElement(_game.Chance, open);
    }

    /// Peaceful rooms and surprises as the player meets them; he opens every chest and touches every altar.
    void Enter(IDungeonLevelModel& room) {
        auto type = room.LevelType();
        // A surprise is settled here as one of three kinds with equal chances; the room itself
        // keeps its type.
        if (type == DungeonLevelType::Random) {
            type = RandomUtils::GetRandomElement(
                _game.Chance,
                std::vector{DungeonLevelType::Default, DungeonLevelType::Hard, DungeonLevelType::Peaceful});
        }
        // Returns at once, because Fight reports its own result and the room must not also be
        // passed without a battle below.
        if (type != DungeonLevelType::Peaceful) return Fight(room, type == DungeonLevelType::Hard);
        const int maxHp = _game.Progress.CurrentDungeon()->Health().Value().MaximumPoints;
        // A third each for nothing, a chest and an altar. Half of the chests are traps, so a trap
        // comes in one of six peaceful rooms.
        switch (_game.Chance.Below(3)) {
            case 0:
                _tell(fmt::format("room {}: empty", room.Id()));
                break;
            case 1:
                if (_game.Chance.Below(2) == 0) {
                    _tell(fmt::format("room {}: a chest with a trap", room.Id()));
                    // A fifth of full health, rounded down but at least 1: 14 of 73. If this kills
                    // him, Play sees it after the room.
                    _game.Progress.DealDamage(std::max(1, maxHp / 5));
                } else {
                    const Reward reward = _game.Progress.GetChestReward(room);
                    _tell(fmt::format("room {}: a chest with {}", room.Id(), TextOf(reward)));
                    _game.Progress.ApplyChestReward(reward);
                }
                break;
            default:
                // Four altars with equal chances: 0 heals fully, 1 and 2 give a status with 5 or
                // -3, and 3 turns into a normal fight.
                const int altar = _game.Chance.Below(4);
                if (altar == 3) return Fight(room, false);
                if (altar == 0) Heal(100, "altar");
                else _game.Progress.AddStatus(New<AltarApBuffStatus>(2, altar == 1 ? 5 : -3));
                _tell(fmt::format("room {}: an altar", room.Id()));
        }
        _game.Progress.LevelPassWithoutBattle(room);
    }

    void Heal(float percent, const char* why) {
        const auto& health = _game.Progress.CurrentDungeon()->Health();
        _game.Progress.DealHeal(CeilPercent(health.Value().MaximumPoints, percent));
        // Read again after the healing, so this tells the new health.
        _tell(fmt::format("{}: health {}", why, health.Value().CurrentPoints));
    }

    // Fights one room to its end and books the result. The hero, the enemies' level and the room
    // are written into Run first, then the services of this one fight are made from it and the
    // player is started on them.
    void Fight(IDungeonLevelModel& room, bool isHard) {
        const auto& run = *_game.Progress.CurrentDungeon();
        // The first argument tells whether the dungeon is still to be won, which is how the flag
        // `again` of Play reaches the rooms.
        CampaignLevelGenerator generator(!run.DungeonInfo().Passed(), room.Floor(), isHard, _game.Rooms,
                                         _game.Constants, _game.Chance);
        LevelTemplate level = generator.GetTemplate();
        // Made before the level is moved away below; the error and the report both need it.
        const std::string text = fmt::format("room {}, {}: {}", room.Id(), level.Id, TextOf(level));
        Equip(room.FloorId());
        _fights.Run->Battle->DefaultEnemyLevel = generator.Level();
        _fights.Run->Battle->Level = std::move(level);
        const auto services = _fights.Battle = _fights.Run->NewServices();
        // Bound to this room, so each fight needs a new one.
        services->Instance<ILevelRewardService>(New<BattleRewardService>(room, _game.Rewards));
        services->Borrow<Temper>(_temper);
        if (_player == PlayerKind::Auto) _fights.Start<AutoBattle>();
        else _fights.Start<Careful>();
        const Ref<TurnController> turns(&_fights.Battle->Get<TurnController>());
        // Two limits: at round 60 the hero surrenders, which should bring a result, and 2000
        // frames stop a fight that still has none. That one ends in the exception below.
        for (int frame = 0; frame < 2000 && !_fights.Result.IsDone(); ++frame) {
            if (turns->HeroTurn().RoundNumber() == kMostRounds) _fights.Battle->Get<BattleGameplay>().Surrender();
            _fights.Loop.RunFrame(1);
        }
        // Round numbers start at 0, so a fight decided in its first round took 1.
        const int rounds = turns->HeroTurn().RoundNumber() + 1;
        _fights.Battle = nullptr;
        if (!_fights.Result.IsDone()) throw std::runtime_error("A fight does not end: " + text);

        BattleResult result = _fights.Result.GetResult();
        // Whoever loses has no health left, also after a surrender with some to spare. This must
        // stand before the result is applied and the percentage is worked out.
        if (!result.Win) result.CurrentHp = 0;
        // The run counts turns across rooms, so it is told of each round of this fight.
        for (int i = 0; i < rounds; ++i) _game.Progress.OnTurnEnd();
        _game.Progress.ApplyLevelResult(room, result);
        // Whole percent, rounded down: 45 of 80 gives 56.
        _outcome.Fights.push_back(
            {room.FloorId(), rounds, 100 * result.CurrentHp / run.Health().Value().MaximumPoints});
        _tell(
            fmt::format("{}; {} in {} turns, health {}", text, result.Win ? "won" : "lost", rounds, result.CurrentHp));
    }

    // The first deck made for this floor, or else the first of all, not the nearest: with decks
    // for floors 1 and 3, floor 2 gets the one in front. So the list must not be empty.
    void Equip(int floor) {
        const auto own = std::ranges::find(_decks, floor, &DeckDef::Floor);
        const DeckDef& deck = own == _decks.end() ? _decks.front() : *own;
        const auto& run = *_game.Progress.CurrentDungeon();
        balance::Equip(_fights, deck, run.Health().Value());
        // Brings what the run has gathered, such as an altar's status, into the fight.
        _fights.Run->Hero->Statuses = run.Statuses();
    }

    const OpenRun& _game;
    const std::vector<DeckDef>& _decks;
    PlayerKind _player;
    Temper _temper;
    const std::function<void(const std::string&)>& _tell;
    Fights _fights;
    RunOutcome _outcome;
};

}   // namespace

// Every other kind gets the last values, Auto too, though its fights are started with AutoBattle
// and not with Careful.
Temper TemperOf(PlayerKind player) {
    if (player == PlayerKind::Careful) return {.Lapses = 33, .Noise = 0.6f};
    if (player == PlayerKind::Average) return {.Lapses = 66, .Noise = 0.75f};
    return {.Lapses = 100, .Noise = 0.9f};
}

// Replaces the whole deck, as the same Fights serves room after room. There must be a level for
// each card, and the cards refer to a service of these fights.
void Equip(Fights& fights, const DeckDef& deck, HealthPointsPack health) {
    HeroModel& hero = *fights.Run->Hero;
    hero.DeckModel.clear();
    for (std::size_t i = 0; i < deck.Cards.size(); ++i) {
        hero.DeckModel.push_back(
            New<GrownCard>(fights.Services->Get<meta::ICardsService>(), deck.Cards[i], deck.Levels[i]));
    }
    hero.CardHandCapacity = deck.Hand;
    hero.CurrentHp = health.CurrentPoints;
    hero.MaxHp = health.MaximumPoints;
}

RunOutcome PlayRooms(const OpenRun& run, const std::vector<DeckDef>& decks, PlayerKind player,
                     const std::function<void(const std::string&)>& tell) {
    return Rooms(run, decks, player, tell).Play();
}

// Everything that shapes the run is set before the dungeon is entered: health, skills and whether
// it was won before. Health follows the hero level of the first deck, even if later floors use
// others.
RunOutcome Play(const std::string& dungeon, const std::vector<DeckDef>& decks, PlayerKind player, std::uint32_t seed,
                bool again, const std::function<void(const std::string&)>& tell) {
    SomeRun game(seed);
    game.Level.Hp = ExperienceLevelBalanceService(game.Tables).CalculateHpByLevel(decks.front().HeroLevel);
    for (const StatusDef& skill : kKnightsSkills) game.Hero.Statuses.push_back(StatusUtils::GetStatus(skill));
    // Throws if the universe holds another kind of dungeon.
    dynamic_cast<SomeDungeon&>(*game.Universe->GetDungeon(dungeon)).IsPassed = again;
    game.Enter(dungeon);
    // The bundle of references lives until PlayRooms returns, and so does the game behind it.
    return PlayRooms({*game.Progress, game.Rooms, game.Constants, game.Rewards, game.Chance}, decks, player, tell);
}

}   // namespace balance
