/*
 * Drives the rewarded-ad service with scripted ads whose events the test raises by hand, and with
 * frames of a tenth of a second. The service makes an ad once the outside world is initialized,
 * waits for it to load, shows it to a caller and then makes the next. Each test follows one course
 * of these events and reads the outcome from the task of the showing. A time limit is tested by
 * its number of frames, ten to the second.
 */
#include "engine/ads/AdNetService.h"

#include "ScriptedServices.h"
#include "base/log/EngineLog.h"

using namespace engine;

namespace {

struct AdNet : testing::Test {
    AdNet() {
        EngineLog::SetOutput([](const EngineLog::Line&) {});
        // The body runs after the members are built, so Service already exists when this
        // configuration is added. The delay of 5 seconds equals 50 frames.
        Settings.Configs = {{.Id = "Reward_1", .PreloadDelay = 5}};
    }
    ~AdNet() override { EngineLog::SetOutput({}); }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) Frames.RunFrame(0.1f);
    }
    // Means the newest ad at the moment of the call, so the answer changes as soon as the service
    // makes another.
    scripted::RewardedAd& Last() { return *Outside.Made.back(); }
    void Load() {
        Last().HasLoaded = true;
        Last().Loaded.Raise();
        Run(2);
    }
    // An empty text stands for success, which here means that the reward was earned.
    static std::string Failure(const Task<>& task) {
        try {
            task.GetResult();
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    }

    FrameLoop Frames;
    scripted::Ads Outside;
    AdNetSettings Settings;
    scripted::Device Phone;
    // Declared last because it is built from the members above, and it is destroyed before them.
    const Ref<AdNetService> Service = New<AdNetService>(Settings, Outside, Lazy<platform::IDevice>(Phone), Frames);
};

}   // namespace

// The accented letter counts as a question mark before the digest is taken, and the digest is
// written in capitals.
TEST(AdNetTestDevice, is_named_by_a_digest_of_plain_letters) {
    // echo -n "caf?" | md5sum
    EXPECT_EQ(GetTestDeviceId("caf\u00e9"), "332E7B240AE1F8501A2C44D1A2B3FB22");
}

TEST_F(AdNet, a_view_is_rewarded_once_and_the_next_one_is_loaded) {
    // Before initialization the call itself throws; the later failures arrive through the task.
    EXPECT_THROW(Service->Show("Reward_1", {}, 0), AdNotFoundAdapter);
    Outside.Initialized();
    Run(2);
    EXPECT_FALSE(Service->GetAdAvailability("Reward_1"));
    Load();
    EXPECT_TRUE(Service->GetAdAvailability("Reward_1"));

    const auto showing = Service->Show("Reward_1", {}, 0);
    // Taken before the ad closes, as Last() will then mean its successor.
    auto& shown = Last();
    EXPECT_EQ(shown.Shows, 1);
    shown.Opening.Raise();
    shown.RewardEarned.Raise({});
    shown.Closed.Raise();
    Run(2);
    EXPECT_EQ(Failure(showing->ShowTask()), "");
    EXPECT_TRUE(showing->OpenTask().IsDone() && showing->CloseTask().IsDone());
    EXPECT_TRUE(shown.IsDestroyed);
    EXPECT_EQ(Outside.Made.size(), 2U);
}

TEST_F(AdNet, every_other_end_reaches_the_caller) {
    Outside.Initialized();
    Run(2);
    const auto late = Service->Show("Reward_1", {}, 0.5f);
    // Eight frames are 0.8 seconds, past the allowed 0.5.
    Run(8);
    EXPECT_EQ(Failure(late->ShowTask()), "Ad showing timeout.");
    Load();
    EXPECT_EQ(Last().Shows, 0);   // nobody waits for it any more

    const auto closed = Service->Show("Reward_1", {}, 0);
    // Closed without a reward first, which counts as cancelled.
    Last().Closed.Raise();
    Run(2);
    EXPECT_EQ(Failure(closed->ShowTask()), "User canceled advertisement.");

    Load();
    const auto refused = Service->Show("Reward_1", {}, 0);
    Last().FailedToShow.Raise("no connection");
    Run(2);
    EXPECT_EQ(Failure(refused->ShowTask()), "Showing failed. no connection");

    const auto none = Service->Show("Reward_1", {}, 9);   // one is on its way, and fails
    // The failed load ends the wait at once, long before the 9 seconds are over.
    Last().FailedToLoad.Raise({});
    Run(2);
    EXPECT_EQ(Failure(none->ShowTask()), "Showing failed. nothing could be loaded");
}

TEST_F(AdNet, a_service_that_falls_silent_keeps_nobody_waiting) {
    Outside.Initialized();
    Run(2);
    Last().Closed.Raise();   // of what nobody has shown
    // 61 seconds without an answer: the ad is given up. The 51 frames after it outlast the delay
    // of 5 seconds, so a new one exists to load.
    Run(610);
    EXPECT_TRUE(Last().IsDestroyed);   // it never loaded
    Run(51);
    Load();
    const auto unopened = Service->Show("Reward_1", {}, 0);
    // 10.1 seconds pass without the ad opening.
    Run(101);
    EXPECT_EQ(Failure(unopened->ShowTask()), "Showing failed. it does not open");

    Load();
    const auto endless = Service->Show("Reward_1", {}, 0);
    Last().Opening.Raise();
    Last().RewardEarned.Raise({});
    // Still waiting at 119 seconds, finished by 121. The reward had been earned before, so the end
    // counts as success even without a Closed event.
    Run(1190);
    EXPECT_FALSE(endless->ShowTask().IsDone());
    Run(20);
    EXPECT_EQ(Failure(endless->ShowTask()), "");   // he has watched it
}

TEST_F(AdNet, a_failed_load_is_tried_again_after_a_while) {
    Outside.Initialized();
    Run(2);
    Last().FailedToLoad.Raise({});
    // 4 seconds are too few for the delay of 5; the 15 frames that follow make it 5.5.
    Run(40);
    EXPECT_EQ(Outside.Made.size(), 1U);
    Run(15);
    EXPECT_EQ(Outside.Made.size(), 2U);
}
