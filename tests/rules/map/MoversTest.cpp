/*
 * Walks a unit along a short lane and checks where it ends, what it pays and what traps, ice and
 * mines do to it. The fixture joins a real map, turn controller and obstacle controller to small
 * test classes that count calls or offer hooks. A step runs from the unit to its view and back,
 * and only then is the new tile taken, so a hook in the view can hold, cancel or kill the unit in
 * mid-step. The last test follows the turn from hero to enemy to obstacles.
 */
#include "rules/LevelEnd.h"
#include "rules/hazards/ObstaclesLifecycleController.h"
#include "rules/map/Damage.h"
#include "rules/map/MapSketch.h"
#include "rules/still/StillScene.h"
#include "rules/turns/TurnController.h"

namespace battle {
namespace {

/// Its moves last as long as the test says, if it says so.
class WalkerView final : public StillUnitView {
public:
    // The hook is awaited before the base view moves, so a test can keep a step open or change the
    // unit during it. The hook gets no token: cancelling does not end its wait, and the test has
    // to complete the task itself.
    Task<> MoveAsync(GridPoint target, float speed, CancellationToken ct) override {
        if (OnMove) co_await OnMove();
        co_await StillUnitView::MoveAsync(target, speed, ct);
    }
    std::function<Task<>()> OnMove;
};

/// Walks for points, slides, and can be hurt.
class Walker final : public TileMapMovable, public virtual IDamageable {
public:
    Walker(ITileMap& map, const Ref<WalkerView>& view, int points, GridSize size = {1, 1})
        : TileMapMovable(map, view, Faction::Villain, CombatType::Melee, size), Points(points) {}
    bool CanMove() const override { return Points > 0; }
    // Mirrors the old place in the present one, which gives a place just as far ahead: coming from
    // X 1 to X 2, the target is 2 x 2 - 1 = 3. The size stays that of the unit.
    Task<> RollForwardAsync(TileMapRectTransform oldTransform, CancellationToken ct, int) override {
        return RollAsync({Transform().FloatPosition * 2 - oldTransform.FloatPosition, Size()}, 1, ct);
    }

    int CurrentHp() const override { return Hp; }
    int MaxHp() const override { return 10; }
    bool IsDead() const override { return Hp <= 0; }
    int GetPossibleDamage(const DamageInfo& damage) const override { return damage.Value; }
    // A fatal hit gives the tile up within the same call, so whoever awaits it finds the unit
    // already off the map.
    Task<> InflictDamage(DamageInfo damage, CancellationToken) override {
        Hp -= damage.Value;
        if (IsDead()) FreeTransform();
        return Task<>::Done();
    }
    Task<> TryMoveAndDamage(std::function<DamageInfo()>, TileMapRectTransform, CancellationToken, int) override {
        return Task<>::Done();
    }
    Task<> Heal(int, CancellationToken) override { return Task<>::Done(); }
    Event<>& OnEndInflictDamageEvent() override { return _hit; }

    int Points, Hp = 10;
    bool HasWings = false;

private:
    // A point is taken for each step walked and none for rolling, which is how the ice test can
    // tell the two apart.
    void StepAction() override { --Points; }
    bool Flies() const override { return HasWings; }
    Event<> _hit;
};

class Balance final : public virtual IObstacleBalanceService {
public:
    // One row serves all types. The reference returned is to that same row, so a later call for
    // another type also changes what an earlier caller still holds.
    const ObstacleDef& GetDef(ObstacleType type) const override {
        Row.Type = type;
        return Row;
    }
    mutable ObstacleDef Row{.Damage = 2.5f, .DamageUp = 1.2f};
};

class Ending final : public virtual ILevelCompleteHandler {
public:
    // Answers that the level is not complete, so the turn goes on. The count rises before the hook
    // runs, so a check is counted even if the hook stops the turn.
    Task<bool> TryCompleteLevelAsync() override {
        ++Checks;
        if (OnCheck) OnCheck();
        return Task<bool>::FromResult(false);
    }
    int Checks = 0;
    std::function<void()> OnCheck;
};

struct Scenery final : StillScene {
    void DestroyView(IObstacleView&) override { ++Gone; }
    int Gone = 0;
};

/// A lane of eight tiles, with a unit on the first.
class Movers : public testing::Test {
protected:
    // This body runs before the members are destroyed, so the scene, the map and the turns still
    // exist while the obstacles are disposed of.
    ~Movers() override { Obstacles->Dispose(); }
    Ref<Walker> Add(int points, GridSize size = {1, 1}) {
        const auto walker = New<Walker>(Map, View, points, size);
        walker->Place(TilePosition{.Z = 0, .X = 0});
        return walker;
    }
    // Without a damage of its own an obstacle takes it from the table, and the 3 brings two raises
    // on top of the base value. A given damage is used as it is, as with the mine of 7 that leaves
    // 3 of 10 points.
    void Lay(ObstacleType type, int x, std::optional<int> damage = {}) {
        Obstacles->SpawnObstacle({type, {.Z = 0, .X = x}, DirectionType::None, 3}, damage, nullptr);
    }
    // A unit without a tile is reported as -1, which no tile of the lane can have.
    static int Where(const Walker& walker) { return walker.Transform().Valid ? walker.Transform().ToTile().X : -1; }

    // Members are built in this order. Map refers into Sketch, and Obstacles is handed references
    // to the members above it, so it has to stay last.
    MapSketch Sketch{{"........", "........"}};
    ITileMap& Map = Sketch.Map;
    Ref<WalkerView> View = New<WalkerView>();
    Scenery Scene;
    Balance Table;
    Ending End;
    Ref<TurnController> Turns = New<TurnController>();
    Ref<ObstaclesLifecycleController> Obstacles = New<ObstaclesLifecycleController>(
        Scene, Table, Map, *Turns, CancellationToken(), Lazy<ILevelCompleteHandler>(End), Sketch.Random);
};

TEST_F(Movers, walk_as_far_as_they_can_pay) {
    const auto walker = Add(3);
    // False does not mean that the target was reached: here the points ran out at X 3. In these
    // tests true comes back when an obstacle took effect on the unit or when it died on the way.
    EXPECT_FALSE(walker->MoveAsync(At(5, 0), 1, {}).GetResult());
    EXPECT_EQ(Where(*walker), 3);
    EXPECT_EQ(View->Position().x, 3);
    EXPECT_NEAR(View->Forward().x, 1, 0.001f);   // looks where it goes
    EXPECT_EQ(walker->Points, 0);
    EXPECT_TRUE(Map.IsValidAndFree(At(0, 0)));
    walker->Points = 1;
    EXPECT_FALSE(walker->MoveAsync(At(3, 0), 1, {}).GetResult());   // is there already
    EXPECT_EQ(walker->Points, 1);
}

TEST_F(Movers, hold_their_last_tile_until_the_view_arrives_and_keep_it_when_cancelled) {
    const auto walker = Add(3);
    CompletionSource<> arrived;
    View->OnMove = [&] { return arrived.GetTask(); };
    CancellationSource source;
    const Task<bool> walk = walker->MoveAsync(At(2, 0), 1, source.Token());
    EXPECT_EQ(walker->Points, 2);   // paid first
    EXPECT_EQ(Where(*walker), 0);
    // Cancelled first and completed second, so that the walk wakes up with its token already
    // cancelled. It then leaves the new tile alone, though the point for the step is spent.
    source.Cancel();
    arrived.TrySetResult();
    EXPECT_EQ(walk.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(Where(*walker), 0);
}

TEST_F(Movers, that_die_on_the_way_take_no_tile) {
    const auto walker = Add(3);
    // The hit lands while the view is still moving, and the unit frees its tile at once. If the
    // walk went on to take the next tile, a dead villain would be found on the map.
    View->OnMove = [&] { return walker->InflictDamage({99, {}, EffectAttribute::Pure}, {}); };
    EXPECT_TRUE(walker->MoveAsync(At(2, 0), 1, {}).GetResult());
    EXPECT_TRUE(Map.GetAllObjects(Faction::Villain).empty());
}

TEST_F(Movers, meet_every_trap_on_foot_and_only_the_last_one_in_flight) {
    Lay(ObstacleType::Trap, 1);
    Lay(ObstacleType::Trap, 2);
    const auto walker = Add(9);
    EXPECT_TRUE(walker->MoveAsync(At(2, 0), 1, {}).GetResult());
    EXPECT_EQ(Where(*walker), 1);   // a trap stops
    EXPECT_EQ(walker->Hp, 6);       // 2.5 + 2 x 1.2, rounded down

    // Both traps are still in place. Flying over the first costs nothing, and landing on the
    // second takes 4 of the 6 points left.
    walker->Place(TilePosition{.Z = 0, .X = 0});
    walker->HasWings = true;
    EXPECT_TRUE(walker->MoveAsync(At(2, 0), 1, {}).GetResult());
    EXPECT_EQ(Where(*walker), 2);
    EXPECT_EQ(walker->Hp, 2);
}

TEST_F(Movers, slide_on_ice_for_nothing_unless_they_are_large) {
    Lay(ObstacleType::Ice, 2);
    const auto walker = Add(9);
    // Two paid steps lead onto the ice at X 2, and the roll to X 3 is free: 9 - 2 = 7. The roll
    // also ends the walk, so X 5 is not reached.
    EXPECT_TRUE(walker->MoveAsync(At(5, 0), 1, {}).GetResult());
    EXPECT_EQ(Where(*walker), 3);
    EXPECT_EQ(walker->Points, 7);
    walker->FreeTransform();

    const auto large = Add(9, {2, 2});
    EXPECT_FALSE(large->MoveAsync(At(5, 0, {2, 2}), 1, {}).GetResult());
    EXPECT_EQ(large->Transform(), At(5, 0, {2, 2}));
}

TEST_F(Movers, set_a_mine_off_once) {
    Lay(ObstacleType::Mine, 1, 7);
    const auto walker = Add(9);
    EXPECT_TRUE(walker->MoveAsync(At(1, 0), 1, {}).GetResult());
    EXPECT_EQ(walker->Hp, 3);
    const TilePosition tile{.Z = 0, .X = 1};
    EXPECT_FALSE(Map[tile].HasEnvironment());
    EXPECT_EQ(Scene.Gone, 1);
    // Entering the same tile again costs nothing, since the mine went with its first blast.
    Forget(walker->PlaceAsync(tile, {}), "again");
    EXPECT_EQ(walker->Hp, 3);

    // Its owner walks over it; the dead don't stay on the map.
    walker->FreeTransform();
    // The walker is now the owner, so 99 points of damage do not touch it. It then leaves the map
    // to clear the straight way for the stranger, who dies at X 1 and never gets to X 3.
    Obstacles->SpawnObstacle({ObstacleType::Mine, tile}, 99, walker);
    walker->Place(TilePosition{.Z = 0, .X = 0});
    EXPECT_FALSE(walker->MoveAsync(At(1, 0), 1, {}).GetResult());
    walker->FreeTransform();
    const auto stranger = Add(9);
    EXPECT_TRUE(stranger->MoveAsync(At(3, 0), 1, {}).GetResult());
    EXPECT_EQ(Where(*stranger), -1);
}

TEST_F(Movers, refuse_places_that_are_taken_or_of_another_size) {
    const auto walker = Add(1);
    // A refused place must leave the unit where it was, so the old tile may be given up only after
    // size and target have been checked. The tile at X 0 is still held after both exceptions.
    EXPECT_THROW(walker->Place(At(1, 0, {2, 1})), std::invalid_argument);
    EXPECT_EQ(Where(*walker), 0);
    Lay(ObstacleType::Wall, 2);
    EXPECT_THROW(walker->Place(At(2, 0)), std::runtime_error);
    EXPECT_EQ(Where(*walker), 0);
    EXPECT_FALSE(Map.IsValidAndFree(At(0, 0)));
    EXPECT_FALSE(Map.IsValidAndFree(At(2, 0)));
}

TEST_F(Movers, the_obstacles_turn_ends_itself_unless_the_battle_has_ended) {
    Lay(ObstacleType::Wall, 2);
    Turns->HeroTurn().EndTurn();
    Turns->EnemyTurn().EndTurn();
    EXPECT_EQ(End.Checks, 1);
    EXPECT_EQ(Turns->HeroTurn().RoundNumber(), 1);

    // Stopping the turn from within the level check plays the end of the battle. The check is
    // still made, but the obstacles' turn no longer ends itself, so no new round begins and the
    // number stays at 1.
    End.OnCheck = [this] { Obstacles->TryStopTurnActions(); };
    Turns->HeroTurn().EndTurn();
    Turns->EnemyTurn().EndTurn();
    EXPECT_EQ(End.Checks, 2);
    EXPECT_EQ(Turns->HeroTurn().RoundNumber(), 1);
}

}   // namespace
}   // namespace battle
