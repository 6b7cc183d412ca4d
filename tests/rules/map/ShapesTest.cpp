/*
 * Compares the tiles that area calculators, aiming rules and area helpers give on small drawn maps
 * with the tiles expected. Areas are turned into text as "X,Z", so the order of tiles and any
 * duplicates count as much as the tiles themselves. Shapes around one place come first, then areas
 * that run from a user to a target, and then cards, which join a use area with an affected area
 * and judge the two together.
 */
#include "rules/map/AbilityAreas.h"
#include "rules/map/MapSketch.h"
#include "rules/map/TileMapAreaUtils.h"

namespace battle {
namespace {

const std::vector<std::string_view> kFive(5, ".....");
const std::vector<std::string_view> kTen(10, "..........");

TEST(Shapes, give_their_tiles_in_order) {
    struct Case {
        const char* Name;
        std::vector<std::string_view> Map;
        Ref<IAreaCalculator> Shape;
        TileMapRectTransform Around;
        const char* Tiles;
        // When true, tiles off the map are dropped: a cross of 1 around 0,0 keeps three tiles.
        // When false, the bare pattern comes back with 0,-1 and -1,0 in it, so a caller must not
        // look these up on the map unchecked.
        bool UseCheck = true;
    };
    // Covers X 4 to 5 and Z 3 to 4, so its centre lies between tiles. Shapes around it must not be
    // shifted by rounding to one side.
    const TileMapRectTransform block = At(4, 3, {2, 2});
    // For crosses the number is the length of an arm, for squares and rings the whole width: 3
    // around 4,3 spans X 3 to 5, while 2 spans X 4 to 5 and so leans to the high side. Joined
    // areas follow each other, and the wide cross around a single tile names each neighbour twice.
    // Arms that end on an object include its tile; the ray passes the enemy at X 2 and halts
    // before the obstacle at X 4. A trap leaves its tile free.
    for (const Case& c : std::vector<Case>{
             {"cross", kFive, New<CrossAreaCalculator>(2), At(2, 2), "2,2 2,3 2,1 3,2 1,2 2,4 2,0 4,2 0,2"},
             {"cross at the edge", kFive, New<CrossAreaCalculator>(1), At(0, 0), "0,0 0,1 1,0"},
             {"cross as a pattern", kFive, New<CrossAreaCalculator>(1), At(0, 0), "0,0 0,1 0,-1 1,0 -1,0", false},
             {"diagonals", kFive, New<CrossDiagonalAreaCalculator>(1), At(2, 2), "2,2 3,3 1,1 3,1 1,3"},
             {"square", kTen, New<CircleAreaCalculator>(3), At(4, 3), "3,2 3,3 3,4 4,2 4,3 4,4 5,2 5,3 5,4"},
             {"even square", kTen, New<CircleAreaCalculator>(2), At(4, 3), "4,3 4,4 5,3 5,4"},
             {"square on a block", kTen, New<CircleAreaCalculator>(2), block, "4,3 4,4 5,3 5,4"},
             {"no square", kTen, New<CircleAreaCalculator>(0), At(4, 3), ""},
             {"ring", kTen, New<CircumferenceAreaCalculator>(3), At(4, 3), "3,2 3,3 3,4 4,2 4,4 5,2 5,3 5,4"},
             {"ring of one", kTen, New<CircumferenceAreaCalculator>(1), At(4, 3), "4,3"},
             {"neighbours", kFive, New<XorCrossAreaCalculator>(1), At(2, 2), "2,3 2,1 3,2 1,2"},
             {"two steps away", kFive, New<XorCrossAreaCalculator>(2), At(2, 2), "2,4 2,0 4,2 0,2"},
             {"wide cross", kTen, New<Cross2AreaCalculator>(1), block, "5,5 4,5 5,2 4,2 6,4 3,4 6,3 3,3"},
             {"wide cross as a pattern", kTen, New<Cross2AreaCalculator>(1), At(0, 0),
              "0,1 0,1 0,-1 0,-1 1,0 -1,0 1,0 -1,0", false},
             {"range", kTen, New<RangeAreaCalculator>(1), block, "4,3 4,4 5,3 5,4"},
             {"around", kTen, New<AroundAreaController>(1), block, "3,3 3,4 4,2 4,3 4,4 4,5 5,2 5,3 5,4 5,5 6,3 6,4"},
             {"around nothing", kTen, New<AroundAreaController>(1), TileMapRectTransform(TilePosition::One), ""},
             {"both", kFive, New<AndAreaCalculator>(New<CircleAreaCalculator>(1), New<XorCrossAreaCalculator>(2)),
              At(2, 2), "2,2 2,4 2,0 4,2 0,2"},
             {"arms end on an object",
              {"H..E.#"},
              New<CrossAreaEndsOnObjectCalculator>(10),
              At(0, 0),
              "0,0 1,0 2,0 3,0"},
             {"a ray ends before an obstacle",
              {"H.E.#."},
              New<DirectionAreaEndsBeforeObstacleCalculator>(TilePosition::Right, false),
              At(0, 0),
              "1,0 2,0 3,0"},
             {"a ray to the edge",
              {"H..."},
              New<DirectionAreaEndsBeforeObstacleCalculator>(TilePosition::Right, true),
              At(0, 0),
              "0,0 1,0 2,0 3,0",
              false},
             {"a ray without a direction",
              {"H..."},
              New<DirectionAreaEndsBeforeObstacleCalculator>(TilePosition::ZeroPosition, true),
              At(0, 0),
              "0,0"},
             {"free tiles",
              {"HE.", "t#."},
              New<EmptyTileAreaCalculator>(New<AllMapAreaCalculator>()),
              At(0, 0),
              "0,0 2,0 2,1"},
             {"tiles without traps",
              {"HE.", "t#."},
              New<IgnoreObstaclesAreaCalculator>(New<AllMapAreaCalculator>(), false, true),
              At(0, 0),
              "0,1 1,0 1,1 2,0 2,1"},
         }) {
        MapSketch sketch(c.Map);
        EXPECT_EQ(Text(c.Shape->GetArea(sketch.Map, c.Around, c.UseCheck)), c.Tiles) << c.Name;
    }
}

TEST(Shapes, keep_the_centre_they_were_taken_around) {
    // At the high edge of a map of even width the mean of what is left of a square lies one tile inward.
    MapSketch sketch({"....", "....", "....", "...."});
    // The full square would span 2 to 4 both ways, and the map ends at 3, so four of nine tiles
    // are left.
    const TileMapArea cut = New<CircleAreaCalculator>(3)->GetArea(sketch.Map, At(3, 3), true);
    EXPECT_EQ(Text(cut), "2,2 2,3 3,2 3,3");
    EXPECT_EQ(cut.CenterTransform->ToTile(), (TilePosition{.Z = 3, .X = 3}));
    // Each offset leads from a tile to the centre, in the order of the tiles: 2,2 needs 1,1 to get
    // to 3,3, and 2,3 needs 1,0.
    EXPECT_EQ(TileMapAreaUtils::GetOffsetTo(cut, At(3, 3)), (std::vector<GridPoint>{{1, 1}, {1, 0}, {0, 1}, {0, 0}}));
}

TEST(DeathRoll, lands_behind_unbroken_rows_and_rolls_on) {
    MapSketch sketch({".......", ".......", ".......", ".....E.", "..HEE..", ".......", "......."});
    const DeathRollAreaCalculator roll;
    // From 2,2 the roll passes the enemies at X 3 and 4 and lands on 5,2. From there it goes on
    // over the enemy at 5,3 and lands on 5,4. Only the landing tiles make up the area; the way
    // also names the tiles rolled over.
    EXPECT_EQ(Text(roll.GetArea(sketch.Map, At(2, 2), true)), "5,2 5,4");
    EXPECT_EQ(Text(roll.FindLongestWay(sketch.Map, {.Z = 2, .X = 2}, {.Z = 4, .X = 5})), "3,2 4,2 5,2 5,3 5,4");
    // A tile that no roll lands on has an empty way, even if it is free.
    EXPECT_EQ(Text(roll.FindLongestWay(sketch.Map, {.Z = 2, .X = 2}, {.Z = 6, .X = 6})), "");

    // The tile behind the enemy holds an obstacle, so there is nowhere to land. The free tile
    // beyond it does not help.
    MapSketch blocked({"HE#."});
    EXPECT_EQ(Text(roll.GetArea(blocked.Map, At(0, 0), true)), "");
}

TEST(AffectedAreas, reach_from_the_user_towards_the_target) {
    struct Case {
        Ref<IAffectedAreaCalculator> Area;
        TileMapRectTransform User, Target;
        const char* Tiles;
    };
    const TileMapRectTransform block = At(4, 3, {2, 2});
    // Starts one tile from the user and is cut at the edge, so only seven of ten tiles remain. A
    // target off the straight line gives nothing, not even on an exact diagonal. With the user as
    // the target there is no direction, and each step repeats the user's own tile.
    const auto line = New<LineAffectedAreaCalculator>(10, 1);
    // As wide as the user and laid against its side, so a block of two gets two tiles in each
    // direction. The order depends on the direction, and with a length of 2 the farther tile comes
    // first.
    const auto band = New<Line2AffectedAreaCalculator>(1, 0, GridSize{2, 2});
    // Two rows, three and then five tiles wide. Unlike the line it accepts a target off the axis
    // and follows the longer distance: from 2,2 to 6,3 it is 4 along X against 1 along Z, so it
    // opens towards X.
    const auto taper = New<TaperAffectedAreaCalculator>(2, 1, 3, 2);
    MapSketch sketch(kTen);
    for (const Case& c : std::vector<Case>{
             {line, At(2, 2), At(2, 7), "2,3 2,4 2,5 2,6 2,7 2,8 2,9"},
             {line, At(2, 2), At(5, 6), ""},
             {line, At(2, 2), At(4, 4), ""},
             {New<LineAffectedAreaCalculator>(2, 1), At(2, 2), At(0, 2), "1,2 0,2"},
             {New<LineAffectedAreaCalculator>(2, 1), At(2, 2), At(2, 2), "2,2 2,2"},
             {band, block, At(4, 8), "5,5 4,5"},
             {band, block, At(9, 4), "6,3 6,4"},
             {band, block, At(4, 0), "4,2 5,2"},
             {band, block, At(0, 4), "3,4 3,3"},
             {New<Line2AffectedAreaCalculator>(2, 0, GridSize{1, 1}), At(2, 2), At(2, 6), "2,4 2,3"},
             {taper, At(2, 2), At(2, 5), "1,3 2,3 3,3 0,4 1,4 2,4 3,4 4,4"},
             {taper, At(2, 2), At(6, 3), "3,1 3,2 3,3 4,0 4,1 4,2 4,3 4,4"},
         }) {
        EXPECT_EQ(Text(c.Area->GetAffectedArea(sketch.Map, c.User, c.Target)), c.Tiles) << c.User << " to " << c.Target;
    }
    // The centre is the middle of the nearest row, neither the target at 2,5 nor the mean of the
    // tiles.
    EXPECT_EQ(taper->GetAffectedArea(sketch.Map, At(2, 2), At(2, 5)).CenterTransform->ToTile(),
              (TilePosition{.Z = 3, .X = 2}));
}

TEST(Aiming, is_valid_where_the_rules_of_the_card_allow) {
    const auto blast = New<AroundTargetAffectedAreaCalculator>(New<CircleAreaCalculator>(3));
    const auto strike = New<XorCrossAbilityAreaCalculator>(1, true);
    // The centre of the blast has to lie in range, not just some tile of it. From 2,2 the target
    // 5,3 is 3 + 1 = 4 steps away and valid; 5,4 is 5 steps away and refused, although its blast
    // covers 4,3, which is in range. This needs the true centre of a blast cut by the edge.
    const auto grenade =
        New<AbilityAreaCalculator>(New<RangeAreaCalculator>(4), blast, AimRules{.DamageCenterInAimArea = true});
    // The affected ring is taken around the user, so a far target such as 5,5 does not matter.
    const auto slam = New<AbilityAreaCalculator>(
        AreaCalculator::AllMap(), New<AroundUserAffectedAreaCalculator>(New<CircumferenceAreaCalculator>(3)));
    struct Case {
        const char* Name;
        Ref<AbilityAreaCalculator> Card;
        TilePosition Target;
        bool Valid;
    };
    MapSketch sketch({"......", "......", "......", "..HE..", "......", "......"});
    for (const Case& c : std::vector<Case>{
             {"an enemy beside the hero", strike, {.Z = 2, .X = 3}, true},
             {"nobody there", strike, {.Z = 2, .X = 1}, false},
             {"too far away", strike, {.Z = 2, .X = 4}, false},
             {"the last tile in range, at the edge", grenade, {.Z = 3, .X = 5}, true},
             {"one tile out of range, at the edge", grenade, {.Z = 4, .X = 5}, false},
             {"a corner", grenade, {.Z = 0, .X = 0}, true},
             {"himself, anywhere", AbilityCalculator::AllMap(), {.Z = 5, .X = 5}, true},
             {"his own tile, from anywhere", AbilityCalculator::SelfCast(), {.Z = 5, .X = 5}, true},
             {"all around him", slam, {.Z = 5, .X = 5}, true},
         }) {
        const TileMapRectTransform hero = sketch.Hero->Transform();
        // Both areas start from the hero's place, and the card judges them together; the target
        // reaches the verdict only through the affected area.
        const TileMapArea useArea = c.Card->GetUseArea(sketch.Map, hero);
        const TileMapArea affected = c.Card->GetAffectedArea(sketch.Map, hero, TileMapRectTransform(c.Target));
        EXPECT_EQ(c.Card->IsValidToUse(sketch.Map, useArea, affected), c.Valid) << c.Name;
    }
}

TEST(TileMapAreaUtils, find_a_large_unit_once_and_pass_over_what_is_off_the_map) {
    MapSketch sketch({"11.", "11H"});
    const std::vector<TilePosition> tiles{{.Z = 0, .X = -1}, {.Z = 0, .X = 0}, {.Z = 1, .X = 1}, {.Z = 0, .X = 2}};
    // 0,0 and 1,1 belong to the same large enemy, which counts once, and the hero is the second.
    // The tile at X -1 is skipped instead of being looked up.
    EXPECT_EQ(TileMapAreaUtils::GetAllType<ITileMapObject>(tiles, sketch.Map).size(), 2u);
    // Range is measured from the centre of the block at 0.5,0.5, so the hero at 2,0 is 1.5 + 0.5 =
    // 2 steps away and just within reach.
    EXPECT_TRUE(TileMapAreaUtils::IsObjectInArea(sketch.Map, At(0, 0, {2, 2}), sketch.Hero, RangeAreaCalculator(2)));
    EXPECT_FALSE(TileMapAreaUtils::IsObjectInArea(sketch.Map, At(0, 0, {2, 2}), nullptr, RangeAreaCalculator(2)));
    EXPECT_TRUE(TileMapAreaUtils::DamageArea(sketch.Map, tiles, {}, {}).IsDone());   // nobody here can be hurt
}

}   // namespace
}   // namespace battle
