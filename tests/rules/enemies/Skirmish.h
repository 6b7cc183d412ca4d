/*
 * Builds a small battle from rows of letters, runs it frame by frame and turns the map back into
 * letters. The constructor registers the services; a test then adjusts Table, Scene or the battle
 * model, and Begin places hero, hazards and enemies. EnemyTurn ends the hero's turn and runs Loop
 * until the round moves on, while the enemy views write what they show into Scene.Story and the
 * hero adds up what he loses. Skirmish also answers for the rest of the battle: each reported
 * death raises Kills, and TryCompleteLevelAsync decides with its help whether the fight is won.
 */
#pragma once
// The enemies' side of a battle as a drawing, with the real grid, hazards and turns. The hero only takes what comes.
#include <map>
#include <string_view>

#include "base/Container.h"
#include "rules/EnemyType.h"
#include "rules/flow/BattleTimeService.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/flow/TutorialController.h"
#include "rules/hazards/ObstaclesLifecycleController.h"
#include "rules/map/TileMap.h"
#include "rules/still/StillScene.h"
#include "rules/turns/TurnController.h"
#include "rules/view/IBattleScreen.h"

namespace battle {

/// Writes down what it is asked to show, and lets a test hold the hit reaction.
class WrittenView final : public StillEnemyView {
public:
    // Refers to the scene's story, so the scene must outlive its views.
    WrittenView(GridSize size, std::string& story) : StillEnemyView(size), _story(story) {}
    // The word is written before the wait, so the story gives the order in which reactions begin,
    // even when they overlap.
    Task<> DamageAnimation(CancellationToken) override {
        _story += "hit ";
        if (OnHit) co_await OnHit();
    }
    Task<> DeathAnimation(CancellationToken, bool) override {
        _story += "dies ";
        return Task<>::Done();
    }
    PlayingAnimation AttackAnimation(CancellationToken ct) override {
        _story += "strikes ";
        return StillEnemyView::AttackAnimation(std::move(ct));
    }
    Task<> ShootArrowAsync(WorldPoint, CancellationToken) override {
        _story += "shoots ";
        return Task<>::Done();
    }
    Task<> TryPlayDamageEffect(int damage, CancellationToken) override {
        Number = damage;
        return Task<>::Done();
    }
    // A span owns nothing, so the tiles are copied for the test to read later.
    void ShowDelayDamage(std::span<const TilePosition> tiles) override { Marked = {tiles.begin(), tiles.end()}; }
    void TryHideDelayDamage() override { Marked.clear(); }
    void StartMoveAnimation() override { _story += "walks "; }

    std::function<Task<>()> OnHit;
    std::vector<TilePosition> Marked;
    int Number = 0;   // the last that rose from it

private:
    std::string& _story;
};

class WrittenScene final : public StillScene {
public:
    using StillScene::GetView;
    Ref<IEnemyView> GetView(EnemyType type, EnemyMode mode) override {
        const auto size = StillScene::GetView(type, mode)->Size();
        const auto view = New<WrittenView>(size, Story);
        // Copied once, here. Setting Scene.OnHit after Begin does not reach enemies that already
        // have a view.
        if (OnHit) view->OnHit = OnHit;
        return view;
    }
    Ref<IObstacleView> GetView(const ObstacleSpawnInfo& spawn) override {
        // All hazards write to the scene's one Marked: two that show 2 tiles each leave 2, and one
        // that hides sets 0 though another may still show.
        struct Hazard final : StillObstacleView {
            Hazard(DirectionType direction, int& marked) : StillObstacleView(direction), Marked(marked) {}
            void ShowDelayDamage(std::span<const TilePosition> tiles) override {
                Marked = static_cast<int>(tiles.size());
            }
            void TryHideDelayDamage() override { Marked = 0; }
            int& Marked;
        };
        return New<Hazard>(spawn.Direction, Marked);
    }
    Task<> PlaySoundAsync(std::string_view, CancellationToken) override { return Sound; }
    Task<> Sound = Task<>::Done();   // its end
    std::string Story;
    int Marked = 0;   // tiles, by the hazard that did it last
    std::function<Task<>()> OnHit;
};

/// Rows for all kinds, alike except where a test says so.
class Rows final : public virtual IEnemyBalanceService, public virtual IObstacleBalanceService {
public:
    const EnemyDef& GetDef(EnemyType type) const override {
        // A row that is already there stays as it is; others get these defaults on first request.
        // References into a std::map survive later insertions, so a caller may keep the one it
        // gets.
        const auto [row, added] = Enemies.try_emplace(type, EnemyDef{.CombatType = CombatType::Melee,
                                                                     .Hp = 10,
                                                                     .Damage = 3,
                                                                     .Range = 4,
                                                                     .AttackPoints = 1,
                                                                     .Speed = 3,
                                                                     .AdditionSpellValue = 2});
        // Set on every call, since a test may assign a whole row and so wipe the type.
        row->second.Type = type;
        return row->second;
    }
    const std::vector<StatusDef>& GetStatuses(EnemyType type) const override { return Statuses[type]; }
    const ObstacleDef& GetDef(ObstacleType type) const override {
        // One row serves all obstacles, so the type holds until the next call.
        Obstacle.Type = type;
        return Obstacle;
    }
    // Goes through GetDef, so that a new row starts from the defaults and a test can change a
    // single field. Writing through the cast is allowed because Enemies is mutable.
    EnemyDef& operator[](EnemyType type) { return const_cast<EnemyDef&>(GetDef(type)); }

    mutable std::map<EnemyType, EnemyDef> Enemies;
    mutable std::map<EnemyType, std::vector<StatusDef>> Statuses;
    mutable ObstacleDef Obstacle{.Damage = 99};
};

// He cannot die and does not act: damage only adds to Lost, healing and pushes have no effect of
// their own, and statuses are kept but not applied.
class Target final : public TileMapMovable, public virtual IDamageable, public virtual IStatusable {
public:
    explicit Target(ITileMap& map)
        : TileMapMovable(map, New<StillUnitView>(), battle::Faction::Hero, CombatType::Mixed, {1, 1}) {}
    bool CanMove() const override { return true; }
    Task<> RollForwardAsync(TileMapRectTransform, CancellationToken, int) override { return Task<>::Done(); }
    int CurrentHp() const override { return 1000 - Lost; }
    int MaxHp() const override { return 1000; }
    bool IsDead() const override { return false; }
    int GetPossibleDamage(const DamageInfo& damage) const override { return damage.Value; }
    Task<> InflictDamage(DamageInfo damage, CancellationToken) override {
        // Taken out before the call, so it runs once, and run before the count, so a hook that
        // throws leaves Lost as it was.
        if (const auto fail = std::exchange(OnNextHit, {})) fail();
        Lost += damage.Value;
        return Task<>::Done();
    }
    Task<> TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform, CancellationToken ct,
                            int) override {
        return InflictDamage(makeDamage(), ct);
    }
    Task<> Heal(int, CancellationToken) override { return Task<>::Done(); }
    Event<>& OnEndInflictDamageEvent() override { return _hit; }
    Task<> TryAddStatus(Ref<IStatus> status, CancellationToken) override {
        Held.push_back(status);
        return Task<>::Done();
    }
    IStatus* FindStatus(TypeKey kind) const override {
        for (const auto& status : Held) {
            if (status->Kind() == kind) return status.Get();
        }
        return nullptr;
    }
    int Lost = 0;
    std::function<void()> OnNextHit;
    std::vector<Ref<IStatus>> Held;

private:
    void StepAction() override {}
    Event<> _hit;
};

class Skirmish : public virtual ILevelCompleteHandler,
                 public virtual ILevelRewardService,
                 public virtual IBattleProgressReceiver,
                 public virtual IBattleDebugSwitches {
public:
    /// The row of the highest Z first. '.' free, 'H' the hero, '*' a mine, '~' ice; other letters as `Kinds` says.
    explicit Skirmish(std::vector<std::string_view> rows) : _rows(std::move(rows)) {
        // The first row gives the width, so there must be at least one, and the others have to be
        // as long.
        const GridSize size{static_cast<int>(_rows[0].size()), static_cast<int>(_rows.size())};
        Services.Borrow<Frames>(Loop);
        Services.Borrow<Random>(Chance);
        Services.Borrow<Rows, IEnemyBalanceService, IObstacleBalanceService>(Table);
        Services.Borrow<WrittenScene, IBattleScene, IObstacleViewFactory>(Scene);
        Services.Borrow<Skirmish, ILevelCompleteHandler, ILevelRewardService, IBattleProgressReceiver,
                        IBattleDebugSwitches>(*this);
        Services.Value(Battle.Token());
        Services.Instance<BattleModel>(New<BattleModel>());
        // Keeps the concrete map as well, because the destructor disposes of it after the
        // services.
        Services.Factory<ITileMap>(
            [this, size](Container&) -> Ref<ITileMap> { return _map = New<TileMap>(size, Chance); });
        Services.Single<BattleTimeService, ITimeModel>();
        Services.Single<TurnController>();
        Services.Single<Script, ITutorialController>();
        Services.Single<EnemyDeathTrigger, IEnemyDeathTrigger>();
        Services.Single<EnemyFactory>();
        Services.Single<EnemyLifecycleController, IEnemySpawner, IEnemyObserver>();
        Services.Single<ObstaclesLifecycleController, IObstaclesLifecycleController>();
    }
    ~Skirmish() override {
        // The battle is cancelled first, then the services go, then the map, which is null if
        // nobody asked for it. The last frame takes no time and lets the loop run what is still
        // due while the members exist.
        Battle.Cancel();
        Services.Dispose();
        if (_map) _map->Dispose();
        Loop.RunFrame(0);
    }

    // Read both ways, letter to type in Begin and type to letter in Drawing, so neither may occur
    // twice. 'H', '.', '*' and '~' have their own meaning and must stay out.
    static constexpr std::pair<char, EnemyType> Kinds[] = {
        {'w', EnemyType::SkeletonWarrior}, {'a', EnemyType::SkeletonArcher},
        {'b', EnemyType::Barrel},          {'B', EnemyType::Bomb},
        {'c', EnemyType::Chest},           {'r', EnemyType::RottingGhoul},
        {'p', EnemyType::SkeletonPriest},  {'K', EnemyType::UndeadKing},
        {'f', EnemyType::GhoulFighter},    {'z', EnemyType::SkeletonWizard},
        {'L', EnemyType::MineLord},        {'W', EnemyType::GhoulWarden},
        {'m', EnemyType::ZombieMurderer},  {'i', EnemyType::DemonImp},
        {'D', EnemyType::DemonLord},       {'g', EnemyType::DemonGrunt},
        {'x', EnemyType::DemonBomb},       {'F', EnemyType::DemonFatty},
        {'G', EnemyType::DemonFattyBoss}};

    /// Puts everybody in his place, once the test has written its rows.
    void Begin() {
        Obstacles();   // takes its turn also when there are none
        // Enemies are gathered and spawned together at the end, when the hero and the hazards of
        // the drawing are in place.
        std::vector<SpawnInfo> spawns;
        for (std::size_t row = 0; row < _rows.size(); ++row) {
            for (std::size_t column = 0; column < _rows[row].size(); ++column) {
                const TilePosition tile{.Z = static_cast<int>(_rows.size() - 1 - row), .X = static_cast<int>(column)};
                const char mark = _rows[row][column];
                if (mark == 'H') {
                    Hero = New<Target>(Map());
                    Hero->Place(tile);
                } else if (mark == '*') {
                    Obstacles().SpawnObstacle({ObstacleType::Mine, tile});
                } else if (mark == '~') {
                    Obstacles().SpawnObstacle({ObstacleType::Ice, tile});
                }
                for (const auto& [letter, type] : Kinds) {
                    if (letter == mark) spawns.push_back({.EnemyType = type, .TilePosition = tile});
                }
            }
        }
        // No frame runs here, so the spawning must be finished when the call returns.
        Roster().SpawnEnemies(std::move(spawns), {}, {}, {}).GetResult();
    }

    ITileMap& Map() { return Services.Get<ITileMap>(); }
    EnemyLifecycleController& Roster() { return Services.Get<EnemyLifecycleController>(); }
    IObstaclesLifecycleController& Obstacles() { return Services.Get<IObstaclesLifecycleController>(); }
    TurnController& Turns() { return Services.Get<TurnController>(); }
    // The index shifts when somebody before it leaves; keep the Ref to follow one enemy.
    Ref<EnemyController> Enemy(std::size_t index = 0) { return Roster().Enemies().at(index); }
    static WrittenView& View(const Ref<EnemyController>& enemy) {
        return dynamic_cast<WrittenView&>(enemy->EnemyView());
    }

    /// The hero waits, and the enemies act until their turn ends or half a minute has passed.
    void EnemyTurn() {
        Scene.Story.clear();
        const int round = Turns().HeroTurn().RoundNumber();
        Turns().HeroTurn().EndTurn();
        // Running out of the 300 frames of 0.1 s is no failure here, so a test that cares must
        // check Round.
        for (int i = 0; i < 300 && !Won && Turns().HeroTurn().RoundNumber() == round; ++i) Loop.RunFrame(0.1f);
    }
    int Round() { return Turns().HeroTurn().RoundNumber(); }

    /// Who stands where, as in the drawing; '?' for kinds without a letter.
    std::string Drawing() {
        std::string text;
        for (int z = Map().Length() - 1; z >= 0; --z) {
            for (int x = 0; x < Map().Width(); ++x) {
                ITileMapObject* object = Map()[{.Z = z, .X = x}].Object();
                // An enemy of several tiles is found on each of them, so its letter appears as
                // often.
                char mark = object ? (object == Hero.Get() ? 'H' : '?') : '.';
                if (const auto* enemy = As<EnemyController>(object)) {
                    for (const auto& [letter, type] : Kinds) {
                        if (type == enemy->Model().Type()) mark = letter;
                    }
                }
                text += mark;
            }
            if (z > 0) text += '/';
        }
        return text;
    }

    // What the rest of the battle would do
    Task<bool> TryCompleteLevelAsync() override {
        // Without the first check, a battle with no enemies, or with a barrel alone, could count
        // as won before anybody has died.
        if (Kills == 0 || !Roster().EnemiesAreDead()) return Task<bool>::FromResult(false);
        Won = true;
        Roster().TryStopTurnActions();
        Obstacles().TryStopTurnActions();
        Turns().OnGameEnded();
        return Task<bool>::FromResult(true);
    }
    DungeonRewards Reward() const override { return {}; }
    DungeonRewards AddReward(const IEnemyModel&) override { return {}; }
    void EnemyDied(EnemyType) override { ++Kills; }
    bool ResurrectAfterDeath() const override { return Resurrect; }

    class Script final : public TutorialController {};

    FrameLoop Loop;
    Random Chance{7};
    Rows Table;
    WrittenScene Scene;
    CancellationSource Battle;
    // Declared after the members it borrows, hence destroyed before them.
    Ref<Container> Owner = New<Container>();
    Container& Services = *Owner;
    // Null until Begin, and after it too when the drawing has no 'H'.
    Ref<Target> Hero;
    bool Won = false, Resurrect = false;
    int Kills = 0;

private:
    std::vector<std::string_view> _rows;
    Ref<TileMap> _map;
};

}   // namespace battle
