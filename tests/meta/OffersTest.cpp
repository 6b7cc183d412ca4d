/*
 * Leads a player through the daily calendar and the offers of the shop on a clock that the tests
 * set by hand. Start plays a restart: it checks that nothing is left unsaved, drops the game and
 * builds another one from the save. References to services have to be fetched again after it. The
 * tests suggest, buy, deliver or ignore offers, move the clock to just before and exactly on a
 * limit, and look at which models the shop still gives out. Purchases work on a model that was
 * read earlier, so several tests let the shop change between showing and buying.
 */
#include "ErrorOf.h"
#include "SavedGame.h"
#include "base/log/EngineLog.h"
#include "meta/cards/Collection.h"
#include "meta/player/Player.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/DailyReward.h"
#include "meta/shop/InApp.h"
#include "meta/shop/Offers.h"
#include "meta/shop/offers/UniqueOfferService.h"
#include "meta/worlds/Worlds.h"
#include "rules/CardType.h"

using namespace meta;

namespace {

// Silences the log for the time of a test; the destructor puts an empty output back, also when a
// test stops early.
struct Offers : testing::Test {
    Offers() {
        EngineLog::SetOutput([](const EngineLog::Line&) {});
        Start();
    }
    ~Offers() override { EngineLog::SetOutput({}); }

    /// The program ends, and begins anew at that moment with what was saved.
    void Start(DateTime at = DateTime::From(2026, 5, 1, 13)) {
        // There is no game yet when the constructor calls this. Later on, a change that nobody has
        // written would be lost with the old game, so it fails the test here.
        if (Game) EXPECT_EQ(Game->Unsaved(), Json::array());
        // The old game has to be gone before the next one is built; the assignment alone would let
        // both live for a moment.
        Game.reset();
        Game = std::make_unique<SavedGame>(Content);
        Game->Time.Set(at);
        // Fetched only to bring the session service into being, and after the clock is set, so
        // that it starts at the right moment.
        Game->Get<ISessionService>();
    }
    // Day 1 is the first of May 2026. Numbers below 1 lead back into the time before it: Day(-30)
    // is 31 days earlier.
    static DateTime Day(int day, int hour = 13) {
        return DateTime::From(2026, 5, 1, hour) + TimeSpan::FromDays(day - 1);
    }

    // The times of the personal offers are minutes: it lasts 720, half a day, and has to wait for
    // 2880, two days, after the first offer. A reward time of 00:00:00 lets the calendar open at
    // midnight.
    const TestContent Content{{"RewardShowTime", "00:00:00"},
                              {"MiniSpecialOfferTimeout", "1440"},
                              {"DailySpecialOfferTimeout", "2880"},
                              {"PersonalOfferCounters", "PersonalBlades: 60, PersonalFire: 60, PersonalStorm: 60"},
                              {"PersonalOfferTimer", "720"},
                              {"PersonalOfferTimeOut", "2880"},
                              {"PersonalOfferWinTimeOut", "20"},
                              {"CommonCardUsingValue", "1"}};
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
    // Seven days make a round: day 9 offers 7, day 10 offers 1 again. Days go by the calendar and
    // not by 24 hours, so an hour after 23:00 the next reward is there, while at 20:00 of the same
    // day there is none. Without a visit on day 13 the round starts over on day 14.
    const Visit visits[] = {
        {1, 13, true, 0},  {2, 13, true, 1},        {3, 9, true, 2},     // in the morning, too
        {4, 13, true, 3},  {5, 13, true, 4, false}, {6, 13, true, 4},    // not taken: it waits
        {7, 13, false, 5}, {8, 9, false, 6},        {9, 13, false, 7},   // the program stays open
        {10, 23, true, 1}, {11, 0, true, 2},        {11, 20, true, 0},
        {12, 13, true, 3}, {14, 13, true, 1},   // a day was missed
    };
    for (const auto& visit : visits) {
        SCOPED_TRACE("day " + std::to_string(visit.Day));
        if (visit.Restarts) {
            // Opening the program and closing it without taking the reward must neither use up the
            // day nor move the calendar on.
            Start(Day(visit.Day, visit.Hour));   // closed at once, and opened again
            Start(Day(visit.Day, visit.Hour));
        } else {
            Game->Time.Set(Day(visit.Day, visit.Hour));
        }
        auto& calendar = Game->Get<IDailyRewardService>();
        const bool isOffered = calendar.NeedGetReward();
        EXPECT_EQ(isOffered ? calendar.CurrentModel().DayNumber : 0, visit.Offered);
        // A reward that is left lying is offered again at the next visit, still as the same day of
        // the round.
        if (!isOffered || !visit.Takes) continue;
        EXPECT_FALSE(calendar.ApplyAndGetRewards().GetResult().empty());
        // The second call on the same day has to come back empty, not with the reward once more.
        EXPECT_TRUE(calendar.ApplyAndGetRewards().GetResult().empty());
        EXPECT_FALSE(calendar.NeedGetReward());
    }
}

TEST_F(Offers, a_reward_may_have_its_hour) {
    // The constructor has already started a game with the old hour, so the constant is changed
    // first and a new game is built on it.
    Content.SetConstant("RewardShowTime", "12:00:00");
    Start(Day(2, 9));
    EXPECT_FALSE(Game->Get<IDailyRewardService>().NeedGetReward());
    // The hour itself already counts: at exactly 12:00 the reward is there.
    Game->Time.Set(Day(2, 12));
    EXPECT_TRUE(Game->Get<IDailyRewardService>().NeedGetReward());
}

TEST_F(Offers, developers_may_choose_the_day_of_the_calendar) {
    Start(Day(2));
    ASSERT_TRUE(Game->Get<IDailyRewardService>().NeedGetReward());
    ASSERT_FALSE(Game->Get<IDailyRewardService>().ApplyAndGetRewards().GetResult().empty());
    // Today's reward is already taken. The reset has to offer one again on the same day, and it
    // has to be the sixth.
    Game->Get<IDailyRewardTestService>().ResetState(6);
    ASSERT_TRUE(Game->Get<IDailyRewardService>().NeedGetReward());
    EXPECT_EQ(Game->Get<IDailyRewardService>().CurrentModel().DayNumber, 6);
}

TEST_F(Offers, a_reward_of_the_calendar_is_saved_with_its_mark) {
    Start(Day(2));
    auto& calendar = Game->Get<IDailyRewardService>();
    ASSERT_TRUE(calendar.NeedGetReward());
    // Worked out before the reward is taken: the coins of now and those of the first day's
    // booster. The first reward comes on day 2, as the calendar test above shows.
    const int coins =
        Game->Get<ICurrencyService>().Soft().Value() + Game->Get<BoosterService>().GetBooster("Day1").Def().Soft;
    ASSERT_FALSE(calendar.ApplyAndGetRewards().GetResult().empty());
    // Coins and mark have to be saved together. With only the coins the reward could be taken
    // twice; with only the mark it would be lost.
    Start(Day(2, 14));   // before anything was shown
    EXPECT_EQ(Game->Get<ICurrencyService>().Soft().Value(), coins);
    EXPECT_FALSE(Game->Get<IDailyRewardService>().NeedGetReward());
}

TEST_F(Offers, each_day_has_its_offers) {
    // Lists what can be bought now, by name and in a fixed order. It also suggests each offer that
    // was not suggested yet, as the shop's page would. That may start its time, so calling this
    // changes the state that later days rely on.
    const auto onSale = [this] {
        std::string list;
        auto& shop = Game->Get<IOfferMetaService>();
        for (const char* name : {"StarterOffer", "MiniSpecial", "Personal", "DailySpecial", "FreeBooster"}) {
            auto& offer = shop.GetTimedOffer(name);
            const auto model = offer.CurrentModel();
            if (!model || !model->CanBuy) continue;
            if (!offer.Suggested()) {
                Game->Frames.RunFrame(0.1f);   // what changes now has to ask for its own write
                offer.OnSuggested();
                EXPECT_EQ(Game->Unsaved(), Json::array()) << "its time may have begun";
            }
            list += (list.empty() ? "" : " ") + model->Id();
        }
        return list;
    };
    // Before the dungeon is passed there is only the gift.
    EXPECT_EQ(onSale(), "FreeBooster");
    auto& universe = Game->Get<IUniverseService>();
    universe.MarkDungeonPass(*universe.GetDungeon("Dungeon0.2"));
    Game->Get<IOfferMetaService>().OnDungeonPass("Dungeon0.2");

    // Turns the minutes of the first offer into days. It begins on day 1, so this is also the
    // number of the last day on which it is still there.
    const int last = Game->Get<BoosterService>().GetBooster("StarterOffer").Def().TimerDuration / (24 * 60);
    // After the first offer there is a pause of a day, then the small special for a day, then
    // another pause. From then on three specials take turns day by day, so the blades are back
    // after three days.
    const std::pair<int, std::string> days[] = {{1, "StarterOffer FreeBooster"},
                                                {last, "StarterOffer FreeBooster"},
                                                {last + 1, "FreeBooster"},   // over
                                                {last + 2, "MiniSpecial FreeBooster"},
                                                {last + 3, "FreeBooster"},   // over, too
                                                {last + 5, "SpecialBlades FreeBooster"},
                                                {last + 6, "SpecialFire FreeBooster"},
                                                {last + 7, "SpecialStorm FreeBooster"},
                                                {last + 8, "SpecialBlades FreeBooster"}};
    for (const auto& [day, expected] : days) {
        // The visits after day 1 come an hour later than its 13:00. On day last + 1 the first
        // offer has therefore been over for an hour, while on day last it still runs.
        Start(Day(day, day == 1 ? 13 : 14));
        EXPECT_EQ(onSale(), expected) << "day " << day;
        auto& shop = Game->Get<IOfferMetaService>();
        const auto gift = shop.GetOfferModel("FreeBooster");
        // The same model is used twice: the second purchase on one day has to be refused, although
        // the model was read when the gift was still there.
        EXPECT_TRUE(shop.TryPurchaseOffer(gift).GetResult().Success);
        EXPECT_FALSE(shop.TryPurchaseOffer(gift).GetResult().Success);
        EXPECT_FALSE(shop.GetOfferModel<IFreeOfferModel>("FreeBooster").Available());
    }

    // Gifts are no change of the deck: the lesson about it is still to come.
    EXPECT_FALSE(Game->Get<IPlayerCardsService>().HasNotDefaultDeckChange());

    // Who fights with blades is offered blades, and nothing else at that time.
    auto& player = Game->Get<IPersonalOfferCalculationService>();
    // Sixty uses of one point each reach the 60 set for the blades.
    for (int i = 0; i < 60; ++i) player.OnUseAbility(CardType::StrongAttack);
    // The gift of this day was taken in the loop, and the daily special steps back while a
    // personal offer runs.
    EXPECT_EQ(onSale(), "PersonalBlades");
    // Twenty victories end the personal offer. One more use is far from the next 60, so no new one
    // takes its place and the daily special is back.
    for (int i = 0; i < 20; ++i) player.OnLevelComplete(true);
    player.OnUseAbility(CardType::StrongAttack);   // the first of many for the next one
    EXPECT_EQ(onSale(), "SpecialBlades");
}

TEST_F(Offers, the_gift_comes_back_at_its_hour) {
    // For the gift this number is an hour of the day, not a length in minutes as for the first
    // offer.
    const int hour = Game->Get<BoosterService>().GetBooster("FreeBooster").Def().TimerDuration;
    // Each pair holds the moment of taking and the moment of return. The very first gift, taken
    // two hours early, is back on the same day. The third is taken two hours early as well, but
    // comes back only on the next day.
    const std::pair<DateTime, DateTime> visits[] = {{Day(1, hour - 2), Day(1, hour)},   // the very first one
                                                    {Day(1, hour + 1), Day(2, hour)},
                                                    {Day(3, hour - 2), Day(4, hour)}};
    for (const auto& [taken, back] : visits) {
        SCOPED_TRACE(FormatIso(taken));
        Start(taken);
        auto& shop = Game->Get<IOfferMetaService>();
        auto& gift = shop.GetOfferModel<IFreeOfferModel>("FreeBooster");
        shop.OnOfferShow("FreeBooster");
        EXPECT_TRUE(gift.Shown() && gift.Available());
        shop.OnOfferSelect("FreeBooster");
        EXPECT_TRUE(shop.TryPurchaseOffer(shop.GetOfferModel("FreeBooster")).GetResult().Success);
        EXPECT_EQ(shop.GetOfferModel("FreeBooster").TimeLeft, back - taken);
        // One second before the hour there is nothing to take; at the hour itself the gift is
        // back.
        Game->Time.Set(back - TimeSpan::FromSeconds(1));
        EXPECT_FALSE(shop.GetOfferModel("FreeBooster").CanBuy);
        Game->Time.Set(back);
        EXPECT_TRUE(shop.GetOfferModel("FreeBooster").CanBuy);
        // The new gift counts as not shown, although the last one had been.
        EXPECT_TRUE(gift.Available() && !gift.Shown());
    }
}

TEST_F(Offers, that_fit_the_player_wait_until_the_first_one_is_long_over) {
    auto& shop = Game->Get<IOfferMetaService>();
    auto& personal = shop.GetTimedOffer("Personal");
    const auto fight = [this] {
        for (int i = 0; i < 60; ++i) Game->Get<IPersonalOfferCalculationService>().OnUseAbility(CardType::Grenade);
    };
    shop.OnDungeonPass("Dungeon0.2");
    // These sixty uses must not bring a personal offer: the first offer has begun with the dungeon
    // but was not suggested to the player yet.
    fight();   // nobody has shown him the first one yet
    shop.OnOfferSuggested(shop.StartedOfferId());
    Game->Time.Set(Day(2));
    // Delivered on day 2 at 13:00, so the 2880 minutes are over on day 4 at 13:00. Counting from
    // the planned end of the first offer would give a later time.
    shop.OnDelivered(*shop.GetOfferModel("StarterOffer").Booster, {});   // two days from now on, not from its end
    Game->Time.Set(Day(4, 12));
    EXPECT_EQ(Game->Player().PersonalOfferState.CurrentActiveOfferId, "");
    fight();
    // The uses are enough, but an hour is missing. Once it is over, the offer appears without
    // another fight.
    EXPECT_FALSE(personal.CurrentModel());
    Game->Time.Set(Day(4, 13));
    ASSERT_TRUE(personal.CurrentModel());
    EXPECT_FALSE(shop.TryPurchaseOffer(*personal.CurrentModel()).GetResult().Success);   // gems are missing
    EXPECT_FALSE(personal.CurrentModel());                                               // he has had his chance
}

TEST_F(Offers, that_fit_the_player_wait_for_the_end_of_a_first_one_that_he_let_go) {
    auto& shop = Game->Get<IOfferMetaService>();
    shop.OnDungeonPass("Dungeon0.2");
    shop.OnOfferSuggested(shop.StartedOfferId());
    // Nobody buys the first offer here, so the two days run from its end.
    const DateTime end = shop.GetOfferModel<IStartedOfferModel>(shop.StartedOfferId()).FinishTime();
    // One minute short of two days, sixty uses bring nothing; at exactly two days the same sixty
    // bring the offer.
    for (const int minutes : {2879, 2880}) {
        Game->Time.Set(end + TimeSpan::FromMinutes(minutes));
        for (int i = 0; i < 60; ++i) Game->Get<IPersonalOfferCalculationService>().OnUseAbility(CardType::Grenade);
        EXPECT_EQ(bool(shop.GetTimedOffer("Personal").CurrentModel()), minutes == 2880);
    }
}

TEST_F(Offers, that_fit_the_player_end_with_their_purchase_their_time_or_enough_wins) {
    auto& shop = Game->Get<IOfferMetaService>();
    auto& player = Game->Get<IPersonalOfferCalculationService>();
    // This helper and the two after it do nothing yet but return an action, so that the table
    // below can hold what is to happen. This one delivers a booster directly, without payment.
    const auto buy = [&](const char* id) {
        return [&shop, id] { shop.OnDelivered(*shop.GetOfferModel(id).Booster, {}); };
    };
    const auto end = [&player](int fights, bool win) {
        return [&player, fights, win] {
            for (int i = 0; i < fights; ++i) player.OnLevelComplete(win);
        };
    };
    const auto wait = [this](int minutes) {
        return [this, minutes] { Game->Time.Advance(TimeSpan::FromMinutes(minutes)); };
    };
    // Bought on day 1 at 13:00, so that on day 3 at 13:00 the two days of waiting are just over.
    buy("StarterOffer")();
    Game->Time.Set(Day(3));
    // The rows build on one another. The offer of the first row outlives another purchase and
    // twenty defeats, and ends after 719 + 1 = 720 minutes. The next one lasts through 19
    // victories and ends with the twentieth; the last one ends with its own purchase.
    const struct {
        const char* Event;
        std::function<void()> Happen;
        bool Stays;
    } story[] = {{"another purchase", buy("PackFire"), true},
                 {"lost fights", end(20, false), true},
                 {"half a day but a minute", wait(719), true},
                 {"half a day", wait(1), false},
                 {"19 wins", end(19, true), true},
                 {"20 wins", end(1, true), false},
                 {"its purchase", buy("PersonalBlades"), false}};
    for (const auto& [event, happen, stays] : story) {
        // Brings a new offer if the last row ended one. If one is still running, the sixty uses
        // must not prolong it, or half a day would not end it.
        for (int i = 0; i < 60; ++i) player.OnUseAbility(CardType::StrongAttack);
        EXPECT_EQ(Game->Unsaved(), Json::array());
        happen();
        // What happens has to be written at once, whether it ends the offer or not.
        EXPECT_EQ(Game->Unsaved(), Json::array()) << event;
        EXPECT_EQ(bool(shop.GetTimedOffer("Personal").CurrentModel()), stays) << event;
    }
}

TEST_F(Offers, of_the_day_come_again_when_a_wrong_clock_is_set_right) {
    auto& universe = Game->Get<IUniverseService>();
    universe.MarkDungeonPass(*universe.GetDungeon("Dungeon0.2"));
    // Puts the first offer and the small special long into the past, because the daily special
    // comes only after them.
    Game->Player().OffersState.StartedOfferState = {.Purchased = true, .PurchasedTime = Day(-30).Ticks};
    Game->Player().MiniSpecialOfferState = {.Suggested = true, .StartTime = Day(-30)};
    auto& shop = Game->Get<IOfferMetaService>();
    // On day 1000 everything is bought, then the clock goes back to day 1. The marks of those
    // purchases now lie far in the future, and must not keep the offers shut until then.
    for (const int day : {1000, 1}) {
        Game->Time.Set(Day(day));
        for (const char* name : {"FreeBooster", "DailySpecial"}) {
            const auto model = shop.GetTimedOffer(name).CurrentModel();
            ASSERT_TRUE(model && model->CanBuy) << "day " << day;
            // Delivered without payment, which is enough to mark the offer as taken for that day.
            shop.OnDelivered(*model->Booster, {});
        }
        const auto card = shop.GetOfferModel("DailyCard1");
        ASSERT_TRUE(card.CanBuy) << "day " << day;
        shop.OnDelivered(*card.Booster, {});
    }
}

TEST_F(Offers, a_year_of_cards_never_repeats_yesterdays_and_never_runs_dry) {
    std::vector<CardType> yesterday;
    for (int day = 1; day <= 365; ++day) {
        // A restart each 30 days: yesterday's cards have to be known from the save as well, not
        // just from memory.
        if (day % 30 == 0) Start(Day(day));
        Game->Time.Set(Day(day));
        std::vector<CardType> today;
        for (auto* offer : Game->Get<IOfferMetaService>().GetOfferModels<UniqueOfferService>()) {
            const auto model = offer->Model();
            ASSERT_TRUE(model.CanBuy && model.Card);
            // The product is above zero only if neither the number of cards nor the price is zero.
            EXPECT_GT(model.Card->Count * model.Cost.CostValue, 0);
            EXPECT_EQ(std::ranges::count(today, model.Card->CardType), 0);
            // Four cards a day, none twice and none of yesterday's: two days in a row need eight
            // different cards.
            EXPECT_EQ(std::ranges::count(yesterday, model.Card->CardType), 0) << "day " << day;
            today.push_back(model.Card->CardType);
        }
        EXPECT_EQ(today.size(), 4u);
        yesterday = today;
    }
}

TEST_F(Offers, the_card_shown_is_the_card_bought_and_only_once) {
    auto& shop = Game->Get<IOfferMetaService>();
    auto& purse = Game->Get<ICurrencyService>();
    purse.ChangeCurrencyValue(CurrencyType::Soft, 1000, "test");
    // A copy of the model, which stays as it was shown while the shop moves on to the next day.
    const auto shown = shop.GetOfferModel("DailyCard1");
    const int before = purse.Soft().Value();
    Game->Time.Set(Day(2));   // its popup stays open over midnight
    EXPECT_NE(shop.GetOfferModel("DailyCard1").Card->CardType, shown.Card->CardType) << "on the page behind it";
    const auto bought = shop.TryPurchaseOffer(shown).GetResult();
    ASSERT_TRUE(bought.Success);
    // Card and price come from the model that was shown, although the shop offers another card by
    // now.
    EXPECT_EQ(bought.Rewards.front().CardType, shown.Card->CardType);
    EXPECT_EQ(purse.Soft().Value(), before - shown.Cost.CostValue);

    // Yesterday's card must not use up today's: the new one can still be bought, and then once
    // only.
    const auto next = shop.GetOfferModel("DailyCard1");
    EXPECT_TRUE(next.CanBuy);
    EXPECT_NE(next.Card->CardType, shown.Card->CardType);
    EXPECT_TRUE(shop.TryPurchaseOffer(next).GetResult().Success);
    EXPECT_FALSE(shop.TryPurchaseOffer(next).GetResult().Success);
    EXPECT_FALSE(shop.GetOfferModel("DailyCard1").CanBuy);

    auto other = shop.GetOfferModel("DailyCard2");
    // The cost is changed in the copy alone. A daily card cannot be paid for in the store, so the
    // purchase ends in an error and not in a plain refusal.
    other.Cost.CostType = CostType::InApp;
    EXPECT_EQ(ErrorOf([&] { shop.TryPurchaseOffer(other).GetResult(); }),
              "This InApp is not supported in Unique offer");
}

TEST_F(Offers, the_second_pack_is_free_and_what_the_store_delivers_late_counts) {
    auto& shop = Game->Get<IOfferMetaService>();
    auto& purse = Game->Get<ICurrencyService>();
    const int price = shop.GetOfferModel("PackFire").Cost.CostValue;
    // Exactly enough gems for two packs.
    purse.ChangeCurrencyValue(CurrencyType::Hard, 2 * price - purse.Hard().Value(), "test");
    // What is left after each of three purchases: the first pays and leaves one price, the second
    // is free and changes nothing, the third pays and leaves 0.
    for (const int left : {price, price, 0}) {
        EXPECT_TRUE(shop.TryPurchaseOffer(shop.GetOfferModel("PackFire")).GetResult().Success);
        EXPECT_EQ(purse.Hard().Value(), left);
    }
    EXPECT_EQ(shop.PacksPurchasedCount(), 3);
    EXPECT_FALSE(Game->Player().RewardState.Loot.empty()) << "their kinds can be found from now on";

    shop.OnDungeonPass("Dungeon0.2");
    ASSERT_TRUE(shop.GetTimedOffer("StarterOffer").CurrentModel());
    // The store delivers the first offer without a purchase in the shop having been started. It
    // has to count as bought all the same, so the offer disappears.
    EXPECT_TRUE(Game->Get<BoosterService>().RestoreInApp("StarterOffer"));
    EXPECT_FALSE(shop.GetTimedOffer("StarterOffer").CurrentModel());
    Game->Time.Set(Day(9));
    EXPECT_FALSE(shop.GetTimedOffer("MiniSpecial").CurrentModel()) << "it is for who has let the first one go";
}

TEST_F(Offers, the_pack_shown_is_the_pack_bought_at_the_price_shown) {
    // The first offers are long over, and one pack was bought.
    auto& offers = Game->Player().OffersState;
    offers.StartedOfferState = {.TimerStarted = true, .TimerStartTime = Day(-30).Ticks, .OfferSuggested = true};
    // With one pack already bought the next one is free, which the model read below relies on.
    offers.CardsPackOfferState.Purchased.Set("PackBlades", 1);
    Game->Player().MiniSpecialOfferState = {.Suggested = true, .StartTime = Day(-20)};
    auto& universe = Game->Get<IUniverseService>();
    universe.MarkDungeonPass(*universe.GetDungeon("Dungeon0.2"));

    auto& shop = Game->Get<IOfferMetaService>();
    auto& special = shop.GetTimedOffer("DailySpecial");
    // Both models are read now and used only after the day has changed.
    const auto freePack = shop.GetOfferModel("PackStorm");
    const auto shown = *special.CurrentModel();
    EXPECT_EQ(shown.Id(), "SpecialBlades");
    // The special lasts until midnight, whenever it was first seen.
    EXPECT_EQ(shown.TimeLeft, Day(2, 0) - Game->Time.Now());
    Game->Time.Set(Day(2, 0));   // it turns over under the finger
    EXPECT_EQ(special.CurrentModel()->Id(), "SpecialFire");
    // The shop shows the fire by now, but the blades that were shown are delivered, with their
    // card in the rewards once.
    const auto bought = shop.TryPurchaseOffer(shown).GetResult();
    ASSERT_TRUE(bought.Success);
    EXPECT_EQ(std::ranges::count(bought.Rewards, CardType::StrongAttack, &CardReward::CardType), 1);
    EXPECT_TRUE(special.CurrentModel());   // today's is still to be had

    // Enough gems are put in that a pack charged by mistake would go through and show in the
    // balance.
    Game->Get<ICurrencyService>().ChangeCurrencyValue(CurrencyType::Hard, 500, "test");
    const int gems = Game->Get<ICurrencyService>().Hard().Value();
    // The model still says free, but the special was bought after it was read. The purchase is
    // refused; it must not turn into one for gems.
    EXPECT_EQ(freePack.Cost.CostType, CostType::Free);
    EXPECT_FALSE(shop.TryPurchaseOffer(freePack).GetResult().Success);   // nor does it cost what nobody has read
    EXPECT_EQ(Game->Get<ICurrencyService>().Hard().Value(), gems);
}

TEST_F(Offers, two_taps_pay_once) {
    // The store has to know the product before the service is fetched, and it reports that it is
    // ready only after two frames have run.
    Game->Store.OnSale.push_back({"StarterOffer", "0,99 EUR", {0.99, "EUR"}});
    Game->Get<IInAppService>();
    Game->Frames.RunFrame(0.1f);
    Game->Frames.RunFrame(0.1f);
    Game->Store.Ready.Raise();
    auto& shop = Game->Get<IOfferMetaService>();
    shop.OnDungeonPass("Dungeon0.2");
    const auto shown = *shop.GetTimedOffer("StarterOffer").CurrentModel();
    const int before = Game->Get<ICurrencyService>().Hard().Value();
    // This purchase stays open until the store completes it. The second tap falls into that time
    // and is refused at once, without waiting.
    const auto first = shop.TryPurchaseOffer(shown);
    EXPECT_FALSE(shop.TryPurchaseOffer(shown).GetResult().Success);
    Game->Store.Complete("StarterOffer");
    EXPECT_TRUE(first.GetResult().Success);
    // The old model is of no use after the purchase either: the store has sold once, and the gems
    // have come once.
    EXPECT_FALSE(shop.TryPurchaseOffer(shown).GetResult().Success);
    EXPECT_EQ(Game->Store.Bought.size(), 1u);
    EXPECT_EQ(Game->Get<ICurrencyService>().Hard().Value(), before + shown.Booster->Def().Hard);
}
