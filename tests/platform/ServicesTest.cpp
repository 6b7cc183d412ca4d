/*
 * Checks the local versions of the cloud documents, advertisements, store and reminders, and the
 * device's handling of system events. The services share the fixture's frame loop, and Run moves
 * their time on. What they must remember lies in preferences inside a temporary folder, so a
 * restart is played by building a service again over the same preferences. The answers object sets
 * how a purchase turns out. The device test pushes real SDL events instead.
 */
#include <SDL.h>

#include <thread>

#include "ScriptedServices.h"
#include "TemporaryFolder.h"
#include "platform/device/Device.h"
#include "platform/services/LocalServices.h"

using namespace platform;

namespace {

class LocalServices : public testing::Test {
protected:
    TemporaryFolder _folder;
    // Declared after the folder, so the preferences are closed before the folder goes.
    Preferences _preferences{_folder / "preferences.db"};
    FrameLoop _frames;
    LocalAnswers _answers;

    // Counts down in frames of 0.1 seconds. Rounding may shift the number of frames by one, so the
    // tests leave some room.
    void Run(float seconds) {
        for (; seconds > 0; seconds -= 0.1f) _frames.RunFrame(0.1f);
    }
};

TEST_F(LocalServices, documents_are_replaced_whole_and_survive_a_restart) {
    std::string id;
    {
        // Store and preferences end with this block, so what is read below can only come from the
        // disk.
        Preferences preferences(_folder / "documents");
        LocalDocumentStore store(preferences, _frames, _answers);
        id = store.NewDocumentId("players");
        Forget(store.WriteAsync("players", {id, {{"Nickname", "Рыцарь"}, {"Old", 1}}}), "writing");
        // The same id is written again without "Old", which must vanish: fields are replaced, not
        // merged. The rating of 2 to the power of 40 does not fit into 32 bits.
        Forget(store.WriteAsync("players", {id, {{"Nickname", "Рыцарь"}, {"Rating", std::int64_t{1} << 40}}}),
               "writing");
        // This collection's name begins with "players", yet its document must not turn up when
        // "players" is read.
        Forget(store.WriteAsync("players-banned", {id, {}}), "writing");
    }
    Preferences preferences(_folder / "documents");
    LocalDocumentStore store(preferences, _frames, _answers);
    const auto players = store.ReadAllAsync("players").GetResult();
    ASSERT_EQ(players.size(), 1u);
    EXPECT_EQ(players[0].Id, id);
    EXPECT_EQ(players[0].Fields,
              (std::map<std::string, CloudDocument::Value>{{"Nickname", "Рыцарь"}, {"Rating", std::int64_t{1} << 40}}));
}

TEST_F(LocalServices, an_advertisement_rewards_before_it_closes) {
    LocalAds ads(_frames, _answers);
    const auto ad = ads.CreateRewarded("unit");
    std::string story;
    ad->Loaded.SubscribeForever([&] { story += "loaded "; });
    ad->Opening.SubscribeForever([&] { story += "opening "; });
    ad->RewardEarned.SubscribeForever([&](const AdReward&) { story += "reward "; });
    ad->Closed.SubscribeForever([&] { story += "closed "; });
    ad->FailedToShow.SubscribeForever([&](const std::string&) { story += "failed "; });
    // Nothing is loaded yet, so this Show must end in "failed".
    ad->Show();
    ad->Load();
    Run(1);
    ad->Show();
    Run(3);
    EXPECT_EQ(story, "failed loaded opening reward closed ");
    ad->Load();
    // Destroyed while it is still loading: not even "loaded" may be heard afterwards.
    ad->Destroy();
    Run(3);
    EXPECT_EQ(story, "failed loaded opening reward closed ");
}

TEST_F(LocalServices, each_purchase_is_reported_at_each_start_until_it_was_delivered) {
    // Plays one start of the program: opens the store, buys, then confirms the first purchases
    // heard. It returns how many were reported in this start, including those it confirms at the
    // end. Asking for more deliveries than were heard throws.
    const auto startAndHear = [&](int buys, int delivers) {
        const auto store = New<LocalStore>(_frames, _preferences, _answers, ContentPaths::Find());
        std::vector<std::string> heard;
        store->PurchaseCompleted.SubscribeForever([&](const StorePurchase& purchase) {
            EXPECT_EQ(purchase.ProductId, "Gems1");
            heard.push_back(purchase.Id);
        });
        store->Open({"Gems1"});
        Run(0.3f);
        for (int i = 0; i < buys; ++i) store->Buy("Gems1");
        Run(0.3f);
        for (int i = 0; i < delivers; ++i) store->ConfirmDelivery(heard.at(static_cast<std::size_t>(i)));
        return heard.size();
    };
    for (const auto answer : {LocalAnswers::Answer::Refusal, LocalAnswers::Answer::Silence}) {
        _answers.Store = answer;
        EXPECT_EQ(startAndHear(1, 0), 0u);
        // The second start shows that a refused or unanswered purchase does not come up later
        // either.
        EXPECT_EQ(startAndHear(0, 0), 0u);
    }
    _answers.Store = LocalAnswers::Answer::NextSession;
    // Bought in this session but reported only at the next start, where it is delivered at once.
    EXPECT_EQ(startAndHear(1, 0), 0u);
    EXPECT_EQ(startAndHear(0, 1), 1u);
    _answers.Store = LocalAnswers::Answer::Success;
    // Two are bought and none is delivered, so the next start reports both and delivers one. The
    // one after that reports the remaining one and delivers it, and the last hears nothing.
    EXPECT_EQ(startAndHear(2, 0), 2u);
    EXPECT_EQ(startAndHear(0, 1), 2u);
    EXPECT_EQ(startAndHear(0, 1), 1u);
    EXPECT_EQ(startAndHear(0, 0), 0u);
}

TEST_F(LocalServices, a_purchase_that_cannot_be_remembered_fails) {
    LocalStore store(_frames, _preferences, _answers, ContentPaths::Find());
    int failed = 0;
    store.PurchaseFailed.SubscribeForever([&](const std::string&, const std::string&) { ++failed; });
    store.Open({"Gems1"});
    Run(0.3f);
    // Done after opening, so the store itself is ready and only the keeping of the purchase can
    // fail.
    std::filesystem::remove_all(_folder.Path());   // the disk refuses
    store.Buy("Gems1");
    Run(0.3f);
    EXPECT_EQ(failed, 1);
}

TEST_F(LocalServices, a_reminder_is_delivered_when_its_time_has_come) {
    ManualClock clock(DateTime::From(2024, 5, 1, 12));
    std::vector<int> heard;
    {
        LocalNotifications notifications(_frames, _preferences, clock);
        notifications.EventNotificationReceived.SubscribeForever([&](int id) { heard.push_back(id); });
        // Starting from 12 o'clock, the daily reminder 1 is due at 13 and reminder 4 at 20.
        notifications.SendNotification(
            {.Id = 1, .FireTime = clock.Now() + TimeSpan::FromHours(1), .RepeatInterval = TimeSpan::FromDays(1)});
        notifications.SendNotification({.Id = 4, .FireTime = clock.Now() + TimeSpan::FromHours(8)});
        Run(0.3f);
        EXPECT_EQ(notifications.StatusOf(1), NotificationStatus::Scheduled);
        EXPECT_TRUE(notifications.WasSent(1));   // though it is still to come
        clock.Advance(TimeSpan::FromHours(2));
        Run(0.3f);
        // It is 15 o'clock now; a further frame must not deliver reminder 1 a second time.
        clock.Advance(TimeSpan::FromHours(1));
        Run(0.3f);
        EXPECT_EQ(heard, std::vector<int>{1});
        EXPECT_EQ(notifications.StatusOf(1), NotificationStatus::Delivered);
        notifications.CancelAllDisplayedNotifications();
        EXPECT_EQ(notifications.StatusOf(1), NotificationStatus::Unknown);
    }
    clock.Advance(TimeSpan::FromDays(1));
    // Built at 15 o'clock on the next day. Reminder 4 fell due while no service existed and still
    // counts as delivered; reminder 1 was cancelled and stays unknown, though 13 o'clock has
    // passed again.
    const LocalNotifications nextDay(_frames, _preferences, clock);
    EXPECT_EQ(nextDay.StatusOf(1), NotificationStatus::Unknown);
    EXPECT_EQ(nextDay.StatusOf(4), NotificationStatus::Delivered);
    EXPECT_TRUE(nextDay.WasSent(4) && !nextDay.WasSent(1));
}

TEST_F(LocalServices, the_device_tells_of_a_suspension_before_the_system_goes_on) {
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_EVENTS), 0);
    {
        // The device lives in its own block, so it ends before the event system is shut down.
        Device device(_frames, {"game", "1.0"}, nullptr);
        int saves = 0, warnings = 0;
        device.Suspending.SubscribeForever([&] { ++saves; });
        device.LowMemory.SubscribeForever([&] { ++warnings; });
        const auto send = [](Uint32 type) {
            SDL_Event event{};
            event.type = type;
            SDL_PushEvent(&event);
        };
        send(SDL_APP_WILLENTERBACKGROUND);
        // No frame has run: the handler works inside SDL_PushEvent, as the system may stop the
        // program right after its call.
        EXPECT_EQ(saves, 1);
        std::thread(send, SDL_APP_LOWMEMORY).join();   // phones call from a thread of their own
        // An event from another thread has to wait for the frame loop, so that subscribers are
        // called on the loop's own thread.
        EXPECT_EQ(warnings, 0);
        _frames.RunFrame(0);
        EXPECT_EQ(warnings, 1);
        EXPECT_FALSE(device.IsQuitting());
        send(SDL_QUIT);
        EXPECT_TRUE(device.IsQuitting());
        // Leaves a warning waiting for a device that ends with this block; the next frame must
        // cope with it.
        std::thread(send, SDL_APP_LOWMEMORY).join();
    }
    _frames.RunFrame(0);   // the device has gone meanwhile
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

}   // namespace
