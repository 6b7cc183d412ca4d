/*
 * Checks the geometry under the battle: rectangles that cover tiles, directions, lists of tiles,
 * and the map that keeps track of who stands or lies where. The map tests draw a small map as
 * text, whose last string is the row Z = 0, then place objects and look at the tiles afterwards.
 * Units and environment objects are held apart on a tile, so one can stand on the other.
 */
#include "ErrorOf.h"
#include "rules/map/Direction.h"
#include "rules/map/MapSketch.h"
#include "rules/map/TilePositionUtils.h"
#include "rules/still/StillScene.h"

namespace battle {
namespace {

using namespace DirectionExtensions;

TEST(TileMapRectTransform, reads_as_one_tile_with_halves_to_even) {
    struct Case {
        GridPoint Centre;
        GridSize Size;
        const char* Tile;
        const char* Covered;
    };
    // A centre of 3.5 and one of 4.5 both read as tile 4, and 2.5 reads as 2: halves go to the
    // even neighbour. A size of 2 around 3.5 covers 3 and 4. An empty size still reads as a tile
    // but covers none.
    for (const Case& c : {
             Case{{3.5f, 4.5f}, {2, 2}, "4,4", "3,4 3,5 4,4 4,5"},
             Case{{2.5f, 4.5f}, {2, 2}, "2,4", "2,4 2,5 3,4 3,5"},
             Case{{-0.5f, 1}, {2, 1}, "0,1", "-1,1 0,1"},
             Case{{4, 4}, {2, 1}, "4,4", "3,4 4,4"},   // lies across tiles, covers as many as its size says
             Case{{0, 0}, {2, 1}, "0,0", "0,0"},       // except at the edge
             Case{{5, 5}, {3, 1}, "5,5", "4,5 5,5 6,5"},
             Case{{5, 5}, {0, 0}, "5,5", ""},
         }) {
        const TileMapRectTransform rectangle(c.Centre, c.Size);
        EXPECT_EQ(Text(std::vector{rectangle.ToTile()}), c.Tile) << rectangle;
        EXPECT_EQ(Text(rectangle.Tiles()), c.Covered) << rectangle;
    }
}

TEST(TileMapRectTransform, is_equal_within_what_arithmetic_loses) {
    EXPECT_EQ(TileMapRectTransform({1, 2}, {1, 1}), TileMapRectTransform({1.000001f, 2}, {1, 1}));
    // A thousandth is a real difference, a millionth is not.
    EXPECT_NE(TileMapRectTransform({1, 2}, {1, 1}), TileMapRectTransform({1.001f, 2}, {1, 1}));
    EXPECT_NE(TileMapRectTransform({1, 2}, {1, 1}), TileMapRectTransform({1, 2}, {1, 2}));
    EXPECT_EQ(TileMapRectTransform(), TileMapRectTransform::ZeroTransform());
    EXPECT_FALSE(TileMapRectTransform().Valid);
}

TEST(Direction, of_a_view_that_was_turned_is_still_one) {
    // A quarter turn kept as a quaternion looks along 0.99999994.
    EXPECT_EQ(ToDirection({0.99999994f, 0, 0}), DirectionType::Right);
    EXPECT_EQ(ToDirection({-0.99999994f, 0, 0.0003f}), DirectionType::Left);
    // A part counts from about 1 on, so 0.9 to the right is passed over and -5 decides.
    EXPECT_EQ(ToDirection({0.9f, 0, -5}), DirectionType::Down);
    // Both parts are long enough here. The sideways one wins although the other is longer.
    EXPECT_EQ(ToDirection({-1, 0, 7}), DirectionType::Left);
    EXPECT_EQ(ToDirection({0.7f, 0, 0.7f}), DirectionType::None);
    for (const auto direction : {DirectionType::Up, DirectionType::Down, DirectionType::Right, DirectionType::Left}) {
        EXPECT_EQ(ToDirection(ToWorldStep(direction)), direction);
    }
}

TEST(Direction, of_a_unit_is_where_it_looks) {
    const auto view = New<StillHeroView>();
    view->SetIndexPosition({3, 3});
    // Down has to come last: the look at his own tile below must leave him as this loop did.
    for (const auto direction : {DirectionType::Up, DirectionType::Right, DirectionType::Left, DirectionType::Down}) {
        view->LookAt(TilePosition{.Z = 3, .X = 3} + ToGridStep(direction) * 2, false);
        EXPECT_EQ(ToDirection(view->Forward()), direction);
    }
    view->LookAt(At(3, 3));   // at itself: goes on looking down
    EXPECT_EQ(ToDirection(view->Forward()), DirectionType::Down);
}

TEST(AreaUtils, add_once_and_remove_all) {
    const TilePosition a{.Z = 1, .X = 1}, b{.Z = 2, .X = 2};
    std::vector<TilePosition> tiles{a};
    // The tile that is already there and the one given twice are both added once, and the old
    // order stays.
    EXPECT_EQ(Text(AreaUtils::Include(tiles, std::vector{b, b, a})), "1,1 2,2");
    tiles = {a, b, a};
    EXPECT_EQ(Text(AreaUtils::Exclude(tiles, std::vector{a})), "2,2");
    EXPECT_FALSE(TilePositionUtils::CenterTransform({}).Valid);
    // The centre lies halfway between the two tiles, and the size stays empty; without tiles there
    // is no valid centre.
    EXPECT_EQ(TilePositionUtils::CenterTransform(std::vector{a, b}), TileMapRectTransform({1.5f, 1.5f}, {}));
}

// Width and length differ on purpose: on a square map swapped axes would pass. X 7, Z 5 exists on
// this 8 by 6 map, while X 5, Z 7 lies outside.
TEST(TileMap, is_read_by_X_and_Z_without_mixing_them_up) {
    MapSketch sketch({"........", "........", "........", "........", "........", "........"});
    EXPECT_EQ(sketch.Map.Width(), 8);
    EXPECT_EQ(sketch.Map.Length(), 6);
    EXPECT_EQ(sketch.Map.MapCenter(), (TilePosition{.Z = 3, .X = 4}));
    EXPECT_EQ((sketch.Map[{.Z = 5, .X = 7}].Position()), (TilePosition{.Z = 5, .X = 7}));
    EXPECT_THROW((sketch.Map[{.Z = 7, .X = 5}]), std::out_of_range);
}

TEST(TileMap, a_placement_that_fails_takes_no_tile) {
    MapSketch sketch({"....", "..E.", "...."});
    const auto large = New<Standing>(sketch.Map, Faction::Villain, GridSize{2, 2});
    // Covers X 1 to 2 and Z 0 to 1, and the enemy stands on the last of these, at X 2, Z 1. Tiles
    // taken before that one was looked at would show up in the loop below.
    EXPECT_THROW(large->Place(At(1, 0, {2, 2})), std::runtime_error);
    // Reaches from X 3 to X 4, past the edge. This is another kind of error than a blocked tile,
    // and neither is derived from the other.
    EXPECT_THROW(large->Place(At(3, 0, {2, 2})), std::out_of_range);
    for (const auto& tile : sketch.Map.Tiles()) EXPECT_NE(tile->Object(), large.Get()) << tile->Position();
    EXPECT_FALSE(large->Transform().Valid);
}

TEST(TileMap, frees_only_what_the_object_still_holds) {
    MapSketch sketch({"..."});
    Standing& first = sketch.Add(Faction::Villain, {.Z = 0, .X = 1});
    sketch.Map.RemoveObject(first);
    Standing& second = sketch.Add(Faction::Villain, {.Z = 0, .X = 1});
    // The tile belongs to the second unit by now. Clearing it without asking who holds it would
    // make that unit vanish from the map.
    sketch.Map.RemoveObject(first);   // still believes that it stands there
    EXPECT_EQ((sketch.Map[{.Z = 0, .X = 1}].Object()), &second);
}

TEST(TileMap, a_trap_lies_beneath_a_unit_and_is_asked_once) {
    MapSketch sketch({"...."});
    const auto trap = New<Lying>(sketch.Map, GridSize{2, 1});
    trap->Place(At(1, 0, {2, 1}));
    EXPECT_TRUE(sketch.Map.IsValidAndFree(At(1, 0)));

    const auto unit = New<Standing>(sketch.Map, Faction::Villain, GridSize{2, 1});
    // The unit enters X 1 and X 2 in one go, and the trap lies under both. It is asked once per
    // object, not per tile, or it would strike twice. The answer is false, as the trap does not
    // stop him.
    EXPECT_FALSE(sketch.Map.SetTransformAndGetEntryResultAsync(unit, {}, At(1, 0, {2, 1}), {}, false).GetResult());
    EXPECT_EQ(trap->Entries, 1);   // though it covers both entered tiles

    const auto mine = New<Lying>(sketch.Map, GridSize{2, 1});
    // X 0 is free but X 1 holds the trap, so the whole placement fails and X 0 must stay empty.
    EXPECT_THAT(ErrorOf([&] {
                    sketch.Owner->PlaceEnvironmentObject(*mine, At(0, 0, {2, 1}));
                }),
                testing::StartsWith("Blocked position, X: 1, Z: 0 already has EnvironmentObject battle::Lying"));
    EXPECT_FALSE((sketch.Map[{.Z = 0, .X = 0}].HasEnvironment()));
    // After the failure the same object can still be placed, here on a single tile.
    sketch.Owner->PlaceEnvironmentObject(*mine, At(3, 0));
    EXPECT_EQ((sketch.Map[{.Z = 0, .X = 3}].EnvironmentObject()), mine.Get());
}

TEST(TileMap, lets_go_of_everybody_before_it_tells_that_a_tile_has_gone) {
    int told = 0;
    MapSketch sketch({"t."});
    const auto dummy = New<DummyTileMapObject>(sketch.Map);
    dummy->Place(At(0, 0));
    for (const auto& tile : sketch.Map.Tiles()) {
        dynamic_cast<Tile&>(*tile).PresentableDisposeEvent().SubscribeForever([&](ITile& gone, ITileView*) {
            // Looks at the tile at the moment of the event, so letting go after it would be too
            // late. The count of 2 at the end proves that the check ran for both tiles.
            EXPECT_FALSE(gone.IsOccupied() || gone.HasEnvironment());
            ++told;
        });
    }
    sketch.Owner->Dispose();
    EXPECT_EQ(told, 2);
}

// The unit is two tiles wide and enters both objects at once; one that stops him is enough for the
// answer true, and both are still asked. With the environment ignored neither is asked and the
// answer is false, but he takes his place on the map all the same.
TEST(TileMap, tells_whether_anything_on_the_way_stops_a_unit) {
    for (const bool ignoreEnvironment : {false, true}) {
        MapSketch sketch({"..."});
        const auto slippery = New<Lying>(sketch.Map), sticky = New<Lying>(sketch.Map);
        slippery->Place(At(0, 0));
        sticky->Place(At(1, 0));
        sticky->Stops = true;
        const auto unit = New<Standing>(sketch.Map, Faction::Villain, GridSize{2, 1});
        const auto entry =
            sketch.Map.SetTransformAndGetEntryResultAsync(unit, {}, At(0, 0, {2, 1}), {}, ignoreEnvironment);
        EXPECT_EQ(entry.GetResult(), !ignoreEnvironment);
        EXPECT_EQ(slippery->Entries + sticky->Entries, ignoreEnvironment ? 0 : 2);
        EXPECT_EQ((sketch.Map[{.Z = 0, .X = 1}].Object()), unit.Get());
    }
}

}   // namespace
}   // namespace battle
