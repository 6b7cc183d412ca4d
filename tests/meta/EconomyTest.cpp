/*
 * Runs the currency, card, experience, energy and advertisement services on a saved game whose
 * constants the test fixes. The fixture builds the game on these constants, lends it scripted
 * advertisements, and then fetches the purse and the energy service that the tests share. The
 * tests move the game's clock by hand or write into the player's state, act through the services,
 * and compare balances, the order of events, the log and what is still unsaved. An advertisement
 * stays open until the test ends it, so a task has to be ended before its result is read.
 */
#include "SavedGame.h"
#include "base/log/EngineLog.h"
#include "engine/ads/AdNetService.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/cards/CardsService.h"
#include "meta/cards/Collection.h"
#include "meta/player/Currency.h"
#include "meta/player/EnergyService.h"
#include "meta/player/ExperienceLevelBalanceService.h"
#include "meta/player/Player.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"

using namespace meta;

namespace {

/// Every advertisement is there, and ends as the test says.
struct SomeAds final : public virtual engine::IAdNetService {
    // Only the end of the show is left open: ShowTask hands out the task given at construction,
    // while the other tasks are done from the start.
    struct Handler final : public virtual engine::IAdvertisementAsyncHandler {
        explicit Handler(Task<> ending) : Ending(std::move(ending)) {}
        Task<> ShowTask() const override { return Ending; }
        Task<> OpenTask() const override { return Task<>::Done(); }
        Task<> CloseTask() const override { return Task<>::Done(); }
        Task<> ImpressionTask() const override { return Task<>::Done(); }
        void Dispose() override {}
        Task<> Ending;
    };

    bool IsAdvertisementAvailable() const override { return true; }
    bool GetAdAvailability(std::string_view) const override { return true; }
    Task<> InitializationTask() const override { return Task<>::Done(); }
    bool InternetConnected() const override { return true; }
    // Puts a new source in place for each show, so Ending belongs to the latest one. Whoever waits
    // for an earlier show can no longer be answered through it.
    Ref<engine::IAdvertisementAsyncHandler> Show(std::string_view, CancellationToken, float) override {
        ++Shown;
        Ending = {};
        return New<Handler>(Ending.GetTask());
    }
    CompletionSource<> Ending;
    int Shown = 0;
};

// The order of the members matters, since they are initialised as declared: the constants before
// the game that reads them, and the advertisements before they are lent out.
struct Economy : testing::Test {
    const TestContent Content{{"StartEnergy", "20"},
                              {"MaxEnergy", "20"},
                              {"EnergyForDungeon", "5"},
                              {"OneEnergyRestoreTime", "360"},
                              {"EnergyCurrencySmallPackRepairCost", "20"},
                              {"EnergyAdRepairValue", "5"},
                              {"EnergyAdRepairCountForDay", "3"},
                              {"AdvertisementCount", "10"},
                              {"AdvertisementTimeHours", "24"}};
    SavedGame Game{Content};
    SomeAds Ads;
    // A member for the sake of its side effect: the comma expression lends Ads to the game and
    // yields true. It stands before Purse and Energy, so that the scripted advertisements are in
    // place before those services are fetched.
    const bool HasAds = (Game.Services->Borrow<SomeAds, engine::IAdNetService>(Ads), true);
    ICurrencyService& Purse = Game.Get<ICurrencyService>();
    IEnergyService& Energy = Game.Get<IEnergyService>();
};

struct Advertisements : Economy {
    // Starts a show, ends it well and returns what the service made of it. The ending has to come
    // between the two, because the task is open until then.
    bool Watch() {
        const auto watched = Game.Get<IAdvertisementService>().ShowRewardAsync();
        Ads.Ending.TrySetResult();
        return watched.GetResult();
    }
};

}   // namespace

TEST_F(Economy, upgrades_alone_raise_the_player_until_every_card_is_at_its_highest_level) {
    auto& cards = Game.Get<IPlayerCardsService>();
    auto& level = Game.Get<IExperienceLevelService>();
    // The missing cards come first, one of each; the next loop then finds them among the available
    // ones and gives them copies, too.
    for (const auto& card : cards.UnAvailableCards()) cards.AddCard(card->Type(), 1, CardObtaining::Battle);
    for (const auto& card : cards.AvailableCards()) cards.AddCard(card->Type(), 10'000, CardObtaining::Battle);
    Purse.ChangeCurrencyValue(CurrencyType::Soft, 1'000'000'000, "test");
    // Read after the gifts and before the first upgrade, so that the difference below is made of
    // level rewards alone.
    const int hard = Purse.Hard().Value();

    // Makes the first upgrade it finds and returns true; false means that no card can go on. A
    // card at its limit has to throw when it is tried all the same. Upgrades for gems are passed
    // over, because they would spoil the count of gems below.
    const auto upgradeOne = [&] {
        for (const auto& card : cards.AvailableCards()) {
            const auto info = card->UpgradeInfo();
            if (card->LevelLimitReached()) EXPECT_THROW(cards.UpgradeCard(*card), std::logic_error);
            if (!info.CanUpgrade() || card->LevelLimitReached() || info.CurrencyType == CurrencyType::Hard) continue;
            cards.UpgradeCard(*card);
            return true;
        }
        return false;
    };
    while (level.CurrentLevel() < 5) ASSERT_TRUE(upgradeOne()) << "stuck at level " << level.CurrentLevel();
    // The row of a level is at its number less one: levels[4] belongs to level 5, and the rewards
    // for levels 2 to 5 are in rows 1 to 4.
    const auto levels = Game.Get<engine::IJsonSettingLoader>().GetData<ExperienceLevelDef>();
    EXPECT_EQ(level.CurrentLevelHp(), levels[4].Hp);
    int gems = 0;
    for (int reached = 2; reached <= 5; ++reached) gems += levels[reached - 1].HardRewardValue;
    EXPECT_EQ(Purse.Hard().Value() - hard, gems);

    while (upgradeOne()) {}
    // No upgrade for coins is left now. A card that is neither at its highest level nor priced in
    // gems would be held back by the player's level, with nothing left to raise it.
    for (const auto& card : cards.AvailableCards()) {
        const auto info = card->UpgradeInfo();
        EXPECT_TRUE(info.MaxLevel || info.CurrencyType == CurrencyType::Hard)
            << card->GetStats().Name << " stays at level " << info.CurrentLevel << ", the player at "
            << level.CurrentLevel();
    }
}

TEST_F(Economy, experience_leads_from_level_to_level) {
    const auto& levels = Game.Get<ExperienceLevelBalanceService>();
    int total = 0;
    // Walks the levels from the bottom, with total as the experience at which the present level
    // began. Each span has to start where the last one ended, the first at 0, so that there is
    // neither a gap nor an overlap.
    for (int level = 1; level < levels.MaxLevel(); ++level) {
        const auto way = levels.GetExperienceThreshold(level + 1);
        EXPECT_EQ(way.Low, total);
        // The upper end belongs to the next level: one point less still gives the old level, while
        // exactly way.Up gives the health of the new one.
        EXPECT_EQ(levels.CalculateLevel(way.Up - 1), level);
        EXPECT_EQ(levels.CalculateHpByExperience(way.Up), levels.CalculateHpByLevel(level + 1));
        total = way.Up;
    }
    // Experience beyond the last threshold adds no further level.
    EXPECT_EQ(levels.CalculateLevel(total + 1), levels.MaxLevel());
    EXPECT_EQ(levels.GetExperienceThreshold(levels.MaxLevel() + 1).Up, total);   // a full bar
    // Levels count from 1, so 0 is refused and not read as a row.
    EXPECT_THROW(levels.CalculateHpByLevel(0), std::invalid_argument);
}

TEST_F(Economy, a_raised_card_brings_its_experience_before_it_costs_its_price) {
    auto& cards = Game.Get<IPlayerCardsService>();
    auto& level = Game.Get<IExperienceLevelService>();
    const auto card = cards.GetCardOrDefault(CardType::StrongAttack);
    // The first row holds the copies and the price for the step from level 1 to 2.
    const auto row = Game.Get<engine::IJsonSettingLoader>().GetData<CardLevelDef>()[0];
    cards.AddCard(CardType::StrongAttack, row.CommonCardToUpgrade, CardObtaining::Battle);
    // One point short of the next level, so that the experience of a single upgrade is enough to
    // cross it.
    level.ExperienceUp(level.LevelExperienceMax() - 1);

    // All listeners write into one list, so their order among each other is compared, not just
    // that they were called. The level and its gems have to come before the coins are taken, and
    // the card changes before the upgrade is announced.
    std::vector<std::string> story;
    level.LevelUpEvent().SubscribeForever([&] { story.push_back("level"); });
    Purse.EventCurrencyChanged().SubscribeForever([&](const CurrencyChangeParams& change) {
        story.push_back(EnumText(change.CurrencyType) + " " + std::to_string(change.Delta));
    });
    card->EventChange().SubscribeForever(
        [&](const ICardModel& now) { story.push_back("card " + std::to_string(now.GetStats().Level)); });
    cards.UpgradeCardEvent().SubscribeForever([&] { story.push_back("upgrade"); });

    cards.UpgradeCard(*card);
    EXPECT_EQ(story,
              (std::vector<std::string>{"level", "Hard " + std::to_string(level.GetRewardValue(2)),
                                        "Soft -" + std::to_string(row.CommonSoftToUpgrade), "card 2", "upgrade"}));
    // Exactly the copies of one upgrade were added, so none is left. The second try throws before
    // it tells anybody: the story keeps its five entries, and the last logged event is still that
    // of the first upgrade.
    EXPECT_EQ(card->CurrentCount(), 0);
    EXPECT_THROW(cards.UpgradeCard(*card), std::logic_error);
    EXPECT_EQ(story.size(), 5u);
    EXPECT_EQ(Game.Analytics.Events.back(),
              (scripted::LoggedEvent{"upgrade_card_StrongAttack", {{"Level", 2}, {"InDeck", "False"}}}));
}

TEST_F(Economy, a_purse_neither_turns_over_nor_falls_below_nothing) {
    // The output is set through a static call and would outlast the test; the last line therefore
    // puts an empty one in its place.
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    // Twice 2,000,000,000 would be 4,000,000,000, more than an int can hold. The balance has to
    // stop at the highest int, 2,147,483,647, and not turn negative.
    Purse.ChangeCurrencyValue(CurrencyType::Soft, 2'000'000'000, "test");
    Purse.ChangeCurrencyValue(CurrencyType::Soft, 2'000'000'000, "test");
    EXPECT_EQ(Purse.Soft().Value(), 2'147'483'647);
    // One gem more than there is: a payment is refused as a whole. A plain change by -1000, on the
    // other hand, goes through and stops at 0, while the log keeps the -1000 that was asked for.
    EXPECT_FALSE(Purse.TryPay(CurrencyType::Hard, Purse.Hard().Value() + 1, "test"));
    Purse.ChangeCurrencyValue(CurrencyType::Hard, -1000, "test");
    EXPECT_EQ(Purse.Hard().Value(), 0);
    EXPECT_EQ(Game.Analytics.Events.back(),
              (scripted::LoggedEvent{"hard_expense", {{"Source", "test"}, {"Value", -1000}}}));
    EngineLog::SetOutput({});
}

TEST_F(Economy, energy_comes_back_with_the_clock) {
    constexpr int kPoint = 360;   // seconds
    // Stored and Seconds are put into the saved state; Now and ToNext are what the service has to
    // make of them.
    struct Case {
        const char* What;
        int Stored, Seconds;   // since the last change
        int Now, ToNext;
    };
    // One point takes 360 seconds. After 359 nothing is added and 1 second is left; after 1440
    // there are 4 + 4 = 8 points and a whole interval lies ahead. From 20 points on there is
    // nothing to wait for, so the answer is 0, and 32 is not cut down to 20.
    for (const Case& it : std::vector<Case>{
             {"a part of a point", 4, kPoint - 1, 4, 1},
             {"four points", 4, 4 * kPoint, 8, kPoint},
             {"to the brim", 4, 100 * kPoint, 20, 0},
             {"what was bought stays", 32, 100 * kPoint, 32, 0},
             {"a clock that was set back gives nothing", 4, -2'000'000, 4, kPoint},
             {"a clock at the end of its days", 4, 2'000'000'000, 20, 0},
         }) {
        SCOPED_TRACE(it.What);
        auto& state = Game.Player().EnergyState;
        state.Energy = it.Stored;
        // The last change is moved, not the clock. A negative number of seconds puts it into the
        // future, just as a clock that was set back would.
        state.LastEnergyChange = (Game.Time.Now() - TimeSpan::FromSeconds(it.Seconds)).Ticks;
        EXPECT_EQ(Energy.Energy(), it.Now);
        EXPECT_EQ(Energy.SecondsBeforeRestoreNext(), it.ToNext);
    }
    // Only the number is set. The long time since the last change, left over from the last case,
    // fills it up to 20.
    Game.Player().EnergyState.Energy = 3;
    int told = 0;
    Energy.EventEnergyChanged().SubscribeForever([&](const EventEnergyChangedParam& change) {
        EXPECT_EQ(change.CurrentValue, change.OldValue + change.DeltaValue);
        told += change.DeltaValue;
    });
    Energy.OnStartDungeon();   // 20 by now
    // Only the price is announced. If the points that came back with time were told as well, the
    // sum would be 17 - 5 = 12.
    EXPECT_EQ(told, -5);
    EXPECT_EQ(Game.Player().EnergyState.Energy, 15);
    // Paying from a full store starts a new interval from this moment; the long time before it
    // must not count again.
    EXPECT_EQ(Energy.SecondsBeforeRestoreNext(), kPoint);
}

TEST_F(Economy, a_dungeon_is_not_entered_without_its_energy) {
    // SpendEnergy is called on the class itself, so the reference is cast; a service of another
    // class would throw here.
    auto& energy = dynamic_cast<EnergyService&>(Energy);
    auto& state = Game.Player().EnergyState;
    // With the last change at this very moment, no point comes back by time and the stored numbers
    // hold.
    state.LastEnergyChange = Game.Time.Now().Ticks;
    for (const int torches : {4, 5}) {
        state.Energy = torches;
        EXPECT_EQ(Energy.EnoughEnergyToBattle(), torches == 5);
    }
    state.Energy = 6;
    // From 6 to 20 there are 14 points missing, each of them a whole interval.
    EXPECT_EQ(Energy.SecondsBeforeFullRestore(), 14 * Energy.OneEnergyRestoreTime());
    energy.SpendEnergy();
    // The price has to be written at once, with nothing left waiting. One point remains of the
    // six, so the next try throws and must leave that point alone.
    EXPECT_EQ(Game.Unsaved(), Json::array());
    EXPECT_THROW(energy.SpendEnergy(), std::logic_error);
    EXPECT_EQ(Energy.Energy(), 1);
}

TEST_F(Economy, energy_is_only_sold_for_gems_that_are_there) {
    // Brings the balance to exactly 25 gems, whatever the player started with: enough for one
    // small pack and not for two.
    Purse.ChangeCurrencyValue(CurrencyType::Hard, 25 - Purse.Hard().Value(), "test");
    const auto small = Energy.GetEnergyOfferData(false);
    EXPECT_TRUE(Energy.TryBuyForCurrency(small.Cost, small.Value));
    EXPECT_FALSE(Energy.TryBuyForCurrency(small.Cost, small.Value));
    EXPECT_EQ(Purse.Hard().Value(), 25 - small.Cost);
    // What is bought goes on top of the full 20; the maximum only limits what comes back by time.
    EXPECT_EQ(Energy.Energy(), 20 + small.Value);
}

TEST_F(Advertisements, are_ten_in_a_day_that_begins_with_the_first) {
    const auto isAvailable = [&] { return Game.Get<IAdvertisementService>().IsRewardedAvailable(); };
    const DateTime first = Game.Time.Now();
    // The views are an hour apart, so after the tenth the clock stands ten hours past the first,
    // well inside its day.
    for (int i = 0; i < 10; ++i) {
        EXPECT_TRUE(Watch());
        Game.Time.Advance(TimeSpan::FromHours(1));
    }
    EXPECT_EQ(Game.Unsaved(), Json::array());
    EXPECT_FALSE(isAvailable());
    // Refused before any show is started, as the unchanged count of 10 tells.
    EXPECT_FALSE(Game.Get<IAdvertisementService>().ShowRewardAsync().GetResult());
    EXPECT_EQ(Ads.Shown, 10);
    // A clock that stands before the first view must not open a new day either.
    Game.Time.Set(first - TimeSpan::FromDays(1));
    EXPECT_FALSE(isAvailable());

    // Exactly 24 hours after the first view the next day may begin, and this view is its first.
    Game.Time.Set(first + TimeSpan::FromHours(24));
    EXPECT_TRUE(Watch());
    // What is left over when a day ends stays, and no new day begins for it.
    Game.Time.Advance(TimeSpan::FromHours(25));
    for (int i = 0; i < 9; ++i) EXPECT_TRUE(Watch());
    // One view and nine more make ten, so that day is used up; but its 24 hours are long over, and
    // the next one is open at once.
    EXPECT_TRUE(isAvailable());
}

TEST_F(Advertisements, refill_three_times_a_day_and_only_when_watched_to_the_end) {
    const auto refill = [&] { return Energy.TryBuyEnergyForAds(); };
    EXPECT_EQ(Energy.LostEnergyAdRepairCountForDay(), 3);
    const std::exception_ptr failures[] = {std::make_exception_ptr(std::runtime_error("Showing failed.")),
                                           std::make_exception_ptr(engine::AdFailedInitializeException()),
                                           std::make_exception_ptr(engine::AdUserCanceledException()),
                                           std::make_exception_ptr(engine::AdShowTimeoutException()),
                                           std::make_exception_ptr(engine::InternetConnectionFailedException())};
    // A show that fails in whatever way listed here gives false instead of letting the exception
    // out, and it uses up none of the three refills: all three still succeed afterwards.
    for (const auto& failure : failures) {
        const auto broken = refill();
        Ads.Ending.TrySetException(failure);
        EXPECT_FALSE(broken.GetResult());
    }
    for (int i = 0; i < 3; ++i) {
        const auto refilled = refill();
        Ads.Ending.TrySetResult();
        EXPECT_TRUE(refilled.GetResult());
    }
    // Three refills of 5 points go above the maximum of 20, as bought energy does.
    EXPECT_EQ(Energy.Energy(), 20 + 3 * 5);
    EXPECT_FALSE(refill().GetResult());
    // The refills go by the calendar day, unlike the advertisements, whose day runs from the first
    // view: a minute before midnight none is left, at midnight all three are back.
    Game.Time.Set(DateTime::From(2026, 5, 1, 23, 59));
    EXPECT_EQ(Energy.LostEnergyAdRepairCountForDay(), 0);
    Game.Time.Advance(TimeSpan::FromMinutes(1));
    EXPECT_EQ(Energy.LostEnergyAdRepairCountForDay(), 3);
}
