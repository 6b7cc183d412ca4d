/*
 * Plays enemies, obstacles and heroes on a board whose time moves only when a test runs it, and
 * checks the order of their gestures, the moments within them, and the plates and numbers over
 * their heads. A test usually enters a view with an enemy behind it, asks for gestures, which give
 * tasks, lets some seconds pass and looks which tasks have ended. Views that are disposed are
 * handed out again, so several tests look for traces of the former user. Errors in the engine's
 * log are gathered all the while, and some tests demand that there are none.
 */
#include "UnitBoard.h"
#include "base/log/EngineLog.h"
#include "engine/game/EnumUtils.h"
#include "platform/animator/FigureAnimator.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/still/StillScene.h"
#include "stage/view/units/BasicHealthBar.h"
#include "stage/view/units/EnemyView.h"
#include "stage/view/units/ObstacleView.h"

using namespace battle;

namespace {

class Units : public testing::Test {
protected:
    /// With 9 health, and hits with `damage`.
    Ref<IEnemyView> Enter(EnemyType type, int damage = 3) {
        // Replaces the enemy of the call before, while a view is given only a reference to it. A
        // test that keeps several views in use must hold the earlier enemies itself, as Foes does.
        Enemy = New<UnitBoard::Enemy>(*Board.Time, 9, damage);
        const auto view = Board.Units->GetView(type, EnemyMode::Default);
        view->SetPresenter(*Enemy);
        view->SetIndexPosition({0, 0});
        return view;
    }
    /// Writes the name down when the task has ended.
    Task<> Note(Task<> task, std::string name) {
        // The names stand in the order in which the tasks ended, not in which they were asked for.
        return Async([this, task, name]() -> Task<> {
            co_await task;
            Order += name + " ";
        });
    }
    Task<> Whole(PlayingAnimation animation) {
        // Waits twice: first until the gesture gets its turn, which may be after others in the
        // queue, and then until it is over.
        return Async([animation]() -> Task<> { co_await (co_await animation)->EndOfAnimation(); });
    }
    /// Without such a moment who waits for it goes on only when the gesture is over.
    bool Reaches(AnimationEventType moment, const PlayingAnimation& animation) {
        // Takes the result at once, so the gesture must already be playing and not waiting behind
        // another. Both waits begin before time moves. The gesture is then played to its end, so
        // the next one asked for finds the figure free.
        const auto playing = animation.GetResult();
        const Task<> reached = playing->WaitEvent(moment, {}), end = playing->EndOfAnimation();
        while (!reached.IsDone()) Board.Run(0.02f);
        const bool isInTime = !end.IsDone();
        while (!end.IsDone()) Board.Run(0.02f);
        return isInTime;
    }
    // Reads all texts of the interface, not those of one plate. For a single enemy this gives the
    // damage and then the health, as in "7 9 "; a plate left behind by somebody else would add its
    // numbers.
    std::string PlateText() {
        std::vector<platform::Text*> texts;
        Board.Program.Ui().Root().CollectInChildren(texts);
        std::string all;
        for (const auto* text : texts) all += text->GetText() + " ";
        return all;
    }

    UnitBoard Board;
    Ref<UnitBoard::Enemy> Enemy;
    std::vector<Ref<UnitBoard::Enemy>> Foes;   // where there are several
    std::string Order;
    std::vector<std::string> Errors;

private:
    // Comes last among the members, so it is the first to go and never writes into a list that is
    // already gone.
    ActionSubscription _listening = EngineLog::Listen([this](const EngineLog::Line& line) {
        if (line.Level != LogLevel::Log && line.Level != LogLevel::Warning) Errors.push_back(line.Message);
    });
};

}   // namespace

TEST_F(Units, actions_asked_for_in_one_frame_play_in_order_and_hits_join) {
    const auto view = Enter(EnemyType::SkeletonWarrior);
    const std::vector<Task<>> tasks = {Note(Whole(view->AttackAnimation({})), "attack"),
                                       Note(Whole(view->AttackAnimation({})), "attack"),
                                       Note(view->DamageAnimation({}), "hit"), Note(view->DamageAnimation({}), "hit"),
                                       Note(view->DeathAnimation({}, false), "death")};
    // Long enough for one attack and too short for two: the second has waited for the first,
    // though both were asked for in the same frame.
    Board.Run(1.6f);
    EXPECT_EQ(Order, "attack ");
    Board.Run(8);
    EXPECT_EQ(Order, "attack attack hit hit death ");
    // Death ends with the body sunk below the floor.
    EXPECT_LT(view->Position().y, -1);
    EXPECT_THAT(Errors, testing::IsEmpty());
}

TEST_F(Units, nobody_waits_for_a_moment_that_does_not_come) {
    const auto view = Enter(EnemyType::SkeletonWarrior);
    const auto attack = view->AttackAnimation({}).GetResult();
    const auto cast = attack->WaitEvent(AnimationEventType::Cast, {});
    // This attack has no such moment. The wait is open after one second, while the gesture still
    // plays, and ends together with the gesture, so whoever waits is not stuck.
    const auto never = attack->WaitEvent(AnimationEventType::CastEnd, {});
    Board.Run(1);
    EXPECT_TRUE(cast.IsDone());
    EXPECT_FALSE(never.IsDone());
    Board.Run(1);
    EXPECT_TRUE(never.IsDone());
    EXPECT_TRUE(attack->WaitEvent(AnimationEventType::Cast, {}).IsDone());   // long over

    // A gesture that no figure has: it is told, and the next action plays.
    const auto unknown = Whole(view->PlayAdditionalAnimationAsync(7, {}));
    EXPECT_TRUE(unknown.IsDone());
    // The number counts from 0 and the names of the states from 1, so 7 asks for Additional_8. The
    // task has ended without a frame being run, and the block after it shows that the queue is not
    // held up.
    EXPECT_THAT(Errors, testing::ElementsAre("Not found sounds", "Unknown state name: Additional_8"));
    const auto block = view->BlockAnimation(false, {});
    Board.Run(2);
    EXPECT_TRUE(block.IsDone());
}

TEST_F(Units, a_clip_tells_each_of_its_blows_and_then_its_end) {
    const auto attack = Enter(EnemyType::SkeletonWarrior)->AttackAnimation({}).GetResult();
    const Task<int> told = Async([attack]() -> Task<int> {
        int count = 0;
        // NextAsync answers true for a blow and false once the gesture is over, which ends the
        // loop. This clip strikes twice, so who waits for a single moment would miss the second
        // blow.
        auto blows = attack->GetEventEnumerable(AnimationEventType::Cast);
        while (co_await blows.NextAsync({})) ++count;
        co_return count;
    });
    Board.Run(2);
    ASSERT_TRUE(told.IsDone());
    EXPECT_EQ(told.GetResult(), 2);
}

TEST_F(Units, blows_land_in_the_middle_of_their_gestures) {
    using enum AnimationEventType;
    // Goes through all enemy types, so a new type whose clips lack the moment of the blow fails
    // here. Damage would then come only when the gesture has ended.
    for (const auto type : engine::EnumUtils::GetValues<EnemyType>()) {
        SCOPED_TRACE(EnumText(type));
        const auto foe = Enter(type);
        EXPECT_TRUE(Reaches(Cast, foe->AttackAnimation({})));
        EXPECT_TRUE(Reaches(Cast, foe->PlayAbility({})));
        foe->Dispose();
    }
    EXPECT_TRUE(Reaches(Damage, Enter(EnemyType::DemonGrunt)->PlayAdditionalAnimationAsync(0, {})));

    const auto hero = Board.Units->GetView(HeroLook{.HeroId = "Knight"});
    using Gesture = PlayingAnimation (IHeroAnimationsPresenter::*)();
    using Hero = IHeroAnimationsPresenter;
    // The gestures are asked of one and the same hero. That works because Reaches lets each one
    // finish before the next begins.
    for (const Gesture gesture :
         {&Hero::AttackAnimation, &Hero::MassiveAttackAnimation, &Hero::AttackCast2Animation, &Hero::SelfCastAnimation,
          &Hero::ThrowAnimation, &Hero::JumpAnimation, &Hero::KickAnimation, &Hero::StrongAttackAnimation,
          &Hero::MockeryAnimation, &Hero::ExileAnimation, &Hero::PrayAnimation, &Hero::BlockPoseTransitionAnimation}) {
        EXPECT_TRUE(Reaches(Cast, ((*hero).*gesture)()));
    }
}

TEST_F(Units, a_view_that_is_used_again_stands_acts_and_shows_its_own_numbers) {
    const auto first = Enter(EnemyType::SkeletonWarrior, 3);
    const auto firstEnemy = Enemy;
    Forget(first->DeathAnimation({}, false), "a death");
    Board.Run(0.5f);   // he is given back while he falls
    // Given back in the middle of his fall, and twice over. The second call must change nothing.
    first->Dispose();
    first->Dispose();

    const auto second = Enter(EnemyType::SkeletonArcher, 7);
    // An archer gets the very object that was the warrior, so whatever the warrior left behind
    // would show in the checks below.
    ASSERT_EQ(second, first);
    // The former enemy is still alive and changes. Had the view kept listening to him, the plate
    // would show 99 and not 7.
    firstEnemy->Hits.Set(99);
    firstEnemy->Health.InflictDamage(5);
    const auto attack = second->AttackAnimation({});
    // The attack begins at once: the unfinished death no longer stands in the queue before it. The
    // height of 0 further down shows that the sinking was undone as well.
    ASSERT_TRUE(attack.IsDone());
    const auto cast = attack.GetResult()->WaitEvent(AnimationEventType::Cast, {});
    EXPECT_FALSE(cast.IsDone());
    Board.Run(2);
    EXPECT_TRUE(cast.IsDone());
    EXPECT_EQ(second->Position().y, 0);
    EXPECT_EQ(PlateText(), "7 9 ");
    Enemy->Hits.Set(8);
    EXPECT_EQ(PlateText(), "8 9 ");
}

TEST_F(Units, a_view_that_gets_another_enemy_forgets_the_first) {
    const auto view = Enter(EnemyType::SkeletonWarrior, 3);
    const auto first = Enemy, second = New<UnitBoard::Enemy>(*Board.Time, 9, 7);
    // Here the view changes hands without being disposed in between, so SetPresenter itself has to
    // stop listening to the first enemy.
    view->SetPresenter(*second);
    first->Hits.Set(99);
    EXPECT_EQ(PlateText(), "7 9 ");
}

TEST_F(Units, what_breaks_flies_apart_and_is_whole_when_it_is_used_again) {
    const auto part = [](IEnemyView& view, const char* name) -> platform::SceneObject& {
        return *As<EnemyView>(&view)->Owner().Find(name);
    };
    // The second turn gets a bomb after one has already burst and been given back. The whole body
    // must be visible again and the pieces hidden.
    for (const char* turn : {"first", "second"}) {
        SCOPED_TRACE(turn);
        const auto bomb = Enter(EnemyType::Bomb, 3);
        platform::SceneObject &body = part(*bomb, "Model"), &piece = part(*bomb, "Piece1");
        EXPECT_TRUE(body.IsActive());
        EXPECT_FALSE(piece.IsActive());
        const glm::vec3 start = piece.Place().Position();
        const CompletionSource<> damageShown;
        // The effect is given an action and waits for its task too. After 2 seconds the pieces are
        // gone, yet the effect is still open, because the damage has not been reported as shown.
        const EffectAction attack = [&] { return damageShown.GetTask(); };
        const Task<> end = PlayOnce(bomb->PlayEffectAsync("destroy", {}, {{"attack", attack}}));
        Board.Run(0.6f);
        EXPECT_FALSE(body.IsActive());
        EXPECT_TRUE(piece.IsActive());
        Board.Run(1.4f);
        EXPECT_FALSE(end.IsDone());   // it lasts as long as its blast
        EXPECT_FALSE(piece.IsActive());
        const float flown = glm::distance(start, piece.Place().Position());
        EXPECT_TRUE(flown > 0.49f && flown < 1.41f) << flown;
        // A copy shares the state of the original, so completing the copy ends the task that the
        // effect waits for.
        CompletionSource<>(damageShown).TrySetResult();
        EXPECT_TRUE(end.IsDone());
        bomb->Dispose();
    }
}

// The effect is told the health that would be left, not the damage: 9 less 2 shows 7, and -2 shows
// a skull. The newest preview counts, so ending the older one changes nothing, and only when the
// last has ended does the real 9 come back.
TEST_F(Units, an_aimed_blow_shows_what_it_would_leave_until_the_player_aims_elsewhere) {
    const auto view = Enter(EnemyType::SkeletonWarrior, 3);
    Enemy->Hits.Set(3);
    const int health = Enemy->Health.CurrentHealth();
    const auto aimed = view->PlayEffectAsync("possible_hp", {}, {{"hp", health - 2}});
    EXPECT_EQ(PlateText(), "3 7 ");
    const auto more = view->PlayEffectAsync("possible_hp", {}, {{"hp", -2}});
    EXPECT_EQ(PlateText(), "3 <sprite name=skull> ");
    aimed->Dispose();
    EXPECT_EQ(PlateText(), "3 <sprite name=skull> ");
    more->Dispose();
    EXPECT_EQ(PlateText(), "3 9 ");
}

TEST_F(Units, plates_of_foes_behind_one_another_stay_apart) {
    Board.Program.Ui().SetScreen({1080, 2340});
    // A barrel and a chest are lower than who hides them, and a king is higher than everybody. The demon lord stands at
    // the edge, and his plate is broader than his tile.
    const std::vector<std::pair<EnemyType, GridPoint>> crowd = {
        {EnemyType::Barrel, {0, 2}},           {EnemyType::SkeletonArcher, {0, 1}},  {EnemyType::Chest, {2, 3}},
        {EnemyType::SkeletonWarrior, {-1, 1}}, {EnemyType::UndeadKing, {2.5f, .5f}}, {EnemyType::DemonImp, {3, 2}},
        {EnemyType::DemonLord, {-3, -2}}};
    std::vector<Ref<IEnemyView>> views;
    for (const auto& [type, place] : crowd) {
        views.push_back(Enter(type));
        views.back()->SetIndexPosition(place);
        // Enter keeps only the latest enemy, and the views before it still need theirs.
        Foes.push_back(Enemy);
    }
    Board.Run(0.1f);

    std::vector<BasicHealthBar*> plates;
    Board.Program.Ui().Root().CollectInChildren(plates);
    ASSERT_EQ(plates.size(), crowd.size());
    std::vector<platform::RectArea> areas;
    for (const auto* plate : plates) {
        const auto& body = *plate->Owner().Find("Body");
        const glm::vec2 scale = body.Place().LossyScale();   // near plates are larger
        // Takes 0.49 and not a half, so plates that merely touch count as apart: one 100 wide is
        // measured as 98.
        const glm::vec2 middle = body.Place().Position(), half = body.Rect()->Size() * scale * 0.49f;
        // Compares with the plates before it only, which covers each pair once. Two plates are
        // apart as soon as they are apart in one direction.
        for (const auto& other : areas) {
            const bool isApart = middle.x + half.x < other.Min.x || middle.x - half.x > other.Max.x ||
                                 middle.y + half.y < other.Min.y || middle.y - half.y > other.Max.y;
            EXPECT_TRUE(isApart) << "plate " << areas.size();
        }
        // Positions are measured from the middle of the screen, so 540 is the edge of a picture
        // 1080 wide.
        EXPECT_LE(std::abs(middle.x) + half.x, 540) << "plate " << areas.size();
        areas.push_back({middle - half, middle + half});
    }
    // The archer hides a barrel, and is read all the same.
    EXPECT_EQ(plates[1]->Owner().Find("Body")->Get<platform::CanvasGroup>()->Alpha(), 1);
}

TEST_F(Units, the_number_of_a_blow_stays_in_the_picture_over_a_king_before_the_wall) {
    Board.Program.Ui().SetScreen({1080, 1920});
    const auto king = Enter(EnemyType::UndeadKing);
    king->SetIndexPosition({0, 3.5f});
    const Task<> number = king->TryPlayDamageEffect(14, {});
    Board.Run(0.6f);
    std::vector<platform::Text*> texts;
    Board.Program.Ui().Root().CollectInChildren(texts);
    const auto shown = std::ranges::find(texts, "-14", &platform::Text::GetText);
    ASSERT_NE(shown, texts.end());
    // The top edge is at 960, half of 1920. The text's place must stay at least 35 below it, and
    // after the king has moved at least 70 from the right edge at 540, so that the digits around
    // it are not cut off.
    EXPECT_LT((*shown)->Owner().Place().Position().y, 960 - 35);
    king->SetIndexPosition({3, -4});   // beside the wall
    Board.Run(0.1f);
    EXPECT_LT((*shown)->Owner().Place().Position().x, 540 - 70);
}

TEST_F(Units, the_number_of_a_deadly_blow_is_seen_to_its_end_where_the_body_was) {
    Board.Time->Scale = 3;   // as battles are played
    const auto foe = Enter(EnemyType::SkeletonWarrior);
    const Task<> number = foe->TryPlayDamageEffect(9, {}), death = foe->DeathAnimation({}, false);
    const auto height = [&] {
        std::vector<platform::Text*> texts;
        Board.Program.Ui().Root().CollectInChildren(texts);
        const auto shown = std::ranges::find(texts, "-9", &platform::Text::GetText);
        // A number that is no longer there counts as very low. One that vanished together with the
        // body would thus fail the check that it has risen since the beginning.
        return shown == texts.end() ? -1000 : (*shown)->Owner().Place().Position().y;
    };
    Board.Run(0.1f);
    const float begins = height();
    Board.Run(0.6f);
    EXPECT_TRUE(death.IsDone());
    // The view is given back while its number is still on the way up. The number has to go on
    // without it, and is gone shortly afterwards.
    foe->Dispose();
    EXPECT_GT(height(), begins);
    Board.Run(0.2f);
    EXPECT_EQ(height(), -1000);
}

TEST_F(Units, nobody_enters_when_the_battle_is_over) {
    Board.Units->Dispose();
    // A disposed store refuses with an exception, for enemies and obstacles alike, and does not
    // hand out a view that nobody would clear away.
    EXPECT_THROW(Board.Units->GetView(EnemyType::Bomb, EnemyMode::Default), std::logic_error);
    EXPECT_THROW(Board.Units->GetView(ObstacleSpawnInfo{.ObstacleType = ObstacleType::Wall}), std::logic_error);
}

TEST_F(Units, a_fireball_may_land_after_the_battle) {
    // The test keeps no hold on the mage, only on the flight. Views and sounds go while the ball
    // is in the air, and the task must still come to its end.
    const auto flight = Board.Units->GetView(HeroLook{.HeroId = "Mage"})->ShootFireballAsync({0, 0, 5});
    Board.Units->Dispose();
    Board.Sounds = nullptr;
    Board.Run(2);
    EXPECT_TRUE(flight.IsDone());
}

TEST(UnitLooks, a_dungeon_s_own_look_goes_first_also_for_elites) {
    const TestContent content;
    content.Write("config/EnemyViews.json", R"([
        {"Type": "Bomb", "Figure": "usual"}, {"Type": "Bomb", "EnemyMode": "Elite", "Figure": "usual elite"},
        {"Type": "Bomb", "Dungeon": "Mine", "Figure": "miner's"}])");
    const UnitLooks looks(content.Paths());
    Random chance(1);
    EXPECT_EQ(looks.Enemy(EnemyType::Bomb, EnemyMode::Elite, "", chance).Figure, "usual elite");
    // Both the elite entry and the Mine entry fit an elite bomb in the Mine, and the dungeon wins
    // over the mode. Forge has no entry, so the bomb there falls back to the usual look.
    EXPECT_EQ(looks.Enemy(EnemyType::Bomb, EnemyMode::Elite, "Mine", chance).Figure, "miner's");
    EXPECT_EQ(looks.Enemy(EnemyType::Bomb, EnemyMode::Default, "Forge", chance).Figure, "usual");
}

TEST_F(Units, every_kind_can_enter_act_and_leave) {
    for (const auto type : engine::EnumUtils::GetValues<EnemyType>()) {
        for (const EnemyMode mode : {EnemyMode::Default, EnemyMode::Elite}) {
            SCOPED_TRACE(EnumText(type));
            const auto enemy = New<UnitBoard::Enemy>(*Board.Time, 9, 1);
            const auto view = Board.Units->GetView(type, mode);
            // The scene without pictures must give the same size, or units would take up other
            // tiles there than in the battle that is seen.
            EXPECT_EQ(view->Size(), StillScene().GetView(type, mode)->Size());
            view->SetPresenter(*enemy);
            // All are asked for in one frame and have to get through the queue. One gesture that
            // never ends would hold up those behind it and leave the whole unfinished.
            const auto whole =
                WhenAll(view->SpawnAnimationAsync({}), Whole(view->AttackAnimation({})), Whole(view->PlayAbility({})),
                        view->DamageAnimation({}), view->DeathAnimation({}, false));
            Board.Run(20, 0.1f);
            EXPECT_TRUE(whole.IsDone());
            view->Dispose();
        }
    }
    for (const auto type : engine::EnumUtils::GetValues<ObstacleType>()) {
        SCOPED_TRACE(EnumText(type));
        const auto view = Board.Units->GetView(ObstacleSpawnInfo{.ObstacleType = type});
        const auto entered = view->PlayEntryEffectAsync({});
        Board.Run(2, 0.1f);
        EXPECT_TRUE(entered.IsDone());
        view->Dispose();
        // The view has been disposed already; destroying it afterwards must be allowed.
        Board.Units->DestroyView(*view);
    }
    // A missing sound or state is only logged and stops nothing, so without this check a gap in
    // some type's content would go unnoticed.
    EXPECT_THAT(Errors, testing::IsEmpty());
}

TEST_F(Units, spikes_stand_before_they_go_down) {
    const auto trap = Board.Units->GetView(ObstacleSpawnInfo{.ObstacleType = ObstacleType::Trap});
    const auto* figure = dynamic_cast<ObstacleView&>(*trap).Owner().Find("Model")->Get<platform::FigureAnimator>();
    // The last column of a joint's matrix holds its place, so this is the height of the second
    // joint. It is up after 0.24 seconds and back where it began after 0.54.
    const auto height = [&] { return figure->Joints()[1][3].y; };
    const float begins = height();
    const auto entered = trap->PlayEntryEffectAsync({});
    Board.Run(0.24f);
    EXPECT_GT(height(), begins + 0.1f);
    Board.Run(0.3f);
    EXPECT_TRUE(entered.IsDone());
    EXPECT_FLOAT_EQ(height(), begins);
}

TEST_F(Units, a_hero_comes_fights_in_both_poses_and_goes) {
    for (const char* hero : {"Knight", "Angel", "Mage"}) {
        SCOPED_TRACE(hero);
        const auto view = Board.Units->GetView(HeroLook{.HeroId = hero});
        auto coming = view->PlaySpawn({.Z = 0, .X = 0}, {});
        Board.Run(3);
        EXPECT_TRUE(coming.IsDone());
        for (const FightPose pose : {FightPose::Defence, FightPose::Default}) {
            const auto strike = Whole(view->AttackAnimation());
            // The change of pose must not cut off the blow asked for just before, nor let it count
            // as done: the strike is still open here and ends in its own time.
            view->SetFightPose(pose).GetResult();   // in the frame that asked for the blow
            EXPECT_FALSE(strike.IsDone());
            Board.Run(2);
            EXPECT_TRUE(strike.IsDone());
        }
        view->LookAt(TilePosition{.Z = 2, .X = 2}, false);   // as far to one side as to the other
        // From 0 0 to 2 2 he looks exactly between two sides, and the tie has to go to the side of
        // growing Z.
        view->AlignToClosestSide();
        EXPECT_GT(view->Forward().z, 0.9f);
        const auto going = view->CompleteBattle(LevelResult::Win, {});
        Board.Run(5);
        EXPECT_TRUE(going.IsDone());
    }
    EXPECT_THAT(Errors, testing::IsEmpty());
}
