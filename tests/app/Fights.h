/*
 * Runs battles to their end without a screen, steered by scripted players. Fights fills a
 * container with the real tables and battle rules, makes an app::SingleBattle from it, and for
 * each battle registers a Player class as the IAutoBattle. Begin starts a battle and Finish runs
 * frames until its result is there; Play does both. During the hero's turn PlayTurnAsync calls the
 * player's Act until it answers false or the level is complete. Logged errors gather in Errors,
 * which a test can compare with an empty list.
 */
#pragma once
// Whole battles with the real tables, rules and flow, without a picture. The player is a routine that sits where the
// auto battle does.
#include <algorithm>

#include "app/SingleBattle.h"
#include "base/Random.h"
#include "base/log/EngineLog.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/precedents/PrecedentModule.h"
#include "meta/balance/ConstantBalanceService.h"
#include "meta/balance/UnitBalance.h"
#include "meta/cards/CardsService.h"
#include "meta/fight/StillStage.h"
#include "rules/EnemyType.h"
#include "rules/abilities/AbilitiesHandler.h"
#include "rules/abilities/AbilityController.h"
#include "rules/abilities/CardHandService.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/flow/BattleEnd.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/flow/TutorialController.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/input/Inputs.h"
#include "rules/input/PlayerInputController.h"
#include "rules/map/AbilityAreas.h"
#include "rules/map/ITileMap.h"
#include "rules/turns/TurnController.h"
#include "rules/view/IHeroView.h"
#include "rules/view/INotificationView.h"

namespace battle {

/// Plays the hero's turns through the rules that hold for fingers. Derive from it and say what to do next.
class Player : public virtual IAutoBattle {
public:
    explicit Player(Container& services) : Services(services) {}

    Task<> PlayTurnAsync(CancellationToken ct) override {
        // Interruption stays barred while cards and walks are under way and is allowed again just
        // before the turn is handed over.
        Gate.SetCanInterrupt(false);
        while (co_await Act(ct)) {
            // Asked after each act, because a card or a walk may have decided the battle. Then the
            // routine leaves without OnEndTurn, as no turn is to follow.
            if (co_await Services.Get<ILevelCompleteHandler>().TryCompleteLevelAsync()) co_return;
        }
        Gate.SetCanInterrupt(true);
        Input.OnEndTurn();
    }

protected:
    /// One walk or card; false ends the turn.
    virtual Task<bool> Act(CancellationToken ct) = 0;

    /// What the card hits when it is aimed at the tile, or none where that is not allowed.
    std::optional<TileMapArea> Aim(const AbilityController& ability, TilePosition tile) const {
        const auto& aim = ability.AreaCalculator();
        // The area is worked out from where the hero stands now, so it holds until he moves;
        // callers aim again for each act.
        auto area = aim.GetAffectedArea(Map, Hero.Transform(), TileMapRectTransform(tile));
        if (!aim.IsValidToUse(Map, aim.GetUseArea(Map, Hero.Transform()), area)) return {};
        return area;
    }
    // Callers check EnoughAp first, as the result of TrySpendAp is not looked at here. The slot
    // and the area are taken by value, so they live in the coroutine across its awaits even if the
    // hand changes meanwhile.
    Task<> UseCard(Ref<IHandSlot> slot, TileMapArea area, CancellationToken ct) {
        // Looked up before DropCard, while the slot still has its card.
        AbilityController& ability = Services.Get<AbilitiesHandler>().GetAbilityController(*slot);
        Hero.TrySpendAp(ability.Cost());
        Hero.DropCard(*slot);
        co_await ability.Use(area, ct);
        Hero.HeroView().AlignToClosestSide();
    }

    // Members are initialised in the order they are declared: Services must come before those that
    // ask it, and Input before Gate. They are references, so the container has to outlive the
    // player.
    Container& Services;
    HeroPresenter& Hero = Services.Get<HeroPresenter>();
    ITileMap& Map = Services.Get<ITileMap>();
    PlayerInput& Input = Services.Get<PlayerInput>();
    PlayerInputSyncToken Gate{Input};
};

/// Hits as hard as he can, else walks to the nearest enemy.
class Fighter : public Player {
public:
    using Player::Player;

protected:
    // Compares each affordable card against the tile of each enemy and plays the pair with the
    // highest score. The score to beat starts at 0, so a card that does nothing, or more harm than
    // good, is not played; on a tie the first one found stays.
    Task<bool> Act(CancellationToken ct) override {
        Ref<IHandSlot> best;
        TileMapArea bestArea;
        int most = 0;
        for (const auto& slot : Hero.CardHandService().CardsInHand()) {
            if (!slot->EnoughAp()) continue;
            const AbilityController& ability = Services.Get<AbilitiesHandler>().GetAbilityController(*slot);
            for (const auto& enemy : Services.Get<EnemyLifecycleController>().Enemies()) {
                const auto area = Aim(ability, enemy->Transform().ToTile());
                const int damage = area ? Damage(ability.GetUseInfo(*area)) : 0;
                if (damage <= most) continue;
                most = damage;
                best = slot;
                bestArea = *area;
            }
        }
        if (best) {
            co_await UseCard(best, bestArea, ct);
            co_return true;
        }
        const auto target = Map.GetClosestOccupantByFaction(Hero.Transform(), Faction::Villain);
        if (!Hero.CanMove() || target.Path.NoPath()) co_return false;
        const int before = Hero.ActionPointsService().Point();
        // Walks one tile, the first point of the path, so that the cards are weighed again from
        // the new place.
        co_await Hero.MoveByPathAsync(Path({target.Path.Points.front()}, true), ct);
        // A walk that cost no action points ends the turn; otherwise the same vain step could be
        // tried forever.
        co_return Hero.ActionPointsService().Point() < before;
    }

private:
    // Damage beyond a target's health does not count, and what the hero takes counts double
    // against the card. An enemy with 5 health facing 8 damage gives 5, the hero losing 3 gives
    // -6: the sum of -1 rules the card out.
    int Damage(const AbilityUseInfo& use) const {
        int sum = 0;
        for (const auto& target : use.Damageables()) {
            const int damage = std::min(target->CurrentHp(), target->GetPossibleDamage(use.DamageInfo));
            sum += target == &Hero ? -2 * damage : damage;
        }
        return sum;
    }
};

/// Lets the enemies come.
class Waiter final : public Player {
public:
    using Player::Player;

private:
    // The finished task makes PlayTurnAsync end the turn at once, without a walk or a card.
    Task<bool> Act(CancellationToken) override { return Task<bool>::FromResult(false); }
};

/// Plays whatever hits himself too.
class Desperado final : public Player {
public:
    using Player::Player;

private:
    // Takes the first affordable card and tile whose area holds two or more damageable targets,
    // without weighing the damage. He does not walk: when nothing fits, his turn ends.
    Task<bool> Act(CancellationToken ct) override {
        for (const auto& slot : Hero.CardHandService().CardsInHand()) {
            if (!slot->EnoughAp()) continue;
            const AbilityController& ability = Services.Get<AbilitiesHandler>().GetAbilityController(*slot);
            for (const auto& tile : Map.Tiles()) {
                const auto area = Aim(ability, tile->Position());
                if (!area || ability.GetUseInfo(*area).Damageables().size() < 2) continue;
                co_await UseCard(slot, *area, ct);
                // Returning here also leaves the loop over the hand, which UseCard has just
                // changed.
                co_return true;
            }
        }
        co_return false;
    }
};

/// Any legal move.
class Gambler final : public Player {
public:
    using Player::Player;

private:
    Task<bool> Act(CancellationToken ct) override {
        auto& random = Services.Get<Random>();
        // Two careless sides might fight on without end, so he gives up after 40 rounds. The true
        // lets PlayTurnAsync ask right away whether the level is complete.
        if (Services.Get<TurnController>().HeroTurn().RoundNumber() > 40) {
            Services.Get<BattleGameplay>().Surrender();
            co_return true;
        }
        const TilePosition tile{.Z = random.Below(Map.Length()), .X = random.Below(Map.Width())};
        // Of twenty equal chances 0 ends the turn, 1 drops the hand and then goes on to walk, 2 to
        // 5 walk, and the other fourteen try a card.
        const int choice = random.Below(20);
        if (choice == 0) co_return false;
        if (choice == 1) Hero.TryDropHand();
        if (choice < 6) {
            if (Hero.CanMove()) co_await Hero.MoveByPathAsync(tile, ct);
            co_return true;
        }
        const auto hand = Hero.CardHandService().CardsInHand();
        const Ref<IHandSlot> slot = hand[static_cast<std::size_t>(random.Below(static_cast<int>(hand.size())))];
        // Without the points for this card he goes on while he can still move, and otherwise ends
        // the turn. An aim that is not allowed, further down, costs nothing and leads to another
        // throw.
        if (!slot->EnoughAp()) co_return Hero.CanMove();
        const auto area = Aim(Services.Get<AbilitiesHandler>().GetAbilityController(*slot), tile);
        if (area) co_await UseCard(slot, *area, ct);
        co_return true;
    }
};

/// The program as far as battles need it.
class Fights {
public:
    explicit Fights(std::uint32_t seed = 1, Ref<StillStage> stage = New<StillStage>())
        : Chance(seed), Stage(std::move(stage)) {
        // Loop and Chance are members of this object and are lent to the container, not handed
        // over. Battles thus draw on the same generator that makes decks and rooms.
        Services->Borrow<FrameLoop, Frames>(Loop);
        Services->Borrow<Random>(Chance);
        // A relative path: the tests must run from the directory that holds content.
        Services->Instance<engine::JsonSettingLoader, engine::IJsonSettingLoader>(
            New<engine::JsonSettingLoader>("content/balance"));
        Services->Instance<NewPlayer, meta::IPlayerStatsModel>(New<NewPlayer>());
        Services->Single<meta::ConstantBalanceService, meta::IConstantBalanceService>();
        Services->Single<meta::CardsService, meta::ICardsService, ICardsService>();
        Services->Single<meta::EnemyBalanceService, IEnemyBalanceService>();
        Services->Single<meta::ObstacleBalanceService, IObstacleBalanceService>();
        Services->Instance<BattleGameplayConfig>(New<BattleGameplayConfig>());
        Services->Instance<NoSwitches, IBattleDebugSwitches>(New<NoSwitches>());
        Services->Instance<StillStage, IBattleStage>(Stage);
        engine::PrecedentRegistry registry;
        RegisterBattle(registry);
        Module = New<engine::PrecedentModule>(Services, std::move(registry));
        Services->Borrow<engine::PrecedentModule, engine::IPrecedentNavigation>(*Module);
        // Made last, when the services and the navigation it may ask for are registered.
        Run = Services->Make<app::SingleBattle>();
        // The listener keeps this, so the object must stay where it is while it listens.
        _listening = EngineLog::Listen([this](const EngineLog::Line& line) {
            if (line.Level == LogLevel::Exception || line.Level == LogLevel::Error) Errors.push_back(line.Message);
        });
    }
    // The module was built on the container, so it goes first. Loop and Chance are still alive
    // here, since members are destroyed after this body.
    ~Fights() {
        Module->Dispose();
        Services->Dispose();
    }

    /// The row of the highest Z first: 'H' the hero, '#' a wall, '*' a mine, '~' ice, '^' a trap; letters as `Kinds`.
    static LevelTemplate Room(const std::vector<std::string_view>& rows, int level = 1) {
        static constexpr std::pair<char, EnemyType> Kinds[] = {
            {'w', EnemyType::SkeletonWarrior}, {'a', EnemyType::SkeletonArcher}, {'p', EnemyType::SkeletonPriest},
            {'f', EnemyType::GhoulFighter},    {'M', EnemyType::MineLord},   // two by two
            {'t', EnemyType::TutorialMelee},   {'x', EnemyType::DemonBomb},      {'W', EnemyType::GhoulWarden}};
        LevelTemplate room;
        // The first row gives the width. There must be at least one row and none may be shorter
        // than the first, because the indexing below checks nothing.
        room.Size = {static_cast<int>(rows[0].size()), static_cast<int>(rows.size())};
        for (int row = 0; row < room.Size.Z; ++row) {
            for (int x = 0; x < room.Size.X; ++x) {
                // Rows are written from the top, Z counts from the bottom: of four rows the first
                // has Z 3 and the last Z 0. A mark without a meaning, such as a dot, leaves the
                // tile empty.
                const TilePosition tile{.Z = room.Size.Z - 1 - row, .X = x};
                const char mark = rows[static_cast<std::size_t>(row)][static_cast<std::size_t>(x)];
                if (mark == 'H') room.HeroSpawns.push_back(tile);
                for (const auto& [sign, type] : {std::pair{'#', ObstacleType::Wall},
                                                 {'*', ObstacleType::Mine},
                                                 {'~', ObstacleType::Ice},
                                                 {'^', ObstacleType::Trap}}) {
                    if (mark == sign) room.ObstaclesSpawns.push_back({.ObstacleType = type, .TilePosition = tile});
                }
                for (const auto& [sign, type] : Kinds) {
                    if (mark == sign)
                        room.SpawnInfos.push_back({.EnemyType = type, .TilePosition = tile, .Level = level});
                }
            }
        }
        return room;
    }

    /// Any cards.
    void ShuffleDeck() {
        std::vector<CardType> deck;
        for (int i = 0; i < 10; ++i) {
            // Each draw is from the full list, so a card may come up more than once. Decks and
            // rooms share one generator, so the order of ShuffleDeck and RandomRoom decides what a
            // seed gives.
            const auto kinds = Services->Get<meta::ICardsService>().CardDefs();
            deck.push_back(kinds[static_cast<std::size_t>(Chance.Below(static_cast<int>(kinds.size())))].Type);
        }
        Run->SetDeck(deck);
    }
    /// Six enemies of any kind among hazards.
    LevelTemplate RandomRoom() {
        LevelTemplate room;
        room.Size = {7, 9};
        std::vector<TilePosition> free;   // far enough apart for the large ones
        // Every second tile, X 0 to 6 and Z 0 to 8, makes 4 * 5 = 20. The hero, four obstacles and
        // six enemies take 11, so take() does not run dry; whoever adds more must keep below 20.
        for (int x = 0; x < room.Size.X; x += 2) {
            for (int z = 0; z < room.Size.Z; z += 2) free.push_back({.Z = z, .X = x});
        }
        Chance.Shuffle(free);
        const auto take = [&free] {
            const TilePosition tile = free.back();
            free.pop_back();
            return tile;
        };
        room.HeroSpawns = {take()};
        for (int i = 0; i < 4; ++i) {
            // Gives 1 to 7, so the obstacle type with the value 0 is left out.
            room.ObstaclesSpawns.push_back(
                {.ObstacleType = static_cast<ObstacleType>(1 + Chance.Below(7)), .TilePosition = take()});
        }
        for (int i = 0; i < 6; ++i) {
            const TilePosition tile = take();
            auto type = static_cast<EnemyType>(Chance.Below(25));
            // A large one also covers the next tile along X and Z: at X 6 in a room 7 wide it
            // would need X 7, which does not exist.
            const bool atEdge = tile.X + 1 >= room.Size.X || tile.Z + 1 >= room.Size.Z;   // no room for the large ones
            if (atEdge) type = EnemyType::SkeletonWarrior;
            room.SpawnInfos.push_back({.EnemyType = type, .TilePosition = tile, .Level = 1 + Chance.Below(3)});
        }
        return room;
    }

    /// Begins a battle; `P` plays it.
    template <class P>
    void Begin(LevelTemplate room) {
        // The level is set before NewServices, and a tutorial must already stand in Tutorial when
        // Begin is called, since it is registered before the battle starts.
        Run->Battle->Level = std::move(room);
        Battle = Run->NewServices();
        if (Tutorial) Battle->Instance<ITutorialController>(Tutorial);
        Start<P>();
    }
    /// Begins the battle whose services stand in `Battle`.
    template <class P>
    void Start() {
        // The player is registered before the fight begins, and the auto battle is switched on
        // once it runs, which gives him the hero's turns. Battle must be set, which it no longer
        // is after Finish.
        Battle->Single<P, IAutoBattle>();
        Result = Run->Fight(Battle);
        Battle->Get<IPlayerInput>().ToggleAutoBattle();
    }
    /// Until it has ended, at most ten minutes of the game's time.
    template <class P>
    BattleResult Play(LevelTemplate room) {
        Begin<P>(std::move(room));
        return Finish();
    }
    BattleResult Finish() {
        for (int frame = 0; frame < 600 && !Result.IsDone(); ++frame) Loop.RunFrame(1);
        // Let go of even when the battle has not ended, so a test that needs the battle's services
        // must take what it wants to know before Finish.
        Battle = nullptr;
        if (!Result.IsDone()) throw std::runtime_error("The battle does not end");
        return Result.GetResult();
    }

    // Members are destroyed in reverse order, so Loop, Chance and Stage, declared before Services,
    // outlive the container that refers to them.
    FrameLoop Loop;
    Random Chance;
    Ref<StillStage> Stage;
    Ref<Container> Services = New<Container>();
    Ref<engine::PrecedentModule> Module;
    Ref<app::SingleBattle> Run;
    Ref<Container> Battle;               // of the present battle
    Ref<ITutorialController> Tutorial;   // or none
    Task<BattleResult> Result;
    std::vector<std::string> Errors;   // that were logged

private:
    struct NewPlayer final : public virtual meta::IPlayerStatsModel {
        int CurrentLevel() const override { return 1; }
    };
    struct NoSwitches final : public virtual IBattleDebugSwitches {
        bool ResurrectAfterDeath() const override { return false; }
    };
    // Declared last and therefore destroyed first, while Errors, to which the listener writes,
    // still exists.
    ActionSubscription _listening;
};

}   // namespace battle
