#pragma once
// A hero with any card in his hand, and enemies that do nothing but take it.
#include "CardSketch.h"
#include "base/tasks/Frames.h"
#include "rules/BattleRun.h"
#include "rules/abilities/AbilitiesHandler.h"
#include "rules/abilities/CardType.h"
#include "rules/abilities/PossibleDamageView.h"
#include "rules/enemies/EnemyType.h"
#include "rules/enemies/IEnemyController.h"
#include "rules/flow/BattleTimeService.h"
#include "rules/map/DamageCalculator.h"
#include "rules/map/MapSketch.h"
#include "rules/map/TileMapObject.h"
#include "rules/still/StillScene.h"

namespace battle {

/// What hero and enemies have in common here: health, and statuses that are only held.
template <class Interface>
class Fighter : public TileMapMovable, public virtual Interface {
public:
    Fighter(ITileMap& map, Ref<ITileMapMovableView> view, battle::Faction faction, int health, GridSize size = {1, 1})
        : TileMapMovable(map, std::move(view), faction, {}, size), Health(health, health) {}

    bool CanMove() const override { return true; }
    void StepAction() override {}
    Task<> RollForwardAsync(TileMapRectTransform, CancellationToken, int) override { return Task<>::Done(); }

    int CurrentHp() const override { return Health.CurrentHealth(); }
    int MaxHp() const override { return Health.MaxHealth(); }
    bool IsDead() const override { return Health.IsDead(); }
    int GetPossibleDamage(const DamageInfo& damage) const override { return _damage.GetPossibleDamage(damage); }
    Task<> InflictDamage(DamageInfo damage, CancellationToken) override {
        if (Health.InflictDamage(GetPossibleDamage(damage))) FreeTransform();
        return Task<>::Done();
    }
    Task<> TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform source, CancellationToken ct,
                            int distance) override {
        const TilePosition step = (Transform().ToTile() - source.ToTile()).Normalized();
        for (int i = 0; i < distance; ++i) {
            const auto next = Transform() + TileMapRectTransform(step);
            if (Map().IsValidAndFree(next)) Place(next);
        }
        return InflictDamage(makeDamage(), ct);
    }
    Task<> Heal(int value, CancellationToken) override {
        Health.Heal(value);
        return Task<>::Done();
    }
    Event<>& OnEndInflictDamageEvent() override { return _endOfHit; }

    Task<> TryAddStatus(Ref<IStatus> status, CancellationToken) override {
        _statuses.push_back(std::move(status));
        return Task<>::Done();
    }
    IStatus* FindStatus(TypeKey kind) const override {
        for (const auto& status : _statuses) {
            if (status->Kind() == kind) return status.Get();
        }
        return nullptr;
    }

    battle::HealthService Health;
    QuietStatuses Statuses;

private:
    DamageCalculator _damage{*this, Statuses};
    std::vector<Ref<IStatus>> _statuses;
    Event<> _endOfHit;
};

class SketchedModel final : public virtual IEnemyModel {
public:
    explicit SketchedModel(EnemyType type) noexcept : _type(type) {}
    EnemyType Type() const override { return _type; }
    battle::EnemyMode EnemyMode() const override { return {}; }
    EnemyCreationMethod CreationMethod() const override { return {}; }
    battle::CombatType CombatType() const override { return {}; }
    int Level() const override { return 1; }
    const std::string& Title() const override { return _text; }
    const std::string& Description() const override { return _text; }
    int Health() const override { return 1; }
    int AttackDamage() const override { return 1; }
    int AdditionSpellValue() const override { return 0; }
    int Range() const override { return 1; }
    int AttackPoints() const override { return 1; }
    int Speed() const override { return 1; }
    ReactiveProperty<int>& SpeedBonus() override { return _speedBonus; }
    const std::vector<Ref<IStatus>>& Statuses() const override { return _none; }

private:
    EnemyType _type;
    ReactiveProperty<int> _speedBonus;
    std::string _text;
    std::vector<Ref<IStatus>> _none;
};

class SketchedEnemy final : public Fighter<IEnemyController> {
public:
    SketchedEnemy(ITileMap& map, int health, GridSize size, EnemyType type)
        : Fighter(map, New<StillEnemyView>(size), Faction::Villain, health, size), _model(New<SketchedModel>(type)) {}

    std::function<void()> OnMakeTurn = [] {};
    int Previewed = 0;   // the damage that is shown now

    Ref<IEffectHandler> ShowPossibleDamage(const DamageInfo& damage, CancellationToken) override {
        struct Shown final : public virtual IEffectHandler {
            explicit Shown(SketchedEnemy& enemy) : Enemy(enemy) {}
            Task<> ShowingEnds() override { return Task<>::Done(); }
            void DisposeAfterShow() override {}
            Task<> TriggerEventAsync(std::string) override { return Task<>::Done(); }
            void Dispose() override { Enemy.Previewed = 0; }
            SketchedEnemy& Enemy;
        };
        Previewed = GetPossibleDamage(damage);
        return New<Shown>(*this);
    }
    Task<> MakeTurn(CancellationToken) override {
        OnMakeTurn();
        return Task<>::Done();
    }
    const IEnemyModel& Model() const override { return *_model; }
    IEnemyView& EnemyView() const override { return dynamic_cast<IEnemyView&>(*View()); }

    Task<> TakeATurn(CancellationToken) override { return Task<>::Done(); }
    Task<> AfterTurn(CancellationToken) override { return Task<>::Done(); }
    ActionPointsService& MovementPoints() override { return _points; }
    ActionPointsService& AttackPoints() override { return _points; }
    Task<bool> TryMoveAsync(Path, CancellationToken) override { return Task<bool>::FromResult(false); }
    void SetIgnoreMovementPoints(bool) override {}
    Task<> AimAsync(TilePosition) override { return Task<>::Done(); }
    Task<> SelfDeathAsync(CancellationToken) override { return Task<>::Done(); }
    const ReactiveProperty<int>& Damage() const override { return _attack; }
    IHealthServiceReadOnly& HealthModel() const override { return const_cast<battle::HealthService&>(Health); }
    IEnemySpawner& Spawner() const override { throw std::logic_error("no card asks an enemy for it"); }
    IBattleSounds& Sounds() const override { throw std::logic_error("no card asks an enemy for it"); }
    Task<> DelayAsync(float, CancellationToken) const override { return Task<>::Done(); }
    ITimeModel& BattleTime() const override { throw std::logic_error("no card asks an enemy for it"); }

private:
    Ref<IEnemyModel> _model;
    battle::ActionPointsService _points{1};
    ReactiveProperty<int> _attack;
};

class SketchedHero final : public Fighter<IHeroPresenter> {
public:
    SketchedHero(ITileMap& map, ITimeModel& time, ICardsService& cards, Random& random, std::vector<CardStats> deck)
        : Fighter(map, New<StillHeroView>(), Faction::Hero, 40),
          _time(time),
          _deck(New<battle::CardDeckService>(cards, deck, _cost, _buffs, random)),
          _hand(New<battle::CardHandService>(*_deck, std::vector(deck.size(), CardType::None), Points)) {}

    IHeroView& HeroView() const override { return dynamic_cast<IHeroView&>(*View()); }
    ITimeModel& BattleTime() const override { return _time; }
    battle::HealthService& HealthService() override { return Health; }
    battle::ActionPointsService& ActionPointsService() override { return Points; }
    IAbilityDamageCalculator& DamageCalculator() override { return _buffs; }
    ICardHandService& CardHandService() override { return *_hand; }
    ICardDeckService& CardDeckService() override { return *_deck; }
    bool WasMovement() const override { return _moved; }
    void SetWasMovement(bool moved) override { _moved = moved; }
    Task<> AddActionPoint(int count, bool) override {
        Points.ChangePoints(count);
        return Task<>::Done();
    }

    Task<bool> OnTurnEntry(CancellationToken) override { return Task<bool>::FromResult(false); }
    Task<> OnTurnEnd(CancellationToken) override { return Task<>::Done(); }
    bool TrySpendAp(int count) override { return Points.TrySpend(count); }
    void DropCard(IHandSlot& slot) override { _hand->CardPlayed(slot); }
    bool CanDropCard() const override { return true; }
    bool TryDropHand() override { return false; }
    void UpdateCards() override { _hand->UpdateSlots(); }
    Task<> SpawnHero(TilePosition, CancellationToken, bool) override { return Task<>::Done(); }
    Task<> MoveByPathAsync(TilePosition, CancellationToken) override { return Task<>::Done(); }
    Task<bool> MoveByPathAsync(Path, CancellationToken) override { return Task<bool>::FromResult(false); }
    bool IsDying() const override { return false; }
    Task<bool> ResurrectTask() const override { return Task<bool>::FromResult(false); }
    Task<> Resurrect() override { return Task<>::Done(); }
    void CancelResurrect() override {}

    battle::ActionPointsService Points{5};

private:
    ITimeModel& _time;
    CardCostCalculator _cost{Statuses};
    AbilityDamageCalculator _buffs;
    Ref<battle::CardDeckService> _deck;
    Ref<battle::CardHandService> _hand;
    bool _moved = false;
};

/// A map as text: 'H' the hero, letters from 'a' on enemies, '*' a barrel, '#' a wall, '~' something that lies there.
class CardFight : public virtual IPlayerMarkersPresenter,
                  public virtual IEnemySpawner,
                  public virtual IObstaclesLifecycleController {
public:
    CardFight(const std::vector<std::string_view>& rows, std::vector<CardStats> hand, int enemyHealth = 100)
        : Map(New<TileMap>(GridSize{static_cast<int>(rows[0].size()), static_cast<int>(rows.size())}, Dice)),
          Hero(New<SketchedHero>(*Map, _time, _collection, Dice, std::move(hand))),
          Abilities(NewAbilities()) {
        for (std::size_t row = 0; row < rows.size(); ++row) {
            for (std::size_t column = 0; column < rows[row].size(); ++column) {
                const TilePosition tile{.Z = static_cast<int>(rows.size() - 1 - row), .X = static_cast<int>(column)};
                const char mark = rows[row][column];
                if (mark == 'H') Hero->Place(tile);
                if (mark == '#')
                    New<Standing>(*Map, Faction::None, GridSize{1, 1})
                        ->Place(ITileMap::GetObjectPosition({1, 1}, tile));
                if (mark == '~') (Ground = New<Lying>(*Map))->Place(ITileMap::GetObjectPosition({1, 1}, tile));
                if (mark == '*' || (mark >= 'a' && mark <= 'z')) {
                    const auto type = mark == '*' ? EnemyType::Barrel : EnemyType::SkeletonWarrior;
                    Enemies[mark] = New<SketchedEnemy>(*Map, enemyHealth, GridSize{1, 1}, type);
                    Enemies[mark]->Place(tile);
                }
            }
        }
    }
    ~CardFight() { Map->Dispose(); }

    Ref<AbilitiesHandler> NewAbilities() {
        return New<AbilitiesHandler>(*Map, *Hero, *this, *this, *this, _scene, Loop, Dice);
    }
    IHandSlot& Slot(CardType type) {
        for (const auto& slot : Hero->CardHandService().CardsInHand()) {
            if (slot->AbilityCard()->Type() == type) return *slot;
        }
        throw std::logic_error("no such card in the hand");
    }
    IAbilityController& Aim(CardType type) { return Abilities->GetAbilityController(Slot(type)); }
    /// What the card would hit there, or none where it cannot be used.
    std::optional<TileMapArea> Area(const IAbilityController& ability, TilePosition tile) const {
        const auto& aim = ability.AreaCalculator();
        const auto area = aim.GetAffectedArea(*Map, Hero->Transform(), TileMapRectTransform(tile));
        if (!aim.IsValidToUse(*Map, aim.GetUseArea(*Map, Hero->Transform()), area)) return {};
        return area;
    }
    bool CanUse(CardType type, TilePosition tile) { return Area(Aim(type), tile).has_value(); }
    /// Plays the card out, delays included.
    void Use(CardType type, TilePosition tile) {
        IAbilityController& ability = Aim(type);
        const Task<> use = ability.Use(Area(ability, tile).value(), {});
        for (int frame = 0; frame < 200 && !use.IsDone(); ++frame) Loop.RunFrame(0.02f);
        ASSERT_TRUE(use.IsDone());
        use.GetResult();
    }

    // What cards do to the rest of the battle
    Task<Ref<IEnemyController>> SpawnEnemy(SpawnInfo, TilePosition, CancellationToken, Options options) override {
        Bomb = options.DefOverride;
        return Task<Ref<IEnemyController>>::FromResult(nullptr);
    }
    void SpawnObstacle(const ObstacleSpawnInfo&, std::optional<int> damage, Ref<ITileMapObject>) override {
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
    void ShowDamage(const TileMapArea&) override { Marked = true; }
    void HideDamage() override { Marked = false; }
    void HideAll() override {}

    FrameLoop Loop;
    Random Dice{5};

private:
    Collection _collection;
    BattleModel _battle;
    BattleTimeService _time{Loop, _battle};
    StillScene _scene;

public:
    Ref<TileMap> Map;
    Ref<SketchedHero> Hero;
    Ref<AbilitiesHandler> Abilities;
    std::map<char, Ref<SketchedEnemy>> Enemies;
    Ref<Lying> Ground;
    std::optional<EnemyDefOverride> Bomb;
    std::optional<int> MineDamage;
    bool Marked = false;
};

}   // namespace battle
