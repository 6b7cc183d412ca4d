#include "rules/map/AreaCalculators.h"
#include "rules/map/MapSketch.h"

namespace battle {
namespace {

TEST(Ways, are_the_shortest_and_prefer_Z_before_X) {
    struct Case {
        std::vector<std::string_view> Map;
        TileMapRectTransform From, To;
        bool Achieved;
        const char* Way;   // lowest tile of each step
    };
    for (const Case& c : {
             Case{{".....", ".....", ".....", ".....", "H...."}, At(0, 0), At(2, 1), true, "0,1 1,1 2,1"},
             Case{{"...", "H.."}, At(0, 0), At(0, 0), true, ""}, Case{{"H.#.."}, At(0, 0), At(4, 0), false, "1,0"},
             // Round a wall, and beside a target that somebody else holds: Z - 1 was looked at before X + 1.
             Case{{".....", ".###.", "H..E."}, At(0, 0), At(3, 0), false, "1,0 2,0"},
             Case{{"...", ".E.", "H#."}, At(0, 0), At(2, 0), true, "0,1 0,2 1,2 2,2 2,1 2,0"},
             Case{{"#..", "H#."}, At(0, 0), At(2, 1), false, ""},
             // Two by two: through a gap of two, not through one of one.
             Case{{"....", "#..#", "11..", "11.."}, At(0, 0, {2, 2}), At(1, 2, {2, 2}), true, "1,0 1,1 1,2"},
             Case{{"....", "#.##", "11..", "11.."}, At(0, 0, {2, 2}), At(1, 2, {2, 2}), false, "1,0"},
             Case{{"....", "11..", "11.."}, At(0, 0, {2, 2}), At(3, 2), false, "0,1 1,1 2,1"},
             Case{{"Ht.."}, At(0, 0), At(3, 0), true, "1,0 2,0 3,0"},   // traps don't block
         }) {
        MapSketch sketch(c.Map);
        const Path path = sketch.Map.GetPath(c.From, c.To);
        EXPECT_EQ(Text(path), c.Way);
        EXPECT_EQ(path.Achieved, c.Achieved) << c.Way;
        EXPECT_EQ(path.NoPath(), std::string_view(c.Way).empty());
    }
}

TEST(Ways, lead_beside_a_target_of_any_size) {
    MapSketch sketch({"......", "E.....", "....11", "H...11"});
    EXPECT_EQ(Text(sketch.Map.GetBestPath(At(0, 0), At(4, 0, {2, 2}))), "1,0 2,0 3,0");
    EXPECT_EQ(sketch.Map.GetPathLength(At(0, 0), {.Z = 0, .X = 3}), 3);
    EXPECT_EQ(sketch.Map.GetPathLength(At(0, 0), {.Z = 0, .X = 0}), 0);

    // A mover of two by two tiles stands between the centres of tiles and still arrives.
    MapSketch large({"......", "....H.", "22....", "22...."});
    const auto found = large.Map.GetClosestOccupantByFaction(At(0, 0, {2, 2}), Faction::Hero);
    EXPECT_EQ(found.TileMapObject, large.Hero);
    EXPECT_TRUE(found.Path.Achieved);
    EXPECT_EQ(found.Path.Points.size(), 3u);

    // Nobody walks to the one in the corner, nor because of him past the other one.
    MapSketch walled({"..#....", "H.#E..#", "..#..#E"});
    const auto nearest = walled.Map.GetClosestOccupantByFaction(At(0, 1), Faction::Villain);
    ASSERT_TRUE(nearest.IsFound());
    EXPECT_EQ(nearest.TileMapObject->Transform(), At(3, 1));
    EXPECT_EQ(Text(nearest.Path), "1,1");

    MapSketch closed({".#.", "#H#", ".#E"});
    EXPECT_FALSE(closed.Map.GetBestPath(At(2, 0), At(1, 1)).Valid);
}

TEST(Ways, of_retreat_gain_distance_with_each_step) {
    MapSketch sketch({"....", "....", "HE.."});
    EXPECT_EQ(Text(sketch.Map.GetRetreatPath(At(1, 0), At(0, 0), 3, 10)), "1,1 1,2 2,2");
    EXPECT_EQ(Text(sketch.Map.GetRetreatPath(At(1, 0), At(0, 0), 3, 2)), "1,1");
    EXPECT_EQ(Text(sketch.Map.GetRetreatPath(At(1, 0), At(0, 0), 0, 10)), "");
    EXPECT_TRUE(sketch.Map.GetRetreatPath(At(1, 0), At(0, 0), 3, 1).Achieved);
    EXPECT_EQ(Text(sketch.Map.GetRetreatPath(At(3, 2), At(0, 0), 3, 10)), "");   // in the corner
}

TEST(ReachableArea, holds_each_tile_within_the_steps_but_the_own) {
    struct Case {
        std::vector<std::string_view> Map;
        int Steps;
        const char* Tiles;
    };
    for (const Case& c : {
             Case{{".....", ".....", "..H..", ".....", "....."}, 1, "2,3 2,1 3,2 1,2"},
             Case{{".....", ".....", "..H..", ".....", "....."}, 2, "2,3 2,1 3,2 1,2 2,4 3,3 1,3 2,0 3,1 1,1 4,2 0,2"},
             Case{{".....", ".....", "..H..", ".....", "....."}, 0, ""},
             Case{{".#.", "#HE", ".#."}, 5, ""},
             Case{{"Ht#.", "...."}, 2, "0,0 1,1 1,0"},
         }) {
        MapSketch sketch(c.Map);
        std::vector<TilePosition> tiles{TilePosition::One};   // what a caller left in it
        sketch.Map.GetReachableArea(sketch.Hero->Transform(), c.Steps, tiles);
        EXPECT_EQ(Text(tiles), c.Tiles);
    }
}

TEST(ClosestTarget, is_the_one_that_can_be_struck_soonest) {
    const auto neighbours = New<XorCrossAreaCalculator>(1);
    {
        MapSketch sketch({"H....", ".....", "...E."});
        const auto found = sketch.Map.GetClosestTarget(At(3, 0), Faction::Hero, *neighbours);
        EXPECT_EQ(found.TileMapObject, sketch.Hero);
        EXPECT_EQ(Text(found.Path), "3,1 2,1 1,1 0,1");
    }
    {
        // Already beside the hero, it walks to another free side; only when there is none it stays.
        MapSketch sketch({"...", "HE.", "..."});
        const auto found = sketch.Map.GetClosestTarget(At(1, 1), Faction::Hero, *neighbours);
        EXPECT_EQ(Text(found.Path), "1,2 0,2");
    }
    {
        MapSketch sketch({"#..", "HE.", "#.."});
        const auto found = sketch.Map.GetClosestTarget(At(1, 1), Faction::Hero, *neighbours);
        EXPECT_TRUE(found.IsFound() && found.Path.Achieved && found.Path.NoPath());
    }
    {
        // A unit of two by two tiles strikes with a cross two tiles wide, from places between the tiles.
        MapSketch sketch({"H.....", "......", "...11.", "...11."});
        const auto found = sketch.Map.GetClosestTarget(At(3, 0, {2, 2}), Faction::Hero, *New<Cross2AreaCalculator>(1));
        EXPECT_TRUE(found.Path.Achieved);
        EXPECT_EQ(Text(found.Path), "3,1 2,1 1,1 0,1");
    }
    MapSketch nobody({"E.."});
    EXPECT_FALSE(nobody.Map.GetClosestTarget(At(0, 0), Faction::Hero, *neighbours).IsFound());
}

TEST(TileMap, answers_who_is_where) {
    MapSketch sketch({"E..11", "..H11", "E...."});
    sketch.Add(Faction::Villain, {.Z = 0, .X = 4}, {1, 1}, CombatType::Range);
    const auto villains = sketch.Map.GetAllObjects(Faction::Villain);
    ASSERT_EQ(villains.size(), 4u);   // the large one once
    EXPECT_EQ(villains[0]->Transform(), At(0, 0));
    EXPECT_EQ(villains[2]->Transform(), At(3, 1, {2, 2}));

    const TileMapRectTransform hero = sketch.Hero->Transform();
    EXPECT_EQ(sketch.Map.GetDistance(hero, villains[2]->Transform()), 1);
    EXPECT_EQ(sketch.Map.GetDistance(hero, At(4, 0)), 3);
    EXPECT_THROW(sketch.Map.GetDistance(hero, TileMapRectTransform(TilePosition::One)), std::invalid_argument);

    // Two are three steps away: the first in grid order is taken. The large one's centre tile lies outside the square.
    EXPECT_EQ(sketch.Map.GetClosestTargetInArea(hero, *New<CircleAreaCalculator>(5), Faction::Villain),
              villains[2].Get());
    EXPECT_EQ(sketch.Map.GetClosestTargetInArea(hero, *New<CircleAreaCalculator>(3), Faction::Villain), nullptr);
    EXPECT_EQ(sketch.Map.GetClosestTargetInArea(hero, *New<CircleAreaCalculator>(3), Faction::Hero), nullptr);

    std::vector<TilePosition> line;
    for (const AreaForm form : {AreaForm::Line, AreaForm::Circle}) {
        sketch.Map.GetDirectionalArea({.Z = 0, .X = 0}, {.Z = 2, .X = 4}, {form, 3, {}}, line, 1);
        EXPECT_EQ(Text(line), "1,1 2,2");   // no other form changes it
    }
}

TEST(TileMap, draws_every_free_place_and_then_gives_up) {
    MapSketch sketch({".E", "#."});
    std::vector<TilePosition> drawn;
    const auto isNew = [&](const TileMapRectTransform& place) {
        return std::ranges::find(drawn, place.ToTile()) == drawn.end();
    };
    drawn.push_back(sketch.Map.GetRandomFreePosition({1, 1}, isNew));
    drawn.push_back(sketch.Map.GetRandomFreePosition({1, 1}, isNew));
    EXPECT_THAT(drawn, testing::UnorderedElementsAre(TilePosition{.Z = 1, .X = 0}, TilePosition{.Z = 0, .X = 1}));
    EXPECT_THROW(sketch.Map.GetRandomFreePosition({1, 1}, isNew), NotFoundPositionException);
    EXPECT_THROW(sketch.Map.GetRandomFreePosition({2, 1}), NotFoundPositionException);
    EXPECT_EQ(sketch.Map.GetRandomPositions({1, 1}, 9, {}).size(), 4u);
}

}   // namespace
}   // namespace battle
