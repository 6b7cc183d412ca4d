/*
 * Plays the endless mode as one long climb on a single saved game. Climb picks the deck for the
 * number of battles fought, lets time pass between sessions, and files each battle under the
 * current stage. Fight sets up one battle, lets Careful play it, then hands the result back to the
 * saved game, which moves the rating. The rating in turn decides when Close ends a stage and a new
 * one opens.
 */
#include "Tower.h"

#include "base/Json.h"
#include "careful/Marks.h"
#include "meta/SavedGame.h"
#include "meta/cards/Collection.h"
#include "meta/endless/EndlessBattle.h"
#include "meta/endless/EndlessDungeonService.h"
#include "meta/endless/Leaderboard.h"
#include "meta/heroes/Heroes.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/run/LevelGenerators.h"
#include "rules/flow/BattleEnd.h"

namespace balance {

using namespace meta;

namespace {

constexpr int kGoal = 1000, kStep = 100;
constexpr int kMostBattles = 600;
constexpr int kBattlesInSession = 5, kSessionsInDay = 3;
constexpr int kBattlesForEachDungeon = 12;   // then he has passed another dungeon, and his deck has grown

// One object is one climb: rating, purse and card count carry over from battle to battle. It keeps
// only a reference to the decks, so they must outlive it, and there must be at least one.
class Tower {
public:
    Tower(const std::vector<DeckDef>& decks, PlayerKind player, std::uint32_t seed)
        : _decks(decks), _temper(TemperOf(player)), _fights(seed, New<MarkedStage>()) {
        // What the purse holds at the start is taken off in Close, so that stages tell gains only.
        _coins = _game.Get<ICurrencyService>().GetCurrency(CurrencyType::Soft).Value();
        _gems = _game.Get<ICurrencyService>().GetCurrency(CurrencyType::Hard).Value();
    }

    std::vector<TowerStage> Climb() {
        std::vector<TowerStage> stages(1);
        const auto& rating = _game.Get<IUserService>().Rating();
        for (int battle = 0; battle < kMostBattles && rating.Value() < kGoal; ++battle) {
            // Five battles make a session, so he rests before battles 5, 10, 15 and so on, 8 hours
            // each time.
            if (battle > 0 && battle % kBattlesInSession == 0) Rest();
            Fight(stages.back(), battle / kBattlesForEachDungeon);
            // With one stage open the mark is 100, with two it is 200. At most one stage closes
            // after a battle: a leap from 95 to 205 closes the first now and the second after a
            // later battle.
            if (rating.Value() >= static_cast<int>(stages.size()) * kStep) {
                Close(stages.back(), battle);
                stages.emplace_back();
            }
        }
        // Reaching the goal has just opened a stage without battles, which is dropped. Otherwise
        // the battles ran out, and the unfinished stage is closed too.
        if (stages.back().Battles == 0) stages.pop_back();
        else Close(stages.back(), kMostBattles);
        return stages;
    }

private:
    void Rest() { _game.Time.Advance(TimeSpan::FromHours(24. / kSessionsInDay)); }

    void Close(TowerStage& stage, int battle) {
        const auto& purse = _game.Get<ICurrencyService>();
        // The battle counts from zero and a day has 15, so battle 14 falls on day 1 and battle 15
        // on day 2.
        stage.Day = battle / (kBattlesInSession * kSessionsInDay) + 1;
        stage.Soft = purse.GetCurrency(CurrencyType::Soft).Value() - _coins;
        stage.Hard = purse.GetCurrency(CurrencyType::Hard).Value() - _gems;
        stage.Cards = _cards;
    }

    void Fight(TowerStage& stage, int dungeonsPassed) {
        // Battle 36 gives 3 and so the fourth deck; past the end of the list he keeps the last
        // one.
        const DeckDef& deck = _decks[std::min(static_cast<std::size_t>(dungeonsPassed), _decks.size() - 1)];
        const int health = _game.Get<IExperienceLevelService>().CalculateHpByLevel(deck.HeroLevel);
        Equip(_fights, deck, {.CurrentPoints = health, .MaximumPoints = health});

        _fights.Run->Hero->Statuses = _game.Get<IHeroService>().HeroStatuses();

        const auto generator = _game.Get<ILevelGeneratorService>().GetLevelGenerator(GeneratorType::RatingFight);
        auto& progress = _game.Get<EndlessBattleProgressService>();
        const auto model = progress.DungeonEntry(health);
        _fights.Run->Battle->Level = generator->GetTemplate();
        _fights.Run->Battle->DefaultEnemyLevel = generator->Level();
        const auto services = _fights.Battle = _fights.Run->NewServices();
        services->Instance<ITurnLimit>(model);
        services->Borrow<IBattleProgressReceiver>(progress);
        services->Instance<ILevelRewardService>(
            New<EndlessLevelRewardService>(_game.Get<IConstantBalanceService>(), _fights.Chance));
        services->Single<EndlessLevelRule, ILevelRule>();
        // Careful looks for a Temper when he is constructed and falls back on the defaults, so
        // this has to come before Start.
        services->Borrow<Temper>(_temper);
        _fights.Start<Careful>();
        const BattleResult result = _fights.Finish();

        progress.BattleEnd(result.Win ? LevelResult::Win : LevelResult::Lose);
        const auto ended = _game.Get<EndlessDungeonService>().ApplyResult(*model, result);
        _cards += ended.Rewards.Cards();
        for (const auto& reward : _game.Get<IEndlessBattleBoosterService>().OpenCurrentBooster()) {
            // Coins and gems are no cards; Close reads them from the purse.
            if (reward.CardType != CardType::Soft && reward.CardType != CardType::Hard) _cards += reward.Count;
        }
        ++stage.Battles;
        // Turns and health add up over victories only, so an average has to divide by Won and not
        // by Battles.
        if (!result.Win) return;
        ++stage.Won;
        stage.Turns += model->MaxNumberOfTurns() - model->TurnsLeft();
        stage.Health += 100 * result.CurrentHp / health;
    }

    const std::vector<DeckDef>& _decks;
    Temper _temper;
    // Must stay above _game, which is built from it: members are built in the order of their
    // declaration.
    const TestContent _content;
    SavedGame _game{_content};
    Fights _fights;
    int _coins, _gems, _cards = 0;
};

}   // namespace

std::vector<TowerStage> ClimbTower(const std::vector<DeckDef>& decks, PlayerKind player, std::uint32_t seed) {
    return Tower(decks, player, seed).Climb();
}

}   // namespace balance
