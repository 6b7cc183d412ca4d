/*
 * Plays effects on a small unit built from templates written by the test itself, and checks when
 * they begin, end and give back what they used. Time advances in fixed frames through Run, and the
 * results are read from the texts on the screen, the particle stage and the state of the returned
 * handles and tasks. The fixture also counts exceptions in the log, so a failure inside a
 * forgotten task still fails the test. Two tests at the end do without the fixture: one reads
 * configured durations, the other searches the rules' sources for effect ids.
 */
#include <fstream>
#include <regex>
#include <set>

#include "TestContent.h"
#include "base/log/EngineLog.h"
#include "base/text/StringExtensions.h"
#include "engine/Host.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"
#include "rules/StatusType.h"
#include "rules/view/AnimatedEffects.h"
#include "stage/view/effects/EffectConfigs.h"
#include "stage/view/effects/EffectIds.h"
#include "stage/view/effects/EffectPlayers.h"
#include "stage/view/effects/EffectPresenter.h"
#include "stage/view/effects/ParticleSystem.h"
#include "stage/view/effects/Register.h"

using namespace battle;

namespace {

constexpr float kFrame = 0.1f;

/// A unit with one effect of each kind, on the real platform.
class Effects : public testing::Test {
protected:
    // The files have to be written before the host is created on their paths, which is why Program
    // is an optional filled in here. The components are registered before the start, and so before
    // the unit that names them is instantiated.
    Effects() {
        Content.Write("templates/test/Number.xml", R"(
            <Rect name="Number"> <FloatingText text="Words" animation="."/> <ClipAnimator clips="test"/>
              <Rect name="Words"> <Text/> </Rect> </Rect>)");
        // A number lives as long as this clip, 0.8 seconds; the times in the tests of numbers
        // depend on it.
        Content.Write("clips/test.clips", "clip Rise .8\n Words position 0 0 0 0 | .8 0 80 0\n");
        Content.Write("templates/test/Spark.xml", R"(
            <Object name="Spark" position="0 2 0"> <ParticleEffectPlayer/> <ParticleSystem effect="slash"/> </Object>)");
        // The ids in persistEffects are the names of child objects that the unit carries with it,
        // while spark is a template of its own, put at an anchor when it is needed. The two
        // dissolving effects differ on purpose: burn takes no part in the gesture, leave waits for
        // it and hides the model at its end.
        Content.Write("templates/test/Unit.xml", R"(
            <Object name="Unit">
              <EffectPresenter persistEffects="damage turns stun blast burn leave smoke">
                <spawnableEffects> <effect id="spark" value="test/Spark"/> </spawnableEffects>
                <anchors> <anchor id="hand" value="Hand"/> </anchors>
              </EffectPresenter>
              <Object name="Hand" position="1 0 0"/>
              <Object name="Model"/>
              <Object name="burn">
                <DissolveEffectPlayer objectsToDissolve="Model" duration="0.1" playAnimation="false"/>
              </Object>
              <Object name="leave">
                <DissolveEffectPlayer objectsToDissolve="Model" duration="0.5" disableOnEnd="true"/>
              </Object>
              <Object name="damage">
                <HpChangesEffectView label="test/Number" damageLabel="test/Number" valueName="hp"/>
              </Object>
              <Object name="turns"> <TextEffectView label="test/Number" valueName="turns"/> </Object>
              <Object name="smoke">
                <ParticleEffectPlayer useFirstParticleDuration="false" duration="0.1" fadesAlone="true"/>
                <ParticleSystem effect="explosion"/>
              </Object>
              <Object name="stun"> <ParticleEffectPlayer/> <ParticleSystem effect="stun"/> </Object>
              <Object name="blast">
                <ComplexEffectPlayer startOnQueue="false">
                  <effectQueue> <stage effects="Flash"/> </effectQueue>
                </ComplexEffectPlayer>
                <Object name="Flash"> <ParticleEffectPlayer/> <ParticleSystem effect="bash"/> </Object>
              </Object>
            </Object>)");
        Program.emplace(Content.Paths(), Content.Preferences(), "en");
        RegisterEffects(Program->Components);
        Program->Start();
        auto& services = *Program->Services;
        auto& scene = services.Get<platform::Scene>();
        Config.DefaultMaxCount = 8;
        Pool = New<engine::SceneObjectPoolComposite>(Config, services.Get<platform::Templates>(), scene.Create("Pool"));
        Stage = &services.Get<ParticleStage>();
        Unit = services.Get<platform::Templates>().Instantiate("test/Unit");
        Presenter = Unit->Get<EffectPresenter>();
        Presenter->Initialize(*Pool);
    }
    // Compares both ways: an unexpected exception fails the test, and so does an expected one that
    // did not come.
    ~Effects() override { EXPECT_EQ(Failures, ExpectedFailures); }

    // Advances by whole frames and rounds up: 0.25 seconds run three frames, at 0, 0.1 and 0.2.
    void Run(float seconds) {
        for (float time = 0; time < seconds; time += kFrame) Program->Frames.RunFrame(kFrame);
    }
    /// The numbers over the scene, in the order of their beginning.
    std::string Numbers() {
        std::vector<platform::Text*> texts;
        Program->Ui().Root().CollectInChildren(texts);
        std::string all;
        for (const auto* text : texts) all += text->GetText() + " ";
        return all;
    }
    // Damage goes in as a negative change of hp, so Hit(3) shows as "-3".
    Ref<IEffectHandler> Hit(int damage, const CancellationToken& ct = {}) {
        return Presenter->PlayEffectAsync("damage", ct, {{"hp", -damage}});
    }
    Ref<ISpawnedEffectHandler> Spark(const CancellationToken& ct = {}) {
        return Presenter->SpawnEffectAsync("spark", "hand", ct, {});
    }

    TestContent Content;
    // Declared before the pool and the unit, so that these are released while the host still
    // exists.
    std::optional<engine::Host> Program;
    engine::SceneObjectPoolCompositeConfig Config;
    Ref<engine::SceneObjectPoolComposite> Pool;
    ParticleStage* Stage;
    platform::Handle<platform::SceneObject> Unit;
    // Belongs to Unit and must not be used after a test has destroyed it.
    EffectPresenter* Presenter;
    int Failures = 0, ExpectedFailures = 0;   // that arrived in the log

private:
    // Stands after the counters, so they are set before the first line can arrive, and is in place
    // before the constructor's body runs, so failures while loading count too.
    ActionSubscription _listening =
        EngineLog::Listen([this](const EngineLog::Line& line) { Failures += line.Level == LogLevel::Exception; });
};

}   // namespace

TEST_F(Effects, numbers_begin_one_after_the_other_and_none_ends_another) {
    const Task<> first = PlayOnce(Hit(3)), second = PlayOnce(Hit(4)),
                 third = PlayOnce(Presenter->PlayEffectAsync("turns", {}, {{"turns", -5}}));
    // Playing only queues a number; the first one appears with the next frame.
    EXPECT_EQ(Numbers(), "");
    Program->Frames.RunFrame(kFrame);
    EXPECT_EQ(Numbers(), "-3 ");
    // Now at 0.7 seconds the second has joined the first. At 1.0 the first, begun at 0.1, has had
    // its 0.8 and is gone, and at 1.4 the third stands beside the second. It was given -5 and
    // reads "5", as a plain text effect shows no sign.
    Run(0.6f);
    EXPECT_EQ(Numbers(), "-3 -4 ");
    Run(0.3f);
    EXPECT_TRUE(first.IsDone());
    EXPECT_EQ(Numbers(), "-4 ");
    Run(0.4f);
    EXPECT_EQ(Numbers(), "-4 5 ");
    Run(2);
    EXPECT_TRUE(second.IsDone() && third.IsDone());
    EXPECT_EQ(Numbers(), "");
}

TEST_F(Effects, a_cancelled_number_goes_at_once_and_leaves_the_others) {
    CancellationSource turn;
    const Task<> seen = PlayOnce(Hit(1, turn.Token())), waits = PlayOnce(Hit(2, turn.Token())),
                 other = PlayOnce(Hit(3));
    Program->Frames.RunFrame(kFrame);
    EXPECT_EQ(Numbers(), "-1 ");
    // Cancels one number that is visible and one that still waits for its turn; both tasks have to
    // end without another frame.
    turn.Cancel();
    EXPECT_EQ(Numbers(), "");
    EXPECT_EQ(seen.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(waits.Status(), TaskStatus::Cancelled);
    // At 1.3 seconds the last number is still up. With a clip of 0.8 it cannot have begun much
    // before 0.5, so it kept its place in time and did not jump forward when the others were
    // cancelled.
    Run(1.2f);
    EXPECT_EQ(Numbers(), "-3 ");
    Run(1);
    EXPECT_TRUE(other.IsDone());
}

TEST_F(Effects, what_was_played_and_forgotten_goes_however_it_ends) {
    // A spawned effect hangs below its anchor, so both the particles and the object under Hand
    // must be gone.
    const auto isGone = [&] { return Stage->Count() == 0 && Unit->Find("Hand")->Children().empty(); };

    Forget(PlayOnce(Spark()), "a spark");
    EXPECT_FALSE(isGone());
    Run(1);
    EXPECT_TRUE(isGone());

    CancellationSource turn;
    Forget(PlayOnce(Spark(turn.Token())), "a spark");
    turn.Cancel();
    EXPECT_TRUE(isGone());

    const auto late = Spark();
    Run(1);
    EXPECT_FALSE(isGone());   // its caller has not let go yet
    // The show is already over, so letting go takes effect at once.
    late->DisposeAfterShow();
    EXPECT_TRUE(isGone());

    // Keeps the expected exception out of the test's output; the fixture's own listener still
    // counts it.
    EngineLog::SetOutput([](const auto&) {});
    // The missing value is noticed when the number's turn comes and not in the call, so the task
    // is still running here.
    EXPECT_EQ(PlayOnce(Presenter->PlayEffectAsync("damage", {}, {})).Status(), TaskStatus::Running);
    Run(kFrame);   // it fails in its turn: "hp" is missing
    EXPECT_FALSE(Unit->Find("damage")->IsActive());
    ExpectedFailures = 1;
}

TEST_F(Effects, smoke_fades_where_it_was_without_keeping_anybody) {
    // Asks for the drawn picture, because smoke that fades alone is no longer in the stage's
    // count.
    const auto isSeen = [&] {
        platform::EffectPicture picture;
        Stage->AddTo(picture, {});
        return !picture.Smoke.empty();
    };
    // The effect lasts 0.1 seconds, so its task is done and its place on the stage free after 0.3.
    // The smoke itself outlives even the unit and is gone a second later.
    const Task<> blast = PlayOnce(Presenter->PlayEffectAsync("smoke", {}, {}));
    Run(0.3f);
    EXPECT_TRUE(blast.IsDone());
    EXPECT_EQ(Stage->Count(), 0u);
    Unit->Destroy();
    EXPECT_TRUE(isSeen());
    Run(1);
    EXPECT_FALSE(isSeen());
}

TEST_F(Effects, a_lasting_effect_stays_until_its_last_owner_lets_go) {
    // Both handles share one particle system, so the stage counts 1 and not 2.
    const auto first = Presenter->PlayEffectAsync("stun", {}, {}), second = Presenter->PlayEffectAsync("stun", {}, {});
    // An effect without an end of its own reports its showing as finished at once, so whoever
    // waits for it is not held up.
    EXPECT_TRUE(first->ShowingEnds().IsDone());
    Run(5);
    first->Dispose();
    // Letting go twice must count once; otherwise the first owner would also use up the share of
    // the second and end the effect under it.
    first->Dispose();
    EXPECT_EQ(Stage->Count(), 1u);
    second->Dispose();
    EXPECT_EQ(Stage->Count(), 0u);
}

TEST_F(Effects, a_lasting_effect_comes_back_with_its_unit_unless_it_has_ended_meanwhile) {
    const auto stun = Presenter->PlayEffectAsync("stun", {}, {});
    Unit->SetActive(false);
    EXPECT_EQ(Stage->Count(), 0u);
    Unit->SetActive(true);
    EXPECT_EQ(Stage->Count(), 1u);
    Unit->SetActive(false);
    // Ended while the unit is hidden: showing the unit again must not bring back an effect that
    // nobody holds.
    stun->Dispose();
    Unit->SetActive(true);
    EXPECT_EQ(Stage->Count(), 0u);
}

TEST_F(Effects, a_pooled_view_begins_without_the_effects_of_its_last_unit) {
    const auto stun = Presenter->PlayEffectAsync("stun", {}, {});
    const Task<> number = PlayOnce(Hit(9));
    // Initializing again is what a pooled unit goes through on reuse. It ends the lasting effects
    // and cancels the numbers of the former user.
    Presenter->Initialize(*Pool);
    EXPECT_EQ(Stage->Count(), 0u);
    EXPECT_EQ(number.Status(), TaskStatus::Cancelled);
    const auto own = Presenter->PlayEffectAsync("stun", {}, {});
    // The old handle must no longer reach the effect of the same name that the new user has
    // started.
    stun->Dispose();   // the last unit's status ends late
    EXPECT_EQ(Stage->Count(), 1u);
}

TEST_F(Effects, a_spawned_effect_follows_its_anchor_until_it_is_detached) {
    const auto spark = Spark();
    Unit->Place().SetPosition({5, 0, 0});
    // The unit at 5, its hand at 1 and the spark's own height of 2 add up to (6, 2, 0).
    EXPECT_EQ(spark->SceneObject()->Place().Position(), glm::vec3(6, 2, 0));
    spark->Detach();
    // Once detached, the spark is no longer below the unit, so it survives the unit's end and
    // keeps its place.
    Unit->Destroy();
    EXPECT_EQ(spark->SceneObject()->Place().Position(), glm::vec3(6, 2, 0));
    spark->Dispose();
    EXPECT_EQ(spark->SceneObject()->Parent()->Name(), "test/Spark");   // in the pool
}

TEST_F(Effects, a_thousand_hits_leave_nothing_behind) {
    const auto hit = [&](int count) {
        for (int i = 0; i < count; ++i) {
            Forget(PlayOnce(Spark()), "a spark");
            Forget(PlayOnce(Hit(i)), "a number");
            Forget(PlayOnce(Presenter->PlayEffectAsync("blast", {}, {})), "a blast");
            // Shorter than a number's 0.8 seconds, so the numbers of neighbouring rounds overlap.
            Run(0.7f);
        }
        Run(2);
    };
    // A first run fills the pools and whatever else is kept for reuse. Counted after it, the
    // living objects must be exactly as many after a thousand more rounds.
    hit(10);
    const std::size_t alive = Object::AliveCount();
    hit(1000);
    EXPECT_EQ(Object::AliveCount(), alive);
    EXPECT_EQ(Stage->Count(), 0u);
}

TEST_F(Effects, a_figure_burns_away_at_the_moment_that_its_gesture_gives) {
    // An animation whose two moments, the event and the end, come when the test says so.
    struct Gesture final : public virtual IPlayingAnimationHandle {
        Task<> WaitEvent(AnimationEventType, CancellationToken) override { return Cast.GetTask(); }
        Task<> EndOfAnimation() override { return End.GetTask(); }
        void Dispose() override {}
        CompletionSource<> Cast, End;
    };
    const auto gesture = New<Gesture>();
    bool acted = false;
    const auto begin = [&] { return PlayingAnimation::FromResult(gesture); };
    const auto act = [&] {
        acted = true;
        return Task<>::Done();
    };
    const auto* model = Unit->Find("Model");
    const auto with = CreateAnimationHandleParameter(begin, AnimationEventType::Cast, act);
    const Task<> alone = PlayOnce(Presenter->PlayEffectAsync("burn", {}, with));
    // Does not use the gesture, so it ends by time alone although the event has not come, and the
    // action is not called.
    Run(0.3f);
    EXPECT_TRUE(alone.IsDone());
    const Task<> leaves = PlayOnce(Presenter->PlayEffectAsync("leave", {}, with));
    // Much longer than the 0.5 seconds of the dissolve: the model stays because the effect still
    // waits for the event.
    Run(3);
    EXPECT_FALSE(acted);
    EXPECT_TRUE(model->IsActive());
    // The action runs within this call, before the next frame; the dissolve then needs its 0.5
    // seconds.
    gesture->Cast.TrySetResult();
    EXPECT_TRUE(acted);
    Run(0.7f);
    EXPECT_FALSE(model->IsActive());
    // The model is gone, but the effect lasts until the gesture has ended too.
    EXPECT_FALSE(leaves.IsDone());
    gesture->End.TrySetResult();
    EXPECT_TRUE(leaves.IsDone());
}

TEST_F(Effects, several_as_one_can_be_tried_without_a_battle) {
    // The player is used directly, without the presenter, and has to switch itself on for the run
    // and off after it.
    auto* blast = Unit->Find("blast")->Get<ComplexEffectPlayer>();
    EXPECT_TRUE(blast->DisableOnStart());
    const Task<> run = blast->TestRun();
    EXPECT_TRUE(blast->Active());
    Run(1);
    EXPECT_TRUE(run.IsDone());
    EXPECT_FALSE(blast->Active());
}

TEST_F(Effects, an_unknown_id_names_the_unit) {
    // Both mistakes throw from the call itself and not later through a task.
    EXPECT_THROW(Presenter->PlayEffectAsync("spark", {}, {}), std::out_of_range);   // it can only be spawned
    EXPECT_THROW(Presenter->SpawnEffectAsync("spark", "foot", {}, {}), std::out_of_range);
}

TEST(EffectConfigs, an_effect_that_is_not_listed_lasts_no_time) {
    EffectConfigs configs;
    configs.Configs = {{.AreaEffectId = "lightning", .Duration = 0.5f}};
    configs.StatusEffectConfigs = {{StatusType::Shield, 0.8f}};
    std::vector<std::string> log;
    const auto listening = EngineLog::Listen([&](const EngineLog::Line& line) { log.push_back(line.Message); });
    EXPECT_EQ(configs.GetDuration("lightning") + configs.GetDuration(StatusType::Shield), 1.3f);
    // A missing entry counts as 0 seconds and leaves a line in the log; it does not throw, so the
    // game goes on.
    EXPECT_EQ(configs.GetDuration("thunder") + configs.GetDuration(StatusType::Stun), 0);
    EXPECT_THAT(log, testing::ElementsAre("thunder undefined", "Stun undefined"));
}

/// The rules name effects by plain texts. One that is listed nowhere would fail in the middle of a card.
TEST(EffectIds, every_effect_that_the_rules_play_is_checked_for) {
    // Group 1 tells playing from spawning, group 2 holds an id written as a text, group 3 the name
    // of a status. Calls that pass a variable are not found.
    const std::regex played(
        R"re((Play|Spawn)EffectAsync\(\s*(?:"(\w+)"|StatusTypeUtils::ToEffectName\(StatusType::(\w+)))re");
    std::set<std::string, std::less<>> persistent, spawnable;
    for (const battle::EffectIds& unit : EffectsOfRules()) {
        persistent.insert(unit.Persistent.begin(), unit.Persistent.end());
        spawnable.insert(unit.Spawnable.begin(), unit.Spawnable.end());
    }
    int found = 0;
    // The path is relative, so the test has to run from the folder that holds src.
    for (const auto& file : std::filesystem::recursive_directory_iterator("src/rules")) {
        if (file.path().extension() != ".cpp") continue;
        std::stringstream text;
        text << std::ifstream(file.path()).rdbuf();
        // Needs a name of its own, because the matches point into this string.
        const std::string code = text.str();
        for (std::sregex_iterator call(code.begin(), code.end(), played), end; call != end; ++call, ++found) {
            const auto& known = (*call)[1] == "Play" ? persistent : spawnable;
            // A status is looked up by its converted name, so StatusType::Stun becomes "stun".
            const std::string id = (*call)[2].matched ? (*call)[2].str() : ToLowerWithUnderscores((*call)[3].str());
            // This one text is accepted without being looked up in the lists.
            EXPECT_TRUE(known.contains(id) || id == "infinite_spawn_effect_")
                << file.path() << " plays \"" << id << "\"; list it in EffectIds.cpp";
        }
    }
    // Guards the search itself: if the pattern no longer matched the way the rules are written,
    // the loop would find nothing and the test would pass without checking anything.
    EXPECT_GT(found, 40);
}
