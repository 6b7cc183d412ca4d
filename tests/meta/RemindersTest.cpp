#include "meta/player/Reminders.h"

#include "SavedGame.h"
#include "platform/services/Notifications.h"

using namespace meta;

namespace {

struct Reminders : testing::Test {
    void Begin(DateTime now) {
        Game.reset();
        Game.emplace(Content);
        Game->Time.Set(now);
        Game->Services->Borrow<scripted::Notifications, platform::INotificationService>(Outside);
        Game->Get<GamePushNotificationService>().Initialize();
    }
    DateTime At(int id) { return Outside.Sent.contains(id) ? Outside.Sent.at(id).FireTime : DateTime(); }

    const TestContent Content;
    scripted::Notifications Outside;
    std::optional<SavedGame> Game;
};

}   // namespace

TEST_F(Reminders, come_at_the_players_own_hours_and_for_free_cards_never_at_night) {
    Begin(DateTime::From(2026, 5, 1, 18));
    EXPECT_EQ(At(1), DateTime::From(2026, 5, 2, 18));
    EXPECT_EQ(At(2), DateTime());
    EXPECT_EQ(At(4), DateTime());   // not on the first day

    Begin(DateTime::From(2026, 5, 3, 19, 30));
    EXPECT_EQ(At(1), DateTime::From(2026, 5, 4, 18));
    EXPECT_EQ(At(4), DateTime::From(2026, 5, 4, 8));   // half past three in the night
    Begin(DateTime::From(2026, 5, 3, 15, 30));
    EXPECT_EQ(At(4), DateTime());   // half past eleven is too near to midnight

    // A long session in the morning brings a second hour of play.
    Begin(DateTime::From(2026, 5, 4, 11));
    for (int i = 0; i < 4000 && At(2) == DateTime(); ++i) Game->Frames.RunFrame(0.25f);
    EXPECT_EQ(At(2), DateTime::From(2026, 5, 5, 11));
    EXPECT_EQ(At(4), DateTime());   // 19:00 is too near to 18:00

    // An hour before the first one, it needs none of its own.
    Begin(DateTime::From(2026, 5, 5, 17));
    for (int i = 0; i < 2500; ++i) Game->Frames.RunFrame(0.25f);
    EXPECT_EQ(At(2), DateTime());
}

TEST_F(Reminders, one_that_comes_while_the_player_is_here_is_planned_for_the_next_day) {
    Begin(DateTime::From(2026, 5, 1, 18));
    Game->Time.Set(DateTime::From(2026, 5, 2, 18));
    Outside.EventNotificationReceived.Raise(1);
    EXPECT_EQ(At(1), DateTime::From(2026, 5, 3, 18));
}

TEST_F(Reminders, of_free_cards_come_once_a_day) {
    Begin(DateTime::From(2026, 5, 1, 18));
    Begin(DateTime::From(2026, 5, 3, 22));
    EXPECT_EQ(At(4), DateTime::From(2026, 5, 4, 8));
    Outside.Status[4] = platform::NotificationStatus::Delivered;
    Begin(DateTime::From(2026, 5, 4, 13));
    EXPECT_EQ(At(4), DateTime());
    Begin(DateTime::From(2026, 5, 5, 13));
    EXPECT_EQ(At(4), DateTime::From(2026, 5, 5, 21));
}
