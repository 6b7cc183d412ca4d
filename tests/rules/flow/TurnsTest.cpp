/*
 * Checks the order of turns, what becomes of a step that throws, and how battle time behaves in a
 * pause. Turns are driven by ending them by hand: the end of the running turn starts the next, and
 * the start events tell which one came. The time tests run frames by hand, so speeds and pauses
 * have exact results.
 */
#include "base/log/EngineLog.h"
#include "rules/flow/BattleTimeService.h"
#include "rules/run/BattleRun.h"
#include "rules/turns/PlayStep.h"
#include "rules/turns/TurnController.h"

namespace battle {
namespace {

TEST(Turns, follow_each_other_in_rounds_until_the_battle_ends) {
    const auto turns = New<TurnController>();
    std::string started;
    std::vector<Subscription> subscriptions;
    for (Turn* turn : {&turns->HeroTurn(), &turns->EnemyTurn(), &turns->ObstacleTurn()}) {
        // The hero's turn is already running when this subscribes, so "Hero0" is missing from the
        // expected text. His first start to be heard is that of round 1.
        subscriptions.push_back(turn->StartOfTurnEvent().Subscribe(
            [&](Turn& t) { started += t.TurnId() + std::to_string(t.RoundNumber()) + " "; }));
    }
    turns->EnemyTurn().EndTurn();   // not its turn
    turns->HeroTurn().EndTurn();
    turns->HeroTurn().EndTurn();   // a second tap on the button
    turns->EnemyTurn().EndTurn();
    turns->ObstacleTurn().EndTurn();
    turns->HeroTurn().EndTurn();
    // From here on the end of a turn starts nothing: the enemy's end adds no "Obstacle1".
    turns->OnGameEnded();
    turns->EnemyTurn().EndTurn();
    EXPECT_EQ(started, "Enemy0 Obstacle0 Hero1 Enemy1 ");
}

// A new side takes its place behind the obstacles, and the hero's next round waits for it too.
// Once the turns are cleared, the hero's end no longer leads to the enemy, whose round stays 0.
TEST(Turns, of_another_side_come_behind_the_others) {
    const auto turns = New<TurnController>();
    const auto allies = turns->CreateTurn("Allies");
    turns->HeroTurn().EndTurn();
    turns->EnemyTurn().EndTurn();
    int started = 0;
    const auto start = allies->StartOfTurnEvent().Subscribe([&](Turn&) { ++started; });
    turns->ObstacleTurn().EndTurn();
    allies->EndTurn();
    EXPECT_EQ(started, 1);
    EXPECT_EQ(turns->HeroTurn().RoundNumber(), 1);
    turns->ClearTurns();
    turns->HeroTurn().EndTurn();
    EXPECT_EQ(turns->EnemyTurn().RoundNumber(), 0);
}

TEST(Turns, go_on_after_a_step_that_fails_and_so_does_the_game) {
    std::string log;
    EngineLog::SetOutput(
        [&](const EngineLog::Line& line) { log += std::string(NameOf(line.Level)) + ": " + line.Message; });
    const auto fail = []() -> Task<> { throw std::runtime_error("The sword is lost."); };
    // The exception becomes the answer false and a line in the log; it does not reach the caller.
    EXPECT_FALSE(PlayStep(fail, {}, "a blow").GetResult());
    // The output holds log by reference, so it has to be taken off before log goes.
    EngineLog::SetOutput({});
    EXPECT_TRUE(log.starts_with("Error: a blow: The sword is lost."))
        << log;   // an exception in the log would end the game
}

TEST(BattleTime, a_movement_that_starts_in_a_pause_gets_its_speed_when_the_battle_goes_on) {
    FrameLoop frames;
    const auto battle = New<BattleModel>();
    battle->Settings.DefaultBattleSpeed = 2;
    const auto time = New<BattleTimeService>(frames, *battle);
    frames.RunFrame(0.25f);
    frames.RunFrame(0.25f);
    // The frame's 0.25 at battle speed 2.
    EXPECT_FLOAT_EQ(time->DeltaTime(), 0.5f);
    EXPECT_FLOAT_EQ(time->FixedDeltaTime(), 2 * Frames::kFixedStep);
    EXPECT_EQ(time->RunningTimeScaleAsync({}).GetResult(), 2);

    time->Pause();
    EXPECT_EQ(time->DeltaTime(), 0);
    // Asked in the pause, it has no speed to give yet and waits. The second Pause neither answers
    // it nor asks for a second Resume: one Resume brings the new 1.5, not the old 2.
    const Task<float> scale = time->RunningTimeScaleAsync({});
    time->Pause();
    EXPECT_FALSE(scale.IsDone());
    time->Resume(1.5f);
    ASSERT_TRUE(scale.IsDone());
    EXPECT_EQ(scale.GetResult(), 1.5f);
}

}   // namespace
}   // namespace battle
