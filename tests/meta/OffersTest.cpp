#include "SavedGame.h"
#include "base/log/EngineLog.h"
#include "meta/cards/Collection.h"
#include "meta/player/Player.h"
#include "meta/player/SaveDocument.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/DailyReward.h"

using namespace meta;

namespace {

struct Offers : testing::Test {
    Offers() {
        EngineLog::SetOutput([](const EngineLog::Line&) {});
        Start();
    }
    ~Offers() override { EngineLog::SetOutput({}); }

    /// The program ends, and begins anew at that moment with what was saved.
    void Start(DateTime at = DateTime::From(2026, 5, 1, 13)) {
        if (Game) Game->Frames.RunFrame(0.1f);
        Game.reset();
        Game = std::make_unique<SavedGame>(Content);
        Game->Time.Set(at);
        Game->Get<ISessionService>();
    }
    static DateTime Day(int day, int hour = 13) { return DateTime::From(2026, 5, 1, hour) + TimeSpan::FromDays(day - 1); }

    const TestContent Content;
    std::unique_ptr<SavedGame> Game;
};

}   // namespace

TEST_F(Offers, the_calendar_goes_on_for_who_plays_each_day) {
    struct Visit {
        int Day, Hour;
        bool Restarts;
        int Offered;   // 0: nothing
        bool Takes = true;
    };
    const Visit visits[] = {
        {1, 13, true, 0},  {2, 13, true, 1},         {3, 9, true, 0},    // before its hour
        {4, 13, true, 2},  {5, 13, true, 3, false},  {6, 13, true, 3},   // not taken: it waits
        {7, 13, false, 4}, {8, 9, false, 0},         {9, 13, false, 5},  // the program stays open
        {10, 23, true, 6}, {11, 13, true, 7},        {11, 20, true, 0},
        {12, 13, true, 1}, {13, 13, true, 2},        {15, 13, true, 1},  // a day was missed
    };
    for (const auto& visit : visits) {
        SCOPED_TRACE("day " + std::to_string(visit.Day));
        if (visit.Restarts) Start(Day(visit.Day, visit.Hour));
        else Game->Time.Set(Day(visit.Day, visit.Hour));
        auto& calendar = Game->Get<IDailyRewardService>();
        const bool isOffered = calendar.NeedGetReward();
        EXPECT_EQ(isOffered ? calendar.CurrentModel().DayNumber : 0, visit.Offered);
        if (!isOffered || !visit.Takes) continue;
        EXPECT_FALSE(calendar.ApplyAndGetRewards().GetResult().empty());
        EXPECT_TRUE(calendar.ApplyAndGetRewards().GetResult().empty());
        EXPECT_FALSE(calendar.NeedGetReward());
    }
}

TEST_F(Offers, a_reward_of_the_calendar_is_saved_with_its_mark) {
    Start(Day(2));
    auto& calendar = Game->Get<IDailyRewardService>();
    ASSERT_TRUE(calendar.NeedGetReward());
    const int before = Game->Get<ICurrencyService>().Soft().Value();
    ASSERT_FALSE(calendar.ApplyAndGetRewards().GetResult().empty());
    Start(Day(2, 14));   // before anything was shown
    EXPECT_EQ(Game->Get<ICurrencyService>().Soft().Value(), before + 100);
    EXPECT_FALSE(Game->Get<IDailyRewardService>().NeedGetReward());
}
