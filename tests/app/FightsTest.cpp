/*
 * Plays whole battles on small rooms drawn as text and checks how they end. A test first sets up
 * the run (health, deck, statuses, stage), then has Play fight the room with a given kind of
 * player and looks at the BattleResult. Tests that must act in the middle call Begin and step
 * fights.Loop themselves, and those that need their own services fill the battle's container
 * between NewServices and Start. The local stages, heroes and observers replace one part of a
 * battle, so they have to be registered before it starts.
 */
#include "Fights.h"
#include "base/Json.h"
#include "careful/Careful.h"
#include "careful/Marks.h"
#include "rules/CardType.h"
#include "rules/flow/LevelBalanceService.h"
#include "rules/input/AutoBattle.h"
#include "rules/records/ActionPoints.h"
#include "rules/records/Attack.h"
#include "rules/records/Choices.h"
#include "rules/records/Defence.h"
#include "rules/records/Units.h"
#include "rules/still/StillScene.h"
#include "rules/view/IPlayerMarkersPresenter.h"

using namespace battle;

namespace {

// The last string is the row Z = 0 and the first character of a string is X = 0, so the hero H
// stands at X = 3, Z = 1. Five enemies face him.
const std::vector<std::string_view> kRoom = {"a..w..a",   //
                                             ".......",   //
                                             "..w.w..",   //
                                             ".......",   //
                                             ".#...#.",   //
                                             ".......",   //
                                             ".......",   //
                                             "...H...",   //
                                             "......."};

}   // namespace

// The same room is played twice, and only the second argument of Room makes it too hard. An exit
// is not a win either, so the lost battle is also checked for IsExit and for a hero with no health
// left.
TEST(Fights, a_hero_beats_a_room_of_warriors_and_archers_and_loses_to_stronger_ones) {
    Fights fights;
    const BattleResult won = fights.Play<Fighter>(Fights::Room(kRoom));
    EXPECT_TRUE(won.Win);
    EXPECT_GT(won.CurrentHp, 0);
    EXPECT_GT(won.LevelRewards.Soft(), 0);
    const BattleResult lost = fights.Play<Fighter>(Fights::Room(kRoom, 20));
    EXPECT_FALSE(lost.Win || lost.IsExit);
    EXPECT_EQ(lost.CurrentHp, 0);
}

/// How hard they are with the decks that come there is the business of tools/balance.
TEST(Fights, each_room_of_the_game_can_be_won_by_a_strong_hero) {
    Fights fights(1, New<MarkedStage>());
    // Both values are set, or the hero would start with more or less health than his maximum.
    fights.Run->Hero->CurrentHp = fights.Run->Hero->MaxHp = 2000;
    // The rooms are taken by reference, so that the levels written below are in the very template
    // that Play gets.
    for (auto& room : fights.Services->Get<engine::IJsonSettingLoader>().GetData<LevelTemplate>()) {
        if (room.SpawnInfos.empty()) continue;   // its enemies are drawn
        // Pointers, because a list of the vectors themselves would hold copies and the new levels
        // would be lost.
        for (auto* list : {&room.SpawnInfos, &room.SpecialObjectSpawns}) {
            for (auto& spawn : *list) spawn.Level = 1;
        }
        for (auto& obstacle : room.ObstaclesSpawns) obstacle.Level = 1;
        // The id is printed on failure, as one test goes through all the rooms.
        EXPECT_TRUE(fights.Play<Careful>(room).Win) << room.Id;
    }
}

TEST(Fights, know_how_hard_their_enemies_hit) {
    // The check sits in a player because his Act is called while the battle runs, when its enemies
    // and services can be asked. He surrenders at once, so the fight is over after the comparison
    // and counts as not won.
    struct Asks : Player {
        using Player::Player;
        Task<bool> Act(CancellationToken) override {
            const auto damage = Services.Make<LevelBalanceService>()->GetLevelDamage();
            for (const auto& enemy : Services.Get<EnemyLifecycleController>().Enemies())
                EXPECT_EQ(enemy->Damage().Value(), damage);
            Services.Get<BattleGameplay>().Surrender();
            co_return false;
        }
    };
    Fights fights;
    EXPECT_FALSE(fights.Play<Asks>(Fights::Room({"w", ".", "H"}, 1)).Win);
}

TEST(Fights, nobody_stuns_a_hero_for_ever_whom_he_cannot_reach) {
    // He does nothing but count the calls of Act and gives up on the third. If stuns kept him from
    // acting, the count would stay below 3 and the surrender would not come.
    struct Hider : Player {
        using Player::Player;
        Task<bool> Act(CancellationToken) override {
            if (++Turns == 3) Services.Get<BattleGameplay>().Surrender();
            // No coroutine is needed here: the answer is known, so a finished task is returned.
            return Task<bool>::FromResult(false);
        }
        int Turns = 0;
    };
    Fights fights;
    // The # tiles close off the top left corner, 3 by 2 tiles with the hero in it, while M stands
    // outside.
    EXPECT_FALSE(fights.Play<Hider>(Fights::Room({"H..#..", "...#..", "####..", "####..", "....M.", "......"})).Win);
}

// Units die inside their own routines, and a battle ends inside those of its units.

TEST(Fights, the_last_enemy_may_die_in_its_own_turn) {
    Fights fights;
    // The column is one tile wide, so the enemy's way to the hero leads over the mine *. It dies
    // while its own routine moves it, and this death must also end the battle.
    EXPECT_TRUE(fights.Play<Waiter>(Fights::Room({"t#", "*#", ".#", "H#"})).Win);
    // The others go on when it is not the last.
    const BattleResult lost = fights.Play<Waiter>(Fights::Room({"t#w", "*#.", ".#.", "H.."}));
    // Here w has an open way on the right. The first death must not stop the enemies' turn, or
    // nobody would come to beat the waiting hero.
    EXPECT_FALSE(lost.Win);
    // Losing does not wipe out the reward: one enemy fell to the mine before the hero did.
    EXPECT_GT(lost.LevelRewards.Soft(), 0);
}

TEST(Fights, a_hero_who_is_pushed_onto_a_mine_dies_before_it_goes_off) {
    Fights fights;
    // With one point left the blow that pushes him is already deadly, so he arrives dead on the
    // mine behind him.
    fights.Run->Hero->CurrentHp = 1;
    const auto room = Fights::Room({"f#", "H#", "*#", ".#"});
    EXPECT_FALSE(fights.Play<Waiter>(room).Win);

    int offers = 0;
    std::vector<int> healthAtOffer;
    // The callback notes the health at each offer and accepts only the first: ++offers == 1 is
    // true once, and later deaths are final. It looks up the hero when it is called, since the
    // battle does not exist yet when it is set.
    fights.Stage->Resurrection = [&] {
        healthAtOffer.push_back(fights.Battle->Get<HeroPresenter>().CurrentHp());
        return ResurrectionAnswer{.Success = ++offers == 1};
    };
    EXPECT_FALSE(fights.Play<Waiter>(room).Win);   // he rose, was hurt by the mine, and was beaten in the end
    // Two entries mean one offer for each death. If the mine also went off under the dead hero,
    // one fall could ask twice; if the offer came too early, the health would not be 0.
    EXPECT_EQ(healthAtOffer, (std::vector{0, 0}));
}

TEST(Fights, save_a_death_before_the_offer_and_a_revival_at_once) {
    // Writes down the hero's health at each save, so that the order of saves and revivals can be
    // read from the numbers. It keeps a reference to the battle's container and must not be asked
    // to save after that is gone.
    struct Saves final : public virtual IBattleObserver {
        explicit Saves(Container& battle) : Battle(battle) {}
        Task<> BeforeBattleFinish(BattleResult) override { return Task<>::Done(); }
        void Resurrect(bool) override {}
        void SaveProgress() override { Health.push_back(Battle.Get<HeroPresenter>().CurrentHp()); }
        void LevelComplete(const BattleResult&) override {}
        Container& Battle;
        std::vector<int> Health;
    };
    Fights fights;
    fights.Run->Hero->CurrentHp = 1;
    // The battle is put together by hand: the level has to be in the run before NewServices, and
    // the observer in the container before Start, or the first saves could pass unheard.
    fights.Run->Battle->Level = Fights::Room({"t", "H"});
    fights.Battle = fights.Run->NewServices();
    const auto saves = New<Saves>(*fights.Battle);
    fights.Battle->Instance<Saves, IBattleObserver>(saves);
    int offers = 0;
    fights.Stage->Resurrection = [&] { return ResurrectionAnswer{.Success = ++offers == 1}; };
    fights.Start<Waiter>();
    EXPECT_FALSE(fights.Finish().Win);
    // The first 0 is saved before the first offer, the full health right after the revival, and
    // the last 0 before the second offer, which is refused.
    EXPECT_EQ(saves->Health, (std::vector{0, fights.Run->Hero->MaxHp, 0}));
}

TEST(Fights, in_the_tower_are_lost_with_their_last_turn) {
    // One object plays both parts: it is told of each turn's end and is asked how many are left.
    // Registered as two objects, the one that is asked would stay at 3.
    struct ThreeTurns final : public virtual ITurnLimit, public virtual IBattleProgressReceiver {
        int TurnsLeft() const override { return Left; }
        void OnTurnEnd() override { --Left; }
        int Left = 3;
    };
    Fights fights;
    // The # between them keeps the two apart, so that the limit decides and not a blow.
    fights.Run->Battle->Level = Fights::Room({"t#H"});
    fights.Battle = fights.Run->NewServices();
    const auto limit = New<ThreeTurns>();
    fights.Battle->Instance<ThreeTurns, ITurnLimit, IBattleProgressReceiver>(limit);
    fights.Battle->Single<EndlessLevelRule, ILevelRule>();
    fights.Start<Waiter>();
    EXPECT_FALSE(fights.Finish().Win);
    // From 3 down to 0: the battle ends with the third turn, and no further turn end is counted,
    // which would give -1.
    EXPECT_EQ(limit->Left, 0);
}

TEST(Fights, begin_with_the_offer_to_a_hero_who_comes_in_dead) {
    for (const bool rises : {false, true}) {
        Fights fights;
        // The flag and the health of 0 go together: he enters the room dead and must be asked
        // before he can play.
        fights.Run->Battle->NeedResurrect = true;
        fights.Run->Hero->CurrentHp = 0;
        fights.Stage->Resurrection = [&] { return ResurrectionAnswer{.Success = rises}; };
        // The answer alone decides: refused, the battle is lost at once; accepted, he rises and
        // beats the single enemy.
        EXPECT_EQ(fights.Play<Fighter>(Fights::Room({"t", ".", "H"})).Win, rises);
    }
}

TEST(Fights, hero_and_last_enemy_may_die_in_one_action) {
    for (const bool revived : {false, true}) {
        SCOPED_TRACE(revived);
        Fights fights;
        // A deck of nothing but grenades, thrown at an enemy on the next tile by a hero with one
        // health point, kills both in one action.
        fights.Run->SetDeck(std::vector(4, CardType::Grenade));
        fights.Run->Hero->CurrentHp = 1;
        int offers = 0;
        fights.Stage->Resurrection = [&] {
            ++offers;
            return ResurrectionAnswer{.Success = revived};
        };
        const BattleResult result = fights.Play<Desperado>(Fights::Room({"...", ".t.", ".H."}));
        // No enemy is left when the offer is made, so a revived hero has won and a refused one has
        // lost. Neither death may hide the other.
        EXPECT_EQ(result.Win, revived);
        EXPECT_EQ(offers, 1);
    }
}

namespace {

/// A run that goes on to the next room inside the end of the last one.
Task<int> FightInARow(Fights& fights, int count) {
    // Awaiting Result resumes this coroutine from within the completion of the battle, so the next
    // Begin runs while the last one is still finishing. Begin has to come before the await, which
    // then takes the Result of the new battle. The Fights object is held by reference and must
    // outlive the task.
    int won = 0;
    for (int i = 0; i < count; ++i) {
        fights.Begin<Fighter>(Fights::Room(kRoom));
        won += (co_await fights.Result).Win;
    }
    co_return won;
}

}   // namespace

TEST(Fights, the_next_one_may_begin_inside_the_end_of_the_last) {
    Fights fights;
    const Task<int> run = FightInARow(fights, 3);
    // The limit of 600 frames turns a battle that hangs into a failed assertion instead of an
    // endless test.
    for (int frame = 0; frame < 600 && !run.IsDone(); ++frame) fights.Loop.RunFrame(1);
    ASSERT_TRUE(run.IsDone());
    EXPECT_EQ(run.GetResult(), 3);
}

TEST(Fights, only_the_first_end_counts) {
    Fights fights;
    fights.Begin<Waiter>(Fights::Room(kRoom));
    // A few frames let the battle get under way before it is ended.
    for (int i = 0; i < 5; ++i) fights.Loop.RunFrame(1);
    auto& battle = fights.Battle->Get<BattleGameplay>();
    // Both ends are called without a frame between them. Result must be done right after that and
    // still say exit, which the later surrender may not overwrite.
    battle.Exit();
    battle.Surrender();
    ASSERT_TRUE(fights.Result.IsDone());
    EXPECT_TRUE(fights.Result.GetResult().IsExit);
}

namespace {

// Neither method is a coroutine, so the exception leaves the call itself and not the returned
// task. The battle has to catch both around the call.
class BrokenTutorial final : public TutorialController {
    Task<> BeforeTurnStartAsync() override { throw std::runtime_error("the message is missing"); }
    Task<> EndTurnAsync() override { throw std::runtime_error("the hint is missing"); }
};

}   // namespace

TEST(Fights, go_on_when_something_fails_around_the_heros_turn) {
    Fights fights;
    fights.Tutorial = New<BrokenTutorial>();
    EXPECT_FALSE(fights.Play<Waiter>(Fights::Room({"t", ".", "H"})).Win);
    // The failure must not be swallowed either: the battle goes on to its end, and the errors are
    // kept.
    EXPECT_FALSE(fights.Errors.empty());
}

namespace {

/// Nothing is seen but the hero, as the test wants him.
class HeroStage : public StillStage {
public:
    // Takes a function instead of a finished view, so that each request for the hero's view can
    // make a new one.
    explicit HeroStage(std::function<Ref<IHeroView>()> hero) : _hero(std::move(hero)) {}

protected:
    void Prepare(Container& battle, engine::PrecedentContext& context) override {
        // The base prepares the battle first, and the scene is registered after it. The scene gets
        // a copy of the function, so the stage can prepare further battles.
        StillStage::Prepare(battle, context);
        battle.Instance<IBattleScene>(New<Scene>(_hero));
    }

private:
    struct Scene final : public StillScene {
        explicit Scene(std::function<Ref<IHeroView>()> hero) : Hero(std::move(hero)) {}
        Ref<IHeroView> GetView(const HeroLook&) override { return Hero(); }
        std::function<Ref<IHeroView>()> Hero;
    };
    std::function<Ref<IHeroView>()> _hero;
};

/// His clips are missing.
struct BrokenHero final : public StillHeroView {
    // As these are plain functions, they throw when called, before there is any task to await.
    Task<> DamageAnimation(CancellationToken) override { throw std::runtime_error("no clip for a hit"); }
    Task<> DeathAnimation() override { throw std::runtime_error("no clip for a death"); }
    Task<> ResurrectAsync() override { throw std::runtime_error("no clip for a resurrection"); }
};

}   // namespace

TEST(Fights, go_on_when_the_hero_cannot_be_shown_dying_and_rising) {
    Fights fights;
    const auto stage = New<HeroStage>([] { return New<BrokenHero>(); });
    fights.Services->Instance<IBattleStage>(stage);
    fights.Run->Hero->CurrentHp = 5;
    int offers = 0;
    // Set on this stage and not on fights.Stage, since this is the one registered for the battle.
    stage->Resurrection = [&] { return ResurrectionAnswer{.Success = ++offers == 1}; };
    EXPECT_FALSE(fights.Play<Waiter>(Fights::Room({"t.t", "...", ".H."})).Win);
    // The second offer shows both things: the failed death clip did not stop the first offer, and
    // the failed rising left a hero who could fight on and die again.
    EXPECT_EQ(offers, 2);
}

namespace {

/// The hero's clips take long, and end when the scene goes.
class ClippedStage final : public HeroStage {
public:
    // The base only stores the lambda here. It is called when the scene wants a view, and by then
    // the members of this class exist.
    ClippedStage() : HeroStage([this] { return New<Hero>(*this); }) {}
    int Clips = 0;

private:
    // Both waits hang on the stage's end signal, so a clip plays on until the scene goes.
    // WaitEvent can also be cancelled by its token, EndOfAnimation cannot.
    struct Clip final : public virtual IPlayingAnimationHandle {
        explicit Clip(const CompletionSource<>& end) : End(end) {}
        Task<> WaitEvent(AnimationEventType, CancellationToken ct) override { co_await End.WaitAsync(ct); }
        Task<> EndOfAnimation() override { return End.GetTask(); }
        void Dispose() override {}
        CompletionSource<> End;
    };
    struct Hero final : public StillHeroView {
        explicit Hero(ClippedStage& stage) : Stage(stage) {}
        PlayingAnimation AttackAnimation() override {
            // The count tells the test that an attack has begun. The handle is ready at once, but
            // the moment of the blow does not come by itself.
            ++Stage.Clips;
            return PlayingAnimation::FromResult(New<Clip>(Stage._end));
        }
        ClippedStage& Stage;
    };
    void Prepare(Container& battle, engine::PrecedentContext& context) override {
        HeroStage::Prepare(battle, context);
        // When the battle's context is cancelled, the clips that still play are ended, and whoever
        // waits for the blow goes on. That is the moment in which a blow could wrongly fall.
        _sceneGoes = context.Cts().Token().Register([this] { _end.TrySetResult(); });
    }

    CompletionSource<> _end;
    CancellationRegistration _sceneGoes;
};

}   // namespace

TEST(Fights, let_no_blow_fall_when_they_are_left) {
    Fights fights;
    const auto stage = New<ClippedStage>();
    fights.Services->Instance<IBattleStage>(stage);
    fights.Run->SetDeck(std::vector(4, CardType::BasicAttack));
    fights.Begin<AutoBattle>(Fights::Room({"...", ".t.", ".H."}));
    // Runs at most five seconds, until the attack is waiting in its clip.
    for (int frame = 0; frame < 50 && stage->Clips == 0; ++frame) fights.Loop.RunFrame(0.1f);
    ASSERT_EQ(stage->Clips, 1);
    // The enemy is taken before the exit, so that its health can still be read afterwards.
    const auto enemy = fights.Battle->Get<EnemyLifecycleController>().Enemies().front();
    fights.Battle->Get<BattleGameplay>().Exit();
    // Leaving ended the clip, but the attack behind it must not go on to do damage.
    EXPECT_EQ(enemy->CurrentHp(), enemy->MaxHp());
}

namespace {

/// He shines for a second before he is healed, and his triumph lasts for two.
struct ShiningHero final : public StillHeroView {
    // The delays count the time of the loop's frames, not real time, so they pass only while the
    // test runs frames.
    explicit ShiningHero(Frames& frames) : Time(frames) {}
    Task<> PlayHealEffect(CancellationToken ct) override { co_await Time.DelayAsync(1, ct); }
    Task<> CompleteBattle(LevelResult, CancellationToken ct) override { co_await Time.DelayAsync(2, ct); }
    Frames& Time;
};

}   // namespace

TEST(Fights, count_what_the_last_kill_heals) {
    Fights fights;
    fights.Services->Instance<IBattleStage>(New<HeroStage>([&] { return New<ShiningHero>(fights.Loop); }));
    fights.Run->Hero->CurrentHp = 10;
    fights.Run->Hero->MaxHp = 40;
    fights.Run->Hero->Statuses = {New<DecompositionStatus>(0.0f, 15.0f)};
    // 15 percent of 40 is 6, and 10 + 6 = 16. The healing shines for a second after the last enemy
    // is dead, and the result has to include it.
    EXPECT_EQ(fights.Play<Fighter>(Fights::Room({"...", ".t.", ".H."})).CurrentHp, 16);
}

TEST(Fights, hear_no_finger_while_the_hero_triumphs) {
    Fights fights;
    fights.Services->Instance<IBattleStage>(New<HeroStage>([&] { return New<ShiningHero>(fights.Loop); }));
    fights.Begin<Fighter>(Fights::Room({"...", ".t.", ".H."}));
    const auto& battle = fights.Battle->Get<BattleGameplay>();
    // Stops as soon as the end begins. The triumph takes two seconds, so Result is still open and
    // the input can be checked in between.
    for (int frame = 0; frame < 600 && !battle.IsEnding(); ++frame) fights.Loop.RunFrame(0.1f);
    ASSERT_FALSE(fights.Result.IsDone());
    EXPECT_FALSE(fights.Battle->Get<PlayerInput>().InputController());
    EXPECT_TRUE(fights.Finish().Win);
}

TEST(Fights, end_for_every_foe_when_the_hero_falls) {
    Fights fights;
    fights.Services->Instance<IBattleStage>(New<HeroStage>([&] { return New<ShiningHero>(fights.Loop); }));
    fights.Run->Hero->CurrentHp = 1;
    fights.Begin<Waiter>(Fights::Room({"w...", "....", "..tH"}));
    const auto& battle = fights.Battle->Get<BattleGameplay>();
    for (int frame = 0; frame < 600 && !battle.IsEnding(); ++frame) fights.Loop.RunFrame(0.1f);
    // One of the two seconds of the ending passes, enough for an enemy that was still walking to
    // leave its tile.
    fights.Loop.RunFrame(1);
    ASSERT_FALSE(fights.Result.IsDone());
    // The tile where w began, in the top row of three. It is far from the hero, who is killed by
    // his neighbour t.
    const TilePosition corner{.Z = 2, .X = 0};
    EXPECT_TRUE(fights.Battle->Get<ITileMap>()[corner].IsOccupied()) << "somebody still comes to him";
}

namespace {

/// Some of the skills, auras and choices that a run brings along.
std::vector<Ref<IStatus>> AnyStatuses(Random& chance) {
    std::vector<Ref<IStatus>> statuses{
        New<AltarApBuffStatus>(2, -3),
        New<BlockFrontDamageStatus>(9, 50.0f),
        New<BuffDamageAbilityStatus>(3, 2, EffectType::Attack),
        New<ChangeMaxApStatus>(1, 1),
        New<DecompositionStatus>(5.0f, 10.0f),
        New<ElementalistStatus>(9),
        New<FlyStatus>(9),
        New<KingOfUndeadAuraStatus>(9, 10),
        New<MovingStrongAttackStatus>(9, 2),
        New<StiffeningStatus>(1, 5.0f),
        New<StunningStrongAttackStatus>(9, 50.0f, 1),
        New<SummonMobStatus>(EnemyType::DemonImp, 2, EnemyCreationMethod::Summoned),
    };
    // Shuffling twelve and keeping four gives a mixed set without repeats. The number is fixed,
    // which keeps the object counts of different battles comparable.
    chance.Shuffle(statuses);
    statuses.resize(4);
    return statuses;
}

}   // namespace

/// Every card and every enemy, with any legal moves and statuses.
TEST(Fights, always_end_and_leave_nothing_behind) {
    Fights fights(3);
    const auto bringStatuses = [&] {
        fights.Run->Hero->Statuses = fights.Run->Battle->Statuses = AnyStatuses(fights.Chance);
    };
    bringStatuses();
    // The counts are taken only after one full battle, because things made once and kept would
    // otherwise look like leaks.
    fights.Play<Gambler>(fights.RandomRoom());   // makes what all battles share
    fights.Loop.RunFrame(0);
    const std::size_t objects = Object::AliveCount(), routines = Routine::AliveCount();
    fights.Stage->Resurrection = [&] { return ResurrectionAnswer{.Success = fights.Chance.Below(2) == 0}; };
    for (int i = 0; i < 200; ++i) {
        SCOPED_TRACE(i);
        bringStatuses();
        fights.ShuffleDeck();
        // Even rounds give a weak hero and odd ones a strong hero, so that short and long battles
        // both occur.
        fights.Run->Hero->CurrentHp = fights.Run->Hero->MaxHp = i % 2 == 0 ? 40 : 400;
        fights.Play<Gambler>(fights.RandomRoom());
        // Frames of no length let routines finish what is left of the battle without any time
        // passing.
        fights.Loop.RunFrame(0);
        fights.Loop.RunFrame(0);
        // Routines are checked before objects, as a routine that hangs can keep objects alive and
        // its name is the better hint. The assertions stop at the first bad round, since its
        // leftovers would spoil all later counts.
        ASSERT_EQ(Routine::AliveCount(), routines) << Routine::Alive().back();
        ASSERT_EQ(Object::AliveCount(), objects);
        ASSERT_EQ(fights.Errors, std::vector<std::string>());
    }
}
