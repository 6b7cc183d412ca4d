/*
 * Puts pixels, pointer events and marking orders into a battle scene, and checks what comes out:
 * tiles under a finger, the marks of one picture, audio paths asked for, figures standing about.
 * The tests build Arenas of their own, in which a started engine host, a map, an input and a clock
 * are bound to one scene presenter. Marks are collected anew whenever a test asks, so a check
 * after a change sees the scene as it is then. Time stands still unless a test runs the host's
 * frames, which only coins and turning objects need here.
 */
#include "stage/view/scene/BattleScene.h"

#include "TestContent.h"
#include "base/Random.h"
#include "engine/Host.h"
#include "engine/precedents/PrecedentUtils.h"
#include "platform/input/PointerInput.h"
#include "platform/templates/Templates.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/FigureView.h"
#include "platform/world/World.h"
#include "rules/abilities/IAbilityCard.h"
#include "rules/flow/BattleTimeService.h"
#include "rules/input/PlayerInput.h"
#include "rules/map/TileMap.h"
#include "rules/run/BattleRun.h"
#include "rules/still/StillScene.h"
#include "stage/view/effects/Register.h"
#include "stage/view/scene/AreaMarkers.h"
#include "stage/view/scene/MapMarkers.h"
#include "stage/view/scene/Register.h"

using namespace battle;

namespace {

/// The scene of a battle without units, as the player's fingers and eyes meet it.
class Arena {
public:
    // What belongs to the scene is registered before the host starts. The screen gets its size
    // before the presenter is built and bound, so the first pixel a test asks for already belongs
    // to that screen.
    explicit Arena(GridSize size, glm::ivec2 screen = {1080, 2340})
        : Host(Content.Paths(), Content.Preferences(), "en"), Map(New<TileMap>(size, Chance)) {
        RegisterEffects(Host.Components);
        RegisterBattleScene(Host.Components);
        RegisterBattleScene(*Host.Services, Host.Registry);
        Host.Start();
        Host.Ui().SetScreen(screen);
        Scene = engine::Entry<BattleScenePresenter>(*engine::Build<BattleScenePresenter>(Host.Module(), {}));
        Visual.Background = "battle/Crypt";
        // Nobody waits for the end of binding, and no frame is run here. What the tests use at
        // once, such as touches and markers, must therefore be ready when Bind first gives control
        // back.
        Forget(Scene->Bind(*Map, Visual, *Input, *Time), "the scene");
    }
    // The body of a destructor runs before the members go, so the map, the input and the clock are
    // still there while the scene lets go of them.
    ~Arena() {
        Scene->Unbind();
        Scene->Dispose();
    }

    // Raises the world's collecting event with an empty frame and returns what the listeners put
    // in. Nothing is carried over from an earlier call, so a mark that was cleared is simply
    // missing from the next list.
    std::vector<platform::TileMark> Marks() {
        auto& world = Host.Services->Get<platform::World>();
        platform::SceneFrame frame;
        world.Collecting.Raise(frame, world.GetCamera()->Picture());
        return frame.Marks;
    }
    glm::vec2 PixelOf(TilePosition tile) { return Scene->TileToScreenPoint().TileScreenPoint((*Map)[tile]); }

    // Members come to life in this order, whatever the constructor's list says, and go in the
    // reverse one. Host needs Content, Map needs Chance, and Time needs both Host.Frames and
    // Battle, so moving one of them up would hand over something not yet built.
    TestContent Content;
    Random Chance{1};
    engine::Host Host;
    Ref<TileMap> Map;
    Ref<PlayerInput> Input = New<PlayerInput>();
    Ref<BattleModel> Battle = New<BattleModel>();
    Ref<BattleTimeService> Time = New<BattleTimeService>(Host.Frames, *Battle);
    DungeonVisual Visual;
    Ref<BattleScenePresenter> Scene;
};

// Hears one touch only; a further one needs a further call. The coroutine keeps a reference to the
// bus, which therefore has to outlive the task.
Task<TileTouchData> Next(Bus<TileTouchData>& touches) { co_return co_await touches.NextAsync({}); }

}   // namespace

TEST(BattleScene, a_finger_on_a_unit_s_feet_finds_its_tile_and_its_mark) {
    for (const GridSize size : {GridSize{5, 7}, GridSize{7, 9}}) {
        for (const glm::ivec2 screen : {glm::ivec2{1080, 2340}, {720, 1280}, {1536, 2048}}) {
            SCOPED_TRACE(testing::Message()
                         << size.X << " x " << size.Z << " tiles on " << screen.x << " x " << screen.y);
            Arena arena(size, screen);
            const auto marker = arena.Scene->AreaMarkerFactory().GetAreaMarker(MarkType::Movement, MarkLayer::Hero);
            for (const auto& tile : arena.Map->Tiles()) {
                const glm::vec2 pixel = arena.PixelOf(tile->Position());
                // A tile outside the picture could not be touched at all, so all tiles must fit,
                // on the narrow screens as well as on the broad one.
                EXPECT_TRUE(pixel.x > 0 && pixel.y > 0 && pixel.x < float(screen.x) && pixel.y < float(screen.y));
                const TileTouchData touch = arena.Scene->TileToScreenPoint().ScreenPointToTile(pixel);
                ASSERT_EQ(touch.Tile, tile.Get());
                // The way to the screen and back ends on the whole numbers of the tile, not merely
                // somewhere within it: tile Z 3, X 2 gives exactly those two numbers again.
                EXPECT_EQ(touch.FloatPosition, tile->Position().ToVector2());

                // The same marker is used for tile after tile without being cleaned. That one mark
                // is found each time shows that MarkTiles replaces the earlier tiles and does not
                // add to them.
                marker->MarkTiles(std::array{tile->Position()});
                const auto marks = arena.Marks();
                ASSERT_EQ(marks.size(), 1u);
                const WorldPoint stay = platform::ToPicture(tile->StayPoint());
                EXPECT_EQ(marks[0].Centre, glm::vec2(stay.x, stay.z));
            }
        }
    }
}

TEST(BattleScene, touches_reach_the_player_s_input_from_the_first_moment) {
    Arena arena({5, 7});
    const Task<TileTouchData> click = Next(arena.Input->ChannelTileClick);
    // Asked for before the first touch, so the first lifting of the finger ends it. The wait for
    // the drop is begun only after that, and so gets the second lifting. No frame runs in between:
    // a touch is passed on within Down and Up themselves.
    const Task<TileTouchData> released = Next(arena.Input->ChannelTilePointerUp);
    auto& pointer = arena.Host.Pointer();
    pointer.Down(0, arena.PixelOf({.Z = 6, .X = 0}));
    pointer.Up(0, arena.PixelOf({.Z = 6, .X = 0}));
    ASSERT_TRUE(click.IsDone());
    EXPECT_EQ(click.GetResult().Tile->Position(), (TilePosition{.Z = 6, .X = 0}));

    // A drag may end beside the map.
    const Task<TileTouchData> dropped = Next(arena.Input->ChannelTilePointerUp);
    pointer.Down(0, arena.PixelOf({.Z = 0, .X = 0}));
    pointer.Move(0, {5, 5});
    pointer.Up(0, {5, 5});
    ASSERT_TRUE(released.IsDone() && dropped.IsDone());
    // The event still comes when the finger is lifted beside the map, only without a tile. Who
    // listens has to look at Tile before using it.
    EXPECT_EQ(dropped.GetResult().Tile, nullptr);
}

// A tile stays marked as long as at least one enemy marks it. Tiles 0 to 2 and 2 to 3 share tile 2
// and make 4 marks. When the first enemy moves to 1 to 2, tile 0 is freed and 3 are left. When he
// cleans up, only tile 1 goes, because the other still holds 2 and 3.
TEST(BattleScene, enemies_clear_only_the_danger_that_no_other_enemy_marks) {
    Arena arena({5, 7});
    const auto types = std::array{MarkType::EnemyAim, MarkType::EnemyDamage};
    const auto markers = New<DamageAreaMarkersController>(arena.Scene->AreaMarkerFactory(), MarkLayer::Enemy, types);
    // These views do nothing here but tell the controller who is marking.
    const auto one = New<StillObstacleView>(), other = New<StillObstacleView>();
    const auto row = [](int from, int to) {
        std::vector<TilePosition> tiles;
        for (int x = from; x <= to; ++x) tiles.push_back({.Z = 0, .X = x});
        return tiles;
    };
    markers->MarkTiles(*one, row(0, 2), MarkType::EnemyAim);
    markers->MarkTiles(*other, row(2, 3), MarkType::EnemyAim);
    EXPECT_EQ(arena.Marks().size(), 4u);
    markers->MarkTiles(*one, row(1, 2), MarkType::EnemyAim);
    EXPECT_EQ(arena.Marks().size(), 3u);
    markers->CleanTiles(*one, MarkType::EnemyAim);
    EXPECT_EQ(arena.Marks().size(), 2u);
    markers->Dispose();
    EXPECT_TRUE(arena.Marks().empty());
}

TEST(BattleScene, where_the_hero_may_walk_and_aim_is_seen_among_danger) {
    Arena arena({5, 7});
    auto& markers = arena.Scene->AreaMarkerFactory();
    const auto walk = markers.GetAreaMarker(MarkType::Movement, MarkLayer::Hero),
               aim = markers.GetAreaMarker(MarkType::ChooseTarget, MarkLayer::Hero),
               danger = markers.GetAreaMarker(MarkType::DragonAim, MarkLayer::DamageArea);
    // Danger is marked last and must still be first in the list, so the order of marks comes from
    // their layers or types and not from the order of the calls.
    for (const auto& marker : {walk, aim, danger}) marker->MarkTiles(std::array{TilePosition{.Z = 0, .X = 0}});
    EXPECT_EQ(arena.Marks().front().Kind, platform::MarkKind::Threatened);
}

TEST(BattleScene, tiles_can_be_marked_without_knowing_who_shows_it) {
    Arena arena({5, 7});
    const auto factory = New<AreaMarkerFactoryProxy>();
    const auto marker = New<MapMarker>();
    factory->AreaMarkerFactoryImplementation = Ref(&arena.Scene->AreaMarkerFactory());
    Ref<IAreaMarkerView> shown;
    // The marker only announces type, layer and tiles; this handler does what a listener in the
    // scene would, and asks the proxy for a view to show them. The view is held outside the
    // handler, so it outlives the call.
    const auto listening = marker->MarksChangedEvent().Subscribe([&](const MapMarksInfo& marks) {
        shown = factory->GetAreaMarker(marks.MarkType, marks.MarkLayer);
        shown->MarkTiles(marks.AffectedPositions);
    });
    marker->ChangeMapMarks({{{.Z = 1, .X = 1}}, MarkType::EnemyAim, MarkLayer::Enemy});
    ASSERT_EQ(arena.Marks().size(), 1u);
    EXPECT_EQ(arena.Marks()[0].Kind, platform::MarkKind::Threatened);
}

TEST(BattleScene, a_previewed_walk_ends_where_the_points_end) {
    Arena arena({5, 7});
    auto& path = arena.Scene->PathDrawer();
    const TileMapRectTransform hero({2, 0}, {1, 1});
    // Gathers all ends and not just the first, so an end left over from an earlier path would be
    // noticed.
    const auto ends = [&] {
        std::vector<glm::vec2> centres;
        for (const auto& mark : arena.Marks()) {
            if (mark.Kind == platform::MarkKind::PathEnd) centres.push_back(mark.Centre);
        }
        return centres;
    };
    // The hero starts at Z 0 and aims at Z 5 with 3 points, so the walk ends at Z 3. With 0 points
    // nothing is drawn, and the earlier path is gone too.
    path.DrawPath(hero, {.Z = 5, .X = 2}, 3);
    EXPECT_EQ(ends(), std::vector{glm::vec2(0, 0)});   // the tile of Z 3 is the middle of the picture
    path.DrawPath(hero, {.Z = 1, .X = 2}, 0);
    EXPECT_TRUE(arena.Marks().empty());
}

TEST(BattleScene, the_last_room_of_a_dungeon_has_the_boss_s_music) {
    Arena arena({5, 7});
    std::vector<std::string> heard;
    const auto asked = arena.Host.Services->Get<platform::Audio>().Asked.Subscribe(
        [&](std::string_view path) { heard.emplace_back(path); });
    // Listens to what is asked of the audio, so no sound has to be heard. Taking the list with
    // exchange leaves it empty for the next case.
    const auto play = [&](const char* world, bool boss) {
        const auto music = New<BattleSoundController>(arena.Host.Services->Get<platform::Audio>(),
                                                      arena.Host.Services->Get<BattleSoundConfig>());
        music->SetWorld(world, boss);
        music->Play();
        return std::exchange(heard, {});
    };
    EXPECT_THAT(play("World1", false), testing::ElementsAre("event:/Music/combat_music", "event:/Ambience/cave"));
    EXPECT_THAT(play("World1", true), testing::ElementsAre("event:/Music/boss_music", "event:/Ambience/cave"));
    EXPECT_THAT(play("Nowhere", true), testing::IsEmpty());   // and the battle goes on
}

TEST(BattleScene, ten_coins_leap_out_of_a_fallen_foe_s_tile_whatever_they_are_worth) {
    Arena arena({5, 7});
    const TilePosition tile{.Z = 5, .X = 0};
    const auto figuresThere = [&] {
        std::vector<platform::FigureView*> all;
        for (const auto& root : arena.Host.Services->Get<platform::Scene>().Roots()) root->CollectInChildren(all);
        return std::ranges::count_if(all, [&](const platform::FigureView* figure) {
            return glm::distance(figure->Owner().Place().Position(), (*arena.Map)[tile].StayPoint()) < 0.5f;
        });
    };
    // Something may stand on the tile already, so only the difference counts. The coins are there
    // before a frame has run, ten of them for a reward of 3; after 30 frames of 0.1 seconds none
    // is left near the tile.
    const auto before = figuresThere();
    arena.Scene->RewardDropper().DropReward(TileMapRectTransform(tile), {.BattleReward = {.Soft = 3}}, {});
    EXPECT_EQ(figuresThere(), before + 10);
    for (int i = 0; i < 30; ++i) arena.Host.Frames.RunFrame(0.1f);
    EXPECT_EQ(figuresThere(), before);
}

TEST(BattleScene, what_looks_somewhere_turns_there_by_itself) {
    Arena arena({7, 9});
    arena.Content.Write("templates/test/Looks.xml", R"(
        <Object name="Pole" position="2 0 1" rotation="0 70 0">
          <Object name="Card"> <LookAtCameraScript/> </Object>
          <Object name="Flag" position="0 0 1"> <LookAtDirectionScript direction="1 0 0"/> </Object>
        </Object>)");
    auto& pole = arena.Host.Services->Get<platform::Templates>().Instantiate("test/Looks");
    // The scripts turn their objects while a frame runs, so a new angle of the pole shows its
    // effect only after this.
    const auto frame = [&] { arena.Host.Frames.RunFrame(0.02f); };
    frame();
    const glm::vec3 card = pole.Find("Card")->Place().Forward();
    EXPECT_NEAR(card.x, 0, 1e-4f);   // tilted, but never aside
    EXPECT_GT(card.y, 0.3f);
    EXPECT_LT(card.z, -0.3f);

    platform::SceneObject& flag = *pole.Find("Flag");
    const glm::vec3 east{1, 0, 0};
    // The flag keeps its direction in the world and is also carried round to that side of the
    // pole. With the pole at 70 degrees its own offset of 0 0 1 would put it near 0.94 0 0.34, but
    // it has to be at 1 0 0.
    for (const float turn : {70.f, 200.f, -40.f}) {
        pole.Place().SetEulerAngles({0, turn, 0});
        frame();
        EXPECT_LT(glm::distance(flag.Place().Forward(), east), 1e-3f) << turn;
        EXPECT_LT(glm::distance(flag.Place().Position(), pole.Place().Position() + east), 1e-3f) << turn;
    }
    // A switched off object is no longer turned. The flag was last set right for a pole at -40
    // degrees, so with the pole at 0 it is carried 40 degrees away from east, a distance of about
    // 0.68.
    flag.SetActive(false);
    pole.Place().SetEulerAngles({0, 0, 0});
    frame();
    EXPECT_GT(glm::distance(flag.Place().Forward(), east), 0.1f);
}
