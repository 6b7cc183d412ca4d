/*
 * Plays the views of enemies, obstacles and heroes on a UnitBoard, whose time moves only when a
 * test runs it. A test takes a view from the board, gives an enemy its presenter, asks for actions
 * and then checks which tasks have ended after a stretch of time. Actions asked of one view are
 * queued, so the moment at which a task ends shows its place in that queue. A listener on the
 * engine log gathers errors meanwhile, because a missing sound or animation state is logged there
 * and does not reach the test as an exception.
 */
#include "UnitBoard.h"
#include "base/EngineLog.h"
#include "platform/animator/FigureAnimator.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"

using namespace battle;

namespace {

class Units : public testing::Test {
protected:
    // The listener writes into this fixture, so it has to go before the members do; otherwise a
    // later log line would reach a dead object.
    ~Units() override { EngineLog::Unlisten(_listening); }

    /// With 9 health, and hits with `damage`.
    Ref<IEnemyView> Enter(EnemyType type, int damage = 3) {
        // A second call replaces Enemy. A test that still needs the earlier one must keep its own
        // Ref, as the test of reused views does.
        Enemy = New<UnitBoard::Enemy>(*Board.Time, 9, damage);
        const auto view = Board.Units->GetView(type, EnemyMode::Default);
        view->SetPresenter(*Enemy);
        view->SetIndexPosition({0, 0});
        return view;
    }
    /// Writes the name down when the task has ended.
    Task<> Note(Task<> task, std::string name) {
        // Task and name are captured by value because the coroutine may go on long after Note has
        // returned.
        return Async([this, task, name]() -> Task<> {
            co_await task;
            Order += name + " ";
        });
    }
    // Two waits in a row: the first yields the animation once its turn has come, the second lasts
    // until that animation is over.
    Task<> Whole(PlayingAnimation animation) {
        return Async([animation]() -> Task<> { co_await (co_await animation)->EndOfAnimation(); });
    }
    // Each text below the root adds its content and a space, so a single plate with 7 reads "7 "
    // and a plate left over from an earlier owner would show up as a second number.
    std::string PlateText() {
        std::vector<platform::Text*> texts;
        Board.Program.Ui().Root().CollectInChildren(texts);
        std::string all;
        for (const auto* text : texts) all += text->GetText() + " ";
        return all;
    }

    UnitBoard Board;
    Ref<UnitBoard::Enemy> Enemy;
    std::string Order;
    std::vector<std::string> Errors;

private:
    // Declared last, so Errors already exists when the first line can arrive. Plain messages and
    // warnings are passed over; lines of the other levels are kept.
    int _listening = EngineLog::Listen([this](const EngineLog::Line& line) {
        if (line.Level != LogLevel::Log && line.Level != LogLevel::Warning) Errors.push_back(line.Message);
    });
};

}   // namespace

TEST_F(Units, actions_asked_for_in_one_frame_play_in_order_and_hits_join) {
    const auto view = Enter(EnemyType::SkeletonWarrior);
    // A braced list is evaluated from left to right, which fixes the order of the requests. With
    // function arguments that order would be open.
    const std::vector<Task<>> tasks = {Note(Whole(view->AttackAnimation({})), "attack"),
                                       Note(Whole(view->AttackAnimation({})), "attack"),
                                       Note(view->DamageAnimation({}), "hit"), Note(view->DamageAnimation({}), "hit"),
                                       Note(view->DeathAnimation({}, false), "death")};
    Board.Run(1.6f);
    EXPECT_EQ(Order, "attack ");
    Board.Run(8);
    EXPECT_EQ(Order, "attack attack hit hit death ");
    // The body has sunk below the floor by the time the death has ended.
    EXPECT_LT(view->Position().y, -1);
    EXPECT_THAT(Errors, testing::IsEmpty());
}

TEST_F(Units, nobody_waits_for_a_moment_that_does_not_come) {
    const auto view = Enter(EnemyType::SkeletonWarrior);
    // With nothing queued before it, the attack has to be there without a single frame having run.
    const auto attack = view->AttackAnimation({}).GetResult();
    const auto cast = attack->WaitEvent(AnimationEventType::Cast, {});
    // This attack has no such moment. The wait ends with the animation instead: still open after 1
    // second, over after 2.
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
    EXPECT_THAT(Errors, testing::ElementsAre("Not found sounds", "Unknown state name: Additional_8"));
    // The gesture numbered 7 was looked up as Additional_8, one higher, and failed. The block that
    // follows proves that a failed action does not hold up the queue.
    const auto block = view->BlockAnimation(false, {});
    Board.Run(2);
    EXPECT_TRUE(block.IsDone());
}

TEST_F(Units, a_view_that_is_used_again_stands_acts_and_shows_its_own_numbers) {
    const auto first = Enter(EnemyType::SkeletonWarrior, 3);
    const auto firstEnemy = Enemy;
    Forget(first->DeathAnimation({}, false), "a death");
    Board.Run(0.5f);   // he is given back while he falls
    // Disposing twice must count once; the view goes back in the middle of its fall, with the
    // death task unfinished.
    first->Dispose();
    first->Dispose();

    const auto second = Enter(EnemyType::SkeletonArcher, 7);
    ASSERT_EQ(second, first);
    // The earlier enemy changes after its view has passed to another. The plate has to keep
    // showing the 7 of the new one, so the old subscriptions must be gone.
    firstEnemy->Hits.Set(99);
    firstEnemy->Health.InflictDamage(5);
    const auto attack = second->AttackAnimation({});
    ASSERT_TRUE(attack.IsDone());
    const auto cast = attack.GetResult()->WaitEvent(AnimationEventType::Cast, {});
    EXPECT_FALSE(cast.IsDone());
    Board.Run(2);
    EXPECT_TRUE(cast.IsDone());
    // The fall that was cut short has left no trace in the height.
    EXPECT_EQ(second->Position().y, 0);
    EXPECT_EQ(PlateText(), "7 ");
    Enemy->Hits.Set(8);
    EXPECT_EQ(PlateText(), "8 ");
}

TEST_F(Units, every_kind_can_enter_act_and_leave) {
    // Kinds are walked by number up to the last one named here, so a kind added behind
    // SkeletonArcherFire is not covered until this bound moves.
    for (int type = 0; type <= static_cast<int>(EnemyType::SkeletonArcherFire); ++type) {
        for (const EnemyMode mode : {EnemyMode::Default, EnemyMode::Elite}) {
            SCOPED_TRACE(type);
            const auto enemy = New<UnitBoard::Enemy>(*Board.Time, 9, 1);
            const auto view = Board.Units->GetView(static_cast<EnemyType>(type), mode);
            view->SetPresenter(*enemy);
            const auto whole =
                WhenAll(view->SpawnAnimationAsync({}), Whole(view->AttackAnimation({})), Whole(view->PlayAbility({})),
                        view->DamageAnimation({}), view->DeathAnimation({}, false));
            Board.Run(14, 0.1f);
            EXPECT_TRUE(whole.IsDone());
            view->Dispose();
        }
    }
    // Starts at 1, which leaves out the obstacle type with the value zero.
    for (int type = 1; type <= static_cast<int>(ObstacleType::FireDragon); ++type) {
        SCOPED_TRACE(type);
        const auto view = Board.Units->GetView(ObstacleSpawnInfo{.ObstacleType = static_cast<ObstacleType>(type)});
        const auto entered = view->PlayEntryEffectAsync({});
        Board.Run(2, 0.1f);
        EXPECT_TRUE(entered.IsDone());
        view->Dispose();
        Board.Units->DestroyView(*view);
    }
    EXPECT_THAT(Errors, testing::IsEmpty());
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
            // The change of pose must finish at once, though the blow is still to be played, and
            // must not cut that blow short.
            view->SetFightPose(pose).GetResult();   // in the frame that asked for the blow
            EXPECT_FALSE(strike.IsDone());
            Board.Run(2);
            EXPECT_TRUE(strike.IsDone());
        }
        const auto going = view->CompleteBattle(LevelResult::Win, {});
        Board.Run(5);
        EXPECT_TRUE(going.IsDone());
    }
    EXPECT_THAT(Errors, testing::IsEmpty());
}
