/*
 * Builds a small battle from a text map, in which real abilities meet a real hero and real
 * enemies. CardFight implements the interfaces through which cards reach the rest of the battle,
 * hands itself over as each of them, and notes what it is told. A test asks Area or CanUse about a
 * tile, plays the card with Use, and then reads the enemies' health or the notes. Hero, enemies
 * and abilities share one map, and time passes only when Loop runs a frame.
 */
#pragma once
// A hero with any card in his hand, and enemies that do nothing but take it. Both are the real ones.
#include "CardSketch.h"
#include "base/tasks/Frames.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/abilities/AbilitiesHandler.h"
#include "rules/abilities/PossibleDamageView.h"
#include "rules/enemies/EnemyModel.h"
#include "rules/enemies/IAIController.h"
#include "rules/flow/BattleTimeService.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/flow/TutorialController.h"
#include "rules/hazards/Obstacles.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/hero/StartCardSet.h"
#include "rules/map/MapSketch.h"
#include "rules/still/StillScene.h"
#include "rules/still/StillScreen.h"
#include "rules/view/IPlayerMarkersPresenter.h"

namespace battle {

/// One card of a collection.
class OwnedCard final : public virtual IReadonlyCardModel {
public:
    explicit OwnedCard(CardStatsModel stats) : _stats(std::move(stats)) {}
    CardStatsModel GetStats() const override { return _stats; }
    // Only the level changes in the copy; the main value and the rest stay those of the given
    // card.
    CardStatsModel GetStats(int level) const override {
        CardStatsModel stats = _stats;
        stats.Level = level;
        return stats;
    }

private:
    CardStatsModel _stats;
};

/// Remembers which health it is told to show.
class PreviewedView final : public StillEnemyView {
public:
    using StillEnemyView::StillEnemyView;
    // Catches "possible_hp" when it carries an int "hp", and leaves other effects to
    // StillEnemyView. The number stands in PossibleHp until the returned handler is disposed of.
    Ref<IEffectHandler> PlayEffectAsync(std::string_view effectId, CancellationToken ct,
                                        EffectParameters parameters) override {
        const int* hp = parameters.TryGet<int>("hp");
        if (effectId != "possible_hp" || !hp)
            return StillEnemyView::PlayEffectAsync(effectId, std::move(ct), parameters);
        // Holds a plain reference, so the view must outlive the handler.
        struct Shown final : public virtual IEffectHandler {
            explicit Shown(PreviewedView& view) : View(view) {}
            Task<> ShowingEnds() override { return Task<>::Done(); }
            void DisposeAfterShow() override {}
            Task<> TriggerEventAsync(std::string) override { return Task<>::Done(); }
            void Dispose() override { View.PossibleHp.reset(); }
            PreviewedView& View;
        };
        PossibleHp = *hp;
        return New<Shown>(*this);
    }
    std::optional<int> PossibleHp;
};

/// Acts as the test says.
class SketchedMind final : public virtual IAIController {
public:
    void Initialize(ITileMap&, EnemyController&) override {}
    void Deinitialize() override {}
    // The turn is over when the call returns, so OnTurn must do its work at once.
    Task<> TakeATurn(CancellationToken) override {
        OnTurn();
        return Task<>::Done();
    }
    std::function<void()> OnTurn = [] {};
};

/// A real enemy, with what a test wants to know of it.
struct SketchedEnemy {
    Ref<EnemyController> Unit;
    Ref<PreviewedView> View;
    Ref<SketchedMind> Mind;

    EnemyController* operator->() const { return Unit.Get(); }
    // The health that would be lost, not what would be left: at 100 health and a previewed 93 it
    // is 7. It is 0 without a preview, and also for a preview that takes nothing.
    int Previewed() const { return View->PossibleHp ? Unit->CurrentHp() - *View->PossibleHp : 0; }
};

/// A map as text: 'H' the hero, letters from 'a' on enemies, '*' a barrel, '#' a wall, '~' something that lies there.
class CardFight : public virtual IPlayerMarkersPresenter,
                  public virtual IEnemySpawner,
                  public virtual IEnemyObserver,
                  public virtual IHeroObserver,
                  public virtual IObstaclesLifecycleController {
public:
    // Needs at least one row, since the first one sets the width of the map, and a longer row
    // would reach beyond it. The hero exists before the map is read, and 'H' only places him.
    CardFight(const std::vector<std::string_view>& rows, std::vector<CardStatsModel> hand, int enemyHealth = 100,
              std::vector<Ref<IStatus>> skills = {})
        : Map(New<TileMap>(GridSize{static_cast<int>(rows[0].size()), static_cast<int>(rows.size())}, Dice)),
          Hero(NewHero(hand, std::move(skills))),
          Abilities(NewAbilities()),
          _enemyHealth(enemyHealth) {
        for (std::size_t row = 0; row < rows.size(); ++row) {
            for (std::size_t column = 0; column < rows[row].size(); ++column) {
                // Text runs downwards while Z grows upwards: of three rows the first gets Z 2 and
                // the last Z 0.
                const TilePosition tile{.Z = static_cast<int>(rows.size() - 1 - row), .X = static_cast<int>(column)};
                const char mark = rows[row][column];
                if (mark == 'H') Hero->Place(tile);
                if (mark == '#')
                    New<Standing>(*Map, Faction::None, GridSize{1, 1})
                        ->Place(ITileMap::GetObjectPosition({1, 1}, tile));
                // With several '~' each one is placed, but Ground keeps the last.
                if (mark == '~') (Ground = New<Lying>(*Map))->Place(ITileMap::GetObjectPosition({1, 1}, tile));
                if (mark == '*' || (mark >= 'a' && mark <= 'z')) {
                    const auto type = mark == '*' ? EnemyType::Barrel : EnemyType::SkeletonWarrior;
                    // A letter used twice puts two enemies on the map, but only the later can be
                    // reached through Enemies.
                    Enemies[mark] = NewEnemy(tile, type);
                }
            }
        }
    }
    // The map goes last, since the enemies and the hero were built on it. An enemy that died has
    // been through Dispose in EnemyDeath already, so Dispose must bear a second call.
    ~CardFight() {
        for (const auto& enemy : _everybody) enemy->Dispose();
        Hero->Dispose();
        Map->Dispose();
    }

    // May also be called in the middle of a fight. The enemy is kept in _everybody to be disposed
    // of at the end, but only the constructor enters it in Enemies. Health is that given to
    // CardFight.
    SketchedEnemy NewEnemy(TilePosition tile, EnemyType type, CombatType combatType = {}) {
        const EnemyDef def{
            .Type = type, .CombatType = combatType, .Hp = static_cast<float>(_enemyHealth), .Damage = 1, .Speed = 1};
        const auto model = New<EnemyModel>(def, std::span<const StatusDef>(), 1, EnemyCreationMethod::Default,
                                           EnemyMode::Default, std::nullopt);
        // View and mind are made first because the controller needs them, and are kept here under
        // their own types so that a test can read the preview or set OnTurn.
        SketchedEnemy enemy{.View = New<PreviewedView>(), .Mind = New<SketchedMind>()};
        enemy.Unit = New<EnemyController>(EnemySurroundings{*Map, _time, Loop, _scene, *this, *this}, model, enemy.Mind,
                                          enemy.View, std::span<const Ref<IStatus>>());
        enemy->Place(tile);
        _everybody.push_back(enemy.Unit);
        return enemy;
    }

    AbilityServices Services() { return {*Map, *Hero, *this, *this, *this, _scene, Loop, Dice}; }
    Ref<AbilitiesHandler> NewAbilities() {
        return New<AbilitiesHandler>(*Map, *Hero, *this, *this, *this, _scene, Loop, Dice);
    }
    // Finds the first slot with such a card, so the second of two equal cards is out of reach.
    IHandSlot& Slot(CardType type) {
        for (const auto& slot : Hero->CardHandService().CardsInHand()) {
            if (slot->AbilityCard()->Type() == type) return *slot;
        }
        throw std::logic_error("no such card in the hand");
    }
    AbilityController& Aim(CardType type) { return Abilities->GetAbilityController(Slot(type)); }
    /// What the card would hit there, or none where it cannot be used.
    std::optional<TileMapArea> Area(const AbilityController& ability, TilePosition tile) const {
        const auto& aim = ability.AreaCalculator();
        const auto area = aim.GetAffectedArea(*Map, Hero->Transform(), TileMapRectTransform(tile));
        // An affected area exists even for a tile that cannot be aimed at, so the aim is asked
        // again with the tiles that can be used from where the hero stands.
        if (!aim.IsValidToUse(*Map, aim.GetUseArea(*Map, Hero->Transform()), area)) return {};
        return area;
    }
    bool CanUse(CardType type, TilePosition tile) { return Area(Aim(type), tile).has_value(); }
    /// Plays the card out, delays included.
    void Use(CardType type, TilePosition tile) {
        AbilityController& ability = Aim(type);
        // value() throws where the card cannot be used, so a wrong tile ends the test here instead
        // of playing nothing.
        const Task<> use = ability.Use(Area(ability, tile).value(), {});
        // 200 frames of 0.02 seconds allow four seconds; a card that is still busy then fails the
        // test.
        for (int frame = 0; frame < 200 && !use.IsDone(); ++frame) Loop.RunFrame(0.02f);
        ASSERT_TRUE(use.IsDone());
        use.GetResult();
    }

    // Only the hero's turn ends and begins. No enemy acts and no frame runs in between.
    void NextTurn() {
        Hero->OnTurnEnd({}).GetResult();
        Hero->OnTurnEntry({}).GetResult();
    }

    // What cards do to the rest of the battle
    Task<Ref<EnemyController>> SpawnEnemy(SpawnInfo, TilePosition, CancellationToken, Options options) override {
        // Nothing is spawned: the override is kept for the test, and the card gets a null enemy.
        Bomb = options.DefOverride;
        return Task<Ref<EnemyController>>::FromResult(nullptr);
    }
    Task<> EnemyDeath(Ref<EnemyController> enemy, bool, TilePosition) override {
        // Disposes at once, without a death scene. The enemy stays in Enemies and _everybody, so a
        // test can still look it up.
        enemy->Dispose();
        return Task<>::Done();
    }
    Task<> AimAsync(TilePosition) override { return Task<>::Done(); }
    bool ResurrectEnemies() const override { return false; }
    Task<> HeroDeath() override { return Task<>::Done(); }
    Task<> HeroDamage() override { return Task<>::Done(); }
    void SpawnObstacle(const ObstacleSpawnInfo&, std::optional<int> damage, Ref<ITileMapObject>) override {
        // Only the damage is noted, and no obstacle is put on the map.
        MineDamage = damage;
    }
    void SpawnObstacles(std::span<const ObstacleSpawnInfo>) override {}
    void TryStopTurnActions() override {}
    void ShowMoveArea(std::span<const TilePosition>) override {}
    void HideMoveArea() override {}
    void ShowAimArea(const TileMapArea&) override {}
    void HideAimArea() override {}
    void ShowUsePreview(const TileMapArea&, bool) override {}
    void HideUsePreview() override {}
    // HideDamage clears Marked but not WasMarked, which still tells after the card is done that
    // tiles were shown.
    void ShowDamage(const TileMapArea&) override { Marked = WasMarked = true; }
    void HideDamage() override { Marked = false; }
    void HideAll() override {}

    // Members are initialised in the order of their declaration. Loop and Dice come first because
    // _time takes the one and Map the other.
    FrameLoop Loop;
    Random Dice{5};

private:
    /// With 40 health and 5 points; all his cards are in his hand.
    Ref<HeroPresenter> NewHero(const std::vector<CardStatsModel>& hand, std::vector<Ref<IStatus>> skills) {
        _hero.Statuses = std::move(skills);
        _hero.MaxHp = _hero.CurrentHp = 40;
        // A hand as large as the deck lets each given card be drawn at the start.
        _hero.CardHandCapacity = static_cast<int>(hand.size());
        for (const CardStatsModel& card : hand) _hero.DeckModel.push_back(New<OwnedCard>(card));
        // This and `cards` end with the call, so the presenter may use them only while it is being
        // built.
        EmptyTutorialController noTutorial;
        BattleStartCardSet cards(_collection, _hero, noTutorial);
        const auto view = New<StillHeroView>();
        return New<HeroPresenter>(_hero, cards, _collection, *Map, _time, *view, _scene, _screen, _deaths, Dice,
                                  Lazy<IHeroObserver>(*this));
    }

    Collection _collection;
    BattleModel _battle;
    HeroModel _hero;
    BattleTimeService _time{Loop, _battle};
    StillScene _scene;
    StillScreen _screen;
    EnemyDeathTrigger _deaths;
    std::vector<Ref<EnemyController>> _everybody;

public:
    // Declared below the private members because NewHero fills _hero and uses the scene, the time
    // and the map. Abilities in turn needs both Map and Hero, so these three must keep their
    // order.
    Ref<TileMap> Map;
    Ref<HeroPresenter> Hero;
    Ref<AbilitiesHandler> Abilities;
    std::map<char, SketchedEnemy> Enemies;
    Ref<Lying> Ground;
    std::optional<EnemyDefOverride> Bomb;
    std::optional<int> MineDamage;
    bool Marked = false, WasMarked = false;   // tiles in danger

private:
    int _enemyHealth;
};

}   // namespace battle
