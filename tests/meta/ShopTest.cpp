/*
 * Buys with real money, gems and coins against a scripted store and checks what the player has
 * afterwards. The test plays the store's part: it raises Ready when prices are known, and then
 * Complete or PurchaseFailed for a product. A purchase in real money is a task that stays open
 * until one of these comes or the time runs out. Most amounts are read from the tables, so that a
 * new balance does not break the tests.
 */
#include "SavedGame.h"
#include "base/log/EngineLog.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/ui/InteractableGates.h"
#include "meta/cards/Collection.h"
#include "meta/heroes/Heroes.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/InAppService.h"
#include "meta/shop/UiFormatConfig.h"
#include "rules/CardType.h"

using namespace meta;

namespace {

struct SomeGate final : public engine::UsingSyncGate, public engine::IUiInteractableGate {};

struct Shop : testing::Test {
    // The products have to be on sale before Open raises Ready, because that is when their prices
    // are read.
    Shop() {
        EngineLog::SetOutput([](const EngineLog::Line&) {});
        for (const char* id : {"Gems1", "StarterOffer"}) Game.Store.OnSale.push_back({id, "0,99 EUR", {0.99, "EUR"}});
    }
    ~Shop() override { EngineLog::SetOutput({}); }

    // The service is asked for first, so that it exists and listens when the store says it is
    // ready. Tests that leave out this call see the shop without prices.
    void Open() {
        Game.Get<IInAppService>();
        Game.Frames.RunFrame(0.1f);
        Game.Frames.RunFrame(0.1f);
        Game.Store.Ready.Raise();
    }
    int Hard() { return Game.Get<ICurrencyService>().Hard().Value(); }
    Ref<CurrencyPackModel> Gems() { return Game.Get<ICurrencyPackService>().Hard().front(); }
    Task<bool> BuyGems() { return Game.Get<ICurrencyPackService>().TryBuy(Gems()); }
    const BoosterDef& Booster(const char* id) { return Game.Get<BoosterService>().GetBooster(id).Def(); }

    // Has to stand before Game, which is built from it.
    const TestContent Content;
    SavedGame Game{Content};
};

}   // namespace

TEST_F(Shop, a_purchase_that_fails_gives_nothing_and_frees_the_screens) {
    Open();
    const auto gate = New<SomeGate>();
    // Made before the purchase, so that it hears it begin and holds the gate until it ends.
    BlockInputOnPurchaseHandler handler(*gate, Game.Get<IInAppService>());
    const int before = Hard();
    const auto failed = BuyGems();
    EXPECT_TRUE(gate->IsUsed());
    Game.Store.PurchaseFailed.Raise("Gems1", "no money");
    EXPECT_FALSE(failed.GetResult());
    EXPECT_FALSE(gate->IsUsed());

    // Nor does a store that says nothing at all keep them shut. What comes late is given all the same.
    const auto unanswered = BuyGems();
    EXPECT_TRUE(gate->IsUsed());
    // Gives the purchase up to 1000 frames of 0.3 seconds, that is 300 seconds of game time, to
    // give up by itself. The bound keeps the test from hanging if it does not.
    for (int i = 0; i < 1000 && !unanswered.IsDone(); ++i) Game.Frames.RunFrame(0.3f);
    EXPECT_FALSE(unanswered.GetResult());
    EXPECT_FALSE(gate->IsUsed());
    EXPECT_EQ(Hard(), before);
    // The task has already ended with false, yet the gems still arrive, since the player has paid
    // for them.
    Game.Store.Complete("Gems1");
    EXPECT_EQ(Hard(), before + Gems()->Value());
}

TEST_F(Shop, a_purchase_is_given_once_and_then_confirmed) {
    Open();
    const int before = Hard();
    const auto bought = BuyGems();
    EXPECT_EQ(Game.Store.Bought, std::vector<std::string>{"Gems1"});
    Game.Store.Complete("Gems1");
    EXPECT_TRUE(bought.GetResult());
    EXPECT_EQ(Hard(), before + Gems()->Value());
    EXPECT_EQ(Game.Store.Delivered, std::vector<std::string>{"Gems1"});
    // No frame has run since the store completed the purchase, so the new sum must have been
    // written at once. Were it left to the next frame, a program killed after the confirmation
    // would lose what was paid for.
    EXPECT_NE(Game.Get<platform::Preferences>().GetText(SavedGame::kKey).find(std::to_string(Hard())),
              std::string::npos);
}

TEST_F(Shop, what_was_paid_in_an_earlier_run_is_given_before_the_prices_are_known) {
    // Open is left out on purpose: the store reports the purchase while no price is known and no
    // task waits for it.
    Game.Get<IInAppService>();
    const int before = Hard();
    Game.Store.Complete("StarterOffer");
    EXPECT_EQ(Hard(), before + Booster("StarterOffer").Hard);
    EXPECT_TRUE(Game.Get<IPlayerCardsService>().HasCard(CardType::FireBall));
    // A product that the tables do not know gives nothing and is not confirmed either, so the list
    // keeps its one entry.
    Game.Store.Complete("Unicorn");
    EXPECT_EQ(Game.Store.Delivered, std::vector<std::string>{"StarterOffer"});
}

TEST_F(Shop, coins_cost_gems) {
    auto& packs = Game.Get<ICurrencyPackService>();
    auto& purse = Game.Get<ICurrencyService>();
    const auto pack = packs.Soft().front();
    // Taken to be the same pack as the one above, so the first row of the table has to be one that
    // sells coins.
    const auto row = Game.Get<engine::IJsonSettingLoader>().GetData<CurrencyPackDef>().front();
    const int soft = purse.Soft().Value();
    // Brings the gems to exactly the cost of one pack: with 30 gems and a cost of 100 it adds 70.
    // So the first purchase leaves 0 and the second must fail.
    purse.ChangeCurrencyValue(CurrencyType::Hard, row.Cost - Hard(), "test");
    EXPECT_TRUE(pack->CanPay());
    EXPECT_TRUE(packs.TryBuy(pack).GetResult());
    EXPECT_FALSE(packs.TryBuy(pack).GetResult());
    EXPECT_EQ(purse.Soft().Value(), soft + row.Value);
    EXPECT_EQ(Hard(), 0);
}

TEST_F(Shop, prices_in_real_money_appear_when_the_store_tells_them) {
    const auto& hero = Game.Get<IHeroService>().Heroes()[1];
    std::vector<std::string> told;
    Game.Get<ICurrencyPackService>().EventPriceChange().SubscribeForever([&] { told.push_back("packs"); });
    hero->OnCostChanged().SubscribeForever([&] { told.push_back("a hero"); });
    hero->Skins().back()->OnCostChanged().SubscribeForever([&] { told.push_back("a skin"); });
    EXPECT_EQ(Gems()->LocalizedCostValue(), "N/A $");
    Open();
    EXPECT_EQ(Gems()->LocalizedCostValue(), "0,99 EUR");
    EXPECT_TRUE(Gems()->CanPay());
    // The order is free but the number is not: a second call from any of the three would fail
    // here.
    EXPECT_THAT(told, testing::UnorderedElementsAre("packs", "a hero", "a skin"));
}

TEST_F(Shop, a_booster_gives_all_at_once_and_a_free_one_only_what_is_open) {
    auto& boosters = Game.Get<BoosterService>();
    auto& cards = Game.Get<IPlayerCardsService>();
    auto& soft = Game.Get<ICurrencyService>().Soft();
    const int before = soft.Value();
    // The cards are drawn by chance, so one draw could miss a card that is not open yet. Fifty
    // make that unlikely.
    for (int i = 0; i < 50; ++i) {
        const auto free = boosters.TryPurchase(Ref(&boosters.GetBooster("FreeBooster")), false).GetResult();
        ASSERT_TRUE(free.Success);
        EXPECT_EQ(free.Rewards.back().CardType, CardType::Soft);
    }
    EXPECT_EQ(soft.Value(), before + 50 * Booster("FreeBooster").Soft);
    for (const auto& card : cards.AvailableCards()) EXPECT_EQ(card->GetStats().OpenAfterDungeon, "DefaultLoot");

    const auto tooDear = boosters.TryPurchase(Ref(&boosters.GetBooster("Booster3")), false).GetResult();
    EXPECT_FALSE(tooDear.Success);
    EXPECT_TRUE(tooDear.Rewards.empty());
    const auto pack = boosters.TryPurchase(Ref(&boosters.GetBooster("PackFire")), true).GetResult();
    // The table holds the cards as text with commas between them, so two commas mean three kinds.
    // Each kind gives one reward, whatever its count.
    EXPECT_EQ(std::ssize(pack.Rewards), 1 + std::ranges::count(Booster("PackFire").MandatoryCards, ','));
    const auto& inside = boosters.GetBooster("PackFire").MandatoryCards();
    // PackFire has to contain Mine, since the result of the search is used without a check.
    const int mines = std::ranges::find(inside, CardType::Mine, &CardReward::CardType)->Count;
    EXPECT_EQ(cards.GetCardOrDefault(CardType::Mine)->CurrentCount(), mines - 1);   // the first is the card itself
}

TEST_F(Shop, a_long_time_is_told_in_hours) {
    const auto& formats = Game.Get<UiFormatConfig>();
    // The hours run on past a day, so two days and one hour are 49. A time already over shows
    // zeros and no minus sign.
    EXPECT_EQ(formats.FormatTimer(TimeSpan::FromSeconds(49 * 3600 + 5 * 60 + 7)), "49:05:07");
    EXPECT_EQ(formats.FormatTimer(TimeSpan::FromSeconds(-1)), "00:00:00");
}
