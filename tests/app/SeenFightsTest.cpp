/*
 * Plays battles inside a started host and checks what a player would meet: logged complaints,
 * missing words, what a finger on a body or on the floor does, and how the hero turns. The fixture
 * gives each test its own host, run and set of complaints. A test lays out the run's level and
 * deck first, then asks for new services and starts the fight with them. Time passes here only as
 * frames are run, so a touch is followed by a loop of frames before its outcome is read. Tests
 * that look at a single moment end their battle by Exit; the others let Fight play it out.
 */
#include <set>

#include "Fights.h"
#include "MissingWords.h"
#include "OnScreen.h"
#include "ScriptedServices.h"
#include "TestContent.h"
#include "app/Modules.h"
#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "platform/animator/AnimationLibrary.h"
#include "platform/animator/FigureAnimator.h"
#include "platform/figures/Turns.h"
#include "platform/input/PointerInput.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "stage/view/units/EnemyView.h"

using base::Container, base::Ref;

/// Whole fights with their scene and HUD, though nobody draws them. The hero plays by himself.
class SeenFights : public testing::Test {
protected:
    // The scripted device is lent before the modules are added and the host starts, so it is in
    // place for whatever asks for a device from then on. The run is made last, from the services
    // of the started host.
    SeenFights() {
        Host.Services->Borrow<scripted::Device, platform::IDevice>(_device);
        app::AddModules(Host);
        Host.Start();
        Host.Ui().SetScreen({1080, 2340});
        Run = Host.Module().Services().Make<app::SingleBattle>();
    }

    // Plays one battle to its end in automatic mode. It runs at most 20,000 frames of 0.05 s,
    // which is 1,000 seconds of game time; a battle that still goes on then throws, and so fails
    // the test instead of hanging it.
    battle::BattleResult Fight(Ref<Container> battle) {
        const auto result = Run->Fight(battle);
        battle->Get<battle::IPlayerInput>().ToggleAutoBattle();
        // This function gives up its own hold on the container before the frames run, so it does
        // not keep the battle's services alive past their end.
        battle = nullptr;
        std::set<std::string> missing;
        for (int frame = 0; frame < 20'000 && !result.IsDone(); ++frame) {
            Host.Frames.RunFrame(0.05f);
            // Words are looked up in every tenth frame, twice in a second of game time.
            if (frame % 10 != 0) continue;
            // A page may come one frame before its words.
            const auto before = std::exchange(missing, MissingWords(Host));
            // A word counts only if it is missing in two samples running. After {a, b}, a sample
            // of {b, c} adds b alone; c is added if the next sample has it too. The first sample
            // follows an empty set and adds nothing.
            std::ranges::set_intersection(before, missing, std::inserter(Complaints, Complaints.end()));
        }
        if (!result.IsDone()) throw std::runtime_error("The battle does not end");
        return result.GetResult();
    }

    // Stays above Host, whose initializer asks it for paths and preferences: members are set up in
    // the order of declaration.
    const TestContent Content;
    engine::Host Host{Content.Paths(), Content.Preferences(), "en"};
    Ref<app::SingleBattle> Run;
    std::set<std::string> Complaints;

private:
    scripted::Device _device;
    // Set up before the constructor's body runs, so what is logged while the modules are added and
    // the host starts is gathered too. Declared after Complaints, it is destroyed before the set
    // that it writes to.
    base::ActionSubscription _listening = base::EngineLog::Listen([this](const base::EngineLog::Line& line) {
        if (line.Level != base::LogLevel::Log) Complaints.insert(line.Message);
    });
};

TEST_F(SeenFights, follow_each_other_and_leave_nothing_behind) {
    // A fight may be the first one that needs some view, which its pool then keeps. A leak grows with each.
    std::size_t objects = 0, routines = 0;
    bool grows = true;
    // At least four fights and at most ten. With object counts of 500, 520, 530, 540 and 540, the
    // fourth fight still grows, so a fifth is played, and the loop ends there.
    for (int fight = 0; fight < 10 && (fight < 4 || grows); ++fight) {
        SCOPED_TRACE(fight);
        EXPECT_FALSE(Fight(Run->NewServices()).IsExit);
        for (int frame = 0; frame < 100; ++frame) Host.Frames.RunFrame(0.05f);   // toasts and pools come to rest
        // The old count is compared with the present one, which takes its place for the next
        // round. The first fight is compared with zero and so counts as growth.
        grows = std::exchange(objects, base::Object::AliveCount()) < base::Object::AliveCount();
        // Routines get less patience than objects: from the third fight on, their number must
        // equal the one after the fight before.
        if (fight > 1) EXPECT_EQ(base::Routine::AliveCount(), routines);
        routines = base::Routine::AliveCount();
    }
    // Still true only if even the last of ten fights left more objects than the one before it.
    EXPECT_FALSE(grows);
    EXPECT_EQ(Complaints, std::set<std::string>());
}

TEST_F(SeenFights, a_hero_behind_a_king_is_dragged_by_the_middle_of_his_tile) {
    using namespace battle;
    // The hidden tile is also the start, so the hero is first dragged away from behind the king
    // and then back to where he stood.
    const TilePosition start{.Z = 6, .X = 0}, seen{.Z = 6, .X = 2}, hidden{.Z = 6, .X = 0};
    Run->Battle->Level.ObstaclesSpawns.clear();
    Run->Battle->Level.HeroSpawns = {start};
    Run->Battle->Level.SpawnInfos = {{.EnemyType = EnemyType::UndeadKing, .TilePosition = {.Z = 4, .X = 0}}};
    const auto fight = Run->NewServices();
    const auto result = Run->Fight(fight);
    // One frame is run before the input is asked: right after a drop it may still be open from
    // before, and the loop would end at once. The wait is limited to 400 frames, 20 seconds of
    // game time.
    const auto pass = [&] {
        Host.Frames.RunFrame(0.05f);
        for (int frame = 0; frame < 400 && !fight->Get<PlayerInput>().InputWork(); ++frame) Host.Frames.RunFrame(0.05f);
    };
    const auto pixel = [&](TilePosition tile) {
        return fight->Get<ITileToScreenPoint>().TileScreenPoint(fight->Get<ITileMap>()[tile]);
    };
    pass();
    const auto& hero = fight->Get<HeroPresenter>();
    for (const TilePosition goal : {seen, hidden}) {
        // The finger goes down on the tile where the hero stands now, so the second drag begins
        // where the first one ended.
        Host.Pointer().Down(0, pixel(hero.Transform().ToTile()));
        Host.Pointer().Move(0, pixel(goal));
        Host.Pointer().Up(0, pixel(goal));
        pass();
        EXPECT_EQ(hero.Transform().ToTile(), goal);
    }
    fight->Get<BattleGameplay>().Exit();
}

TEST_F(SeenFights, a_tap_on_a_foe_s_body_tells_about_him_and_the_floor_that_is_seen_is_walked_on) {
    using namespace battle;
    const struct {
        EnemyType Foe;
        TilePosition Goal;   // beside a large foe, behind a small one
        // Written X first, while the tile positions name Z first: {3.4f, 5.3f} is expected to lead
        // to the tile with Z 5 and X 3.
        GridPoint Finger;    // where it is seen
    } cases[] = {{EnemyType::UndeadKing, {.Z = 5, .X = 2}, {2, 5}},
                 {EnemyType::MineLord, {.Z = 5, .X = 2}, {2, 5}},
                 {EnemyType::DemonFattyBoss, {.Z = 5, .X = 2}, {2, 5}},
                 {EnemyType::DemonLord, {.Z = 5, .X = 2}, {2, 5}},
                 {EnemyType::SkeletonArcher, {.Z = 5, .X = 3}, {3.4f, 5.3f}}};
    for (const auto& [kind, goal, finger] : cases) {
        const TilePosition start{.Z = 3, .X = 2};
        Run->Battle->Level.ObstaclesSpawns.clear();
        Run->Battle->Level.SpecialObjectSpawns.clear();
        Run->Battle->Level.HeroSpawns = {start};
        Run->Battle->Level.SpawnInfos = {{.EnemyType = kind, .TilePosition = {.Z = 4, .X = 3}}};
        const auto fight = Run->NewServices();
        const auto result = Run->Fight(fight);
        // Down and up fall on one pixel with no frame between them. The 60 frames after them give
        // a screen three seconds to open, or the hero as long to walk.
        const auto tap = [&](glm::vec2 pixel) {
            Host.Pointer().Down(0, pixel);
            Host.Pointer().Up(0, pixel);
            for (int frame = 0; frame < 60; ++frame) Host.Frames.RunFrame(0.05f);
        };
        for (int frame = 0; frame < 400 && !fight->Get<PlayerInput>().InputWork(); ++frame) Host.Frames.RunFrame(0.05f);

        const auto& hero = fight->Get<HeroPresenter>();
        // The cast to a reference throws if the foe has another kind of view, so the test cannot
        // go on with a wrong one.
        auto& view = dynamic_cast<EnemyView&>(fight->Get<EnemyLifecycleController>().Enemies().front()->EnemyView());
        const auto* figure = view.Owner().GetInChildren<platform::FigureAnimator>();
        const auto& shape = Host.Services->Get<platform::AnimationLibrary>().Shape(figure->FigureName());
        for (const char* part : {"head", "chest"}) {
            SCOPED_TRACE(testing::Message() << EnumText(kind) << "'s " << part);
            // Read anew for each part, because the frames run since the last tap may have moved
            // the body.
            const auto joint = figure->Joints()[static_cast<std::size_t>(shape.JointIndex(part))];
            // Read from right to left: column 3 of the joint's matrix is its origin, which is
            // scaled by the figure's stand and then put where the figure is in the world.
            const glm::vec3 place(platform::ToPicture(figure->Owner().Place().ToWorld()) *
                                  platform::Scaled(glm::vec3(shape.Stand)) * joint[3]);
            tap(glm::vec2(Host.Services->Get<platform::World>().GetCamera()->ToPixel(platform::ToPicture(place))));
            auto& about = onscreen::Find(Host, "DescriptionScreen");
            EXPECT_TRUE(about.IsActiveInHierarchy());
            // The tap must be taken by the body alone; a hero who has left his start has also
            // walked to the floor behind it.
            EXPECT_EQ(hero.Transform().ToTile(), start);
            // The description is closed and given ten frames to go before the next tap, which is
            // meant for the battle below it.
            onscreen::Tap(Host, *about.Find("Close"));
            for (int frame = 0; frame < 10; ++frame) Host.Frames.RunFrame(0.05f);
        }
        tap(fight->Get<ITileToScreenPoint>().FloatTileToScreen(finger));
        EXPECT_EQ(hero.Transform().ToTile(), goal) << EnumText(kind);
        // The battle is still running, so it is ended here, with a few frames to wind up before
        // the next foe's fight starts on the same host.
        fight->Get<BattleGameplay>().Exit();
        for (int frame = 0; frame < 5; ++frame) Host.Frames.RunFrame(0.05f);
    }
}

TEST_F(SeenFights, a_card_strikes_whose_body_the_finger_touches) {
    using namespace battle;
    const struct {
        EnemyType Foe;
        TilePosition Place, Hero;
        GridPoint Finger;   // the floor that the body hides
    } cases[] = {
        {EnemyType::SkeletonArcher, {.Z = 4, .X = 3}, {.Z = 3, .X = 3}, {3, 5.1f}},   // his face, before a free tile
        {EnemyType::SkeletonArcher, {.Z = 8, .X = 3}, {.Z = 7, .X = 3}, {3, 9}},      // and before the wall
        {EnemyType::UndeadKing, {.Z = 4, .X = 3}, {.Z = 3, .X = 3}, {3.5f, 5.4f}},    // over his far tiles
        {EnemyType::UndeadKing, {.Z = 4, .X = 3}, {.Z = 3, .X = 3}, {4, 4}},   // the near one that is not reached
    };
    // Each of the four cases is fought twice, in a battle of its own, since a card reaches its
    // target by a drag or by two taps.
    for (const bool taps : {false, true}) {
        for (const auto& [kind, place, hero, finger] : cases) {
            SCOPED_TRACE(testing::Message() << EnumText(kind) << " at " << place << (taps ? ", tapped" : ", dragged"));
            // With six equal cards the first one in the hand is a basic attack, whatever the order
            // of the deck.
            Run->SetDeck(std::vector(6, CardType::BasicAttack));
            Run->Battle->Level.ObstaclesSpawns.clear();
            Run->Battle->Level.SpecialObjectSpawns.clear();
            Run->Battle->Level.HeroSpawns = {hero};
            Run->Battle->Level.SpawnInfos = {{.EnemyType = kind, .TilePosition = place}};
            const auto fight = Run->NewServices();
            const auto result = Run->Fight(fight);
            PlayerInput& input = fight->Get<PlayerInput>();
            for (int frame = 0; frame < 400 && !input.InputWork(); ++frame) Host.Frames.RunFrame(0.05f);
            const auto foe = fight->Get<EnemyLifecycleController>().Enemies().front();
            const int health = foe->CurrentHp();
            const glm::vec2 pixel = fight->Get<ITileToScreenPoint>().FloatTileToScreen(finger);
            const auto card = fight->Get<HeroPresenter>().CardHandService().GetCardByIndex(0);
            if (taps) {
                input.OnCardClick(card);
                Host.Pointer().Down(0, pixel);
                Host.Pointer().Up(0, pixel);
            } else {
                // The drag goes straight to the input and not through the pointer; only its end
                // has a place on the screen.
                input.BeginCardDragAsync(card);
                input.OnCardDragEnd(pixel);
            }
            for (int frame = 0; frame < 40; ++frame) Host.Frames.RunFrame(0.05f);
            // The finger lies on floor other than the foe's nearest tile, so lost health shows
            // that the body was taken as the target. In the last case X 4, Z 4 is diagonal to the
            // hero at X 3, Z 3.
            EXPECT_LT(foe->CurrentHp(), health);
            fight->Get<BattleGameplay>().Exit();
            for (int frame = 0; frame < 5; ++frame) Host.Frames.RunFrame(0.05f);
        }
    }
}

TEST_F(SeenFights, a_hero_who_plays_by_himself_turns_to_a_side_again_after_a_throw) {
    using namespace battle;
    Run->SetDeck(std::vector(6, CardType::Grenade));
    Run->Battle->Level.ObstaclesSpawns.clear();
    Run->Battle->Level.SpecialObjectSpawns.clear();
    Run->Battle->Level.HeroSpawns = {{.Z = 3, .X = 2}};
    // The foe's place is two tiles off along both X and Z, so a throw at it does not point along
    // an axis.
    Run->Battle->Level.SpawnInfos = {{.EnemyType = EnemyType::UndeadKing, .TilePosition = {.Z = 5, .X = 4}}};
    const auto fight = Run->NewServices();
    const auto result = Run->Fight(fight);
    PlayerInput& input = fight->Get<PlayerInput>();
    for (int frame = 0; frame < 400 && !input.InputWork(); ++frame) Host.Frames.RunFrame(0.05f);
    const auto& hero = fight->Get<HeroPresenter>();
    const auto foe = fight->Get<EnemyLifecycleController>().Enemies().front();
    // The product is near zero only when the hero faces along X or Z. For a forward of length one,
    // (0, 1) gives 0 and a diagonal gives 0.5.
    const auto isTurnedToSide = [&] {
        return std::abs(hero.HeroView().Forward().x * hero.HeroView().Forward().z) < 0.01f;
    };
    input.ToggleAutoBattle();
    const int health = foe->CurrentHp();
    bool aims = false;
    // Runs until the foe's health changes and remembers whether the hero was ever turned askew on
    // the way.
    for (int frame = 0; frame < 400 && foe->CurrentHp() == health; ++frame) {
        Host.Frames.RunFrame(0.05f);
        aims |= !isTurnedToSide();
    }
    // Without this, a hero who never turned to aim would pass the check below.
    EXPECT_TRUE(aims);
    for (int frame = 0; frame < 20 && !isTurnedToSide(); ++frame) Host.Frames.RunFrame(0.05f);
    EXPECT_TRUE(isTurnedToSide());
    // He has not left his tile, so it was not a walk that turned him back.
    EXPECT_EQ(hero.Transform().ToTile(), Run->Battle->Level.HeroSpawns.front());
    fight->Get<BattleGameplay>().Exit();
}

/// The rules ask the scene for clips, effects and sounds by name.
TEST_F(SeenFights, of_any_cards_and_foes_find_all_that_they_show) {
    // A second set of fights that is never played here: it only supplies shuffled decks and random
    // rooms for the run with a scene.
    battle::Fights sketches(3);
    for (int fight = 0; fight < 6; ++fight) {
        SCOPED_TRACE(fight);
        sketches.ShuffleDeck();
        Run->Hero->DeckModel = sketches.Run->Hero->DeckModel;
        // Set anew for each fight, so that wounds from the last one do not carry over.
        Run->Hero->CurrentHp = Run->Hero->MaxHp = 400;
        Run->Battle->Level = sketches.RandomRoom();
        const auto battle = Run->NewServices();
        // Registered before Fight switches the automatic battle on, so that the gambler makes the
        // moves.
        battle->Single<battle::Gambler, battle::IAutoBattle>();
        // The result is not looked at, as the hero may win or lose; a battle without an end
        // throws, and complaints are checked after the last fight.
        Fight(battle);
    }
    EXPECT_EQ(Complaints, std::set<std::string>());
}
