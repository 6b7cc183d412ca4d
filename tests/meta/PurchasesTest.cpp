// The program may be killed at any moment. Whatever was paid is given once, and nothing is given that was not paid.
#include "SavedGame.h"
#include "base/log/EngineLog.h"
#include "meta/cards/Collection.h"
#include "meta/heroes/HeroService.h"
#include "meta/player/Player.h"
#include "meta/shop/DailyReward.h"
#include "meta/shop/InApp.h"
#include "meta/shop/Offers.h"

using namespace meta;

namespace {

// Keeps a save that outlives its game, so that a test can kill the game and compare what the next
// one finds on the disk. The log is silenced for that time.
struct Purchases : testing::Test {
    Purchases() {
        EngineLog::SetOutput([](const EngineLog::Line&) {});
        SavedGame(Content).Get<ISessionService>();   // on the day before: there is a reward today
        Start();
    }
    ~Purchases() override { EngineLog::SetOutput({}); }

    // The store comes with the game, so its goods are listed anew at each start. The in-app
    // service is fetched before Ready is raised, or it could miss the signal.
    void Start() {
        Game = std::make_unique<SavedGame>(Content);
        Game->Time.Set(DateTime::From(2026, 5, 2, 13));
        for (const char* id : {"Gems1", "StarterOffer", "SpecialBlades"})
            Game->Store.OnSale.push_back({id, "0,99 EUR", {0.99, "EUR"}});
        Game->Get<IInAppService>();
        Game->Frames.RunFrame(0.1f);
        Game->Frames.RunFrame(0.1f);
        Game->Store.Ready.Raise();
        Game->Frames.RunFrame(0.1f);   // what is bought has to ask for its own write
    }
    /// What has not reached the disk is gone.
    void Kill() {
        Game->Get<platform::Preferences>().Flush();   // it may be writing an earlier frame
        // Copied while the game still lives, so that nothing it writes on its way out can count.
        KeepDisk();
        GoOnFromKeptDisk();
    }
    void KeepDisk() {
        std::filesystem::copy_file(Content.Preferences(), Kept, std::filesystem::copy_options::overwrite_existing);
    }
    // Ends the game first and then puts the copy over its file, which undoes a last write. The
    // rename uses up the copy, so each call needs a KeepDisk before it.
    void GoOnFromKeptDisk() {
        Game.reset();
        std::filesystem::rename(Kept, Content.Preferences());
        Start();
    }

    // Compared as a whole, so a price without its product shows just as well as a product without
    // its price.
    struct Wealth {
        int Soft = 0, Hard = 0, Cards = 0;
        std::size_t Heroes = 0;
        bool operator==(const Wealth&) const = default;
    };
    Wealth Owned() {
        auto& purse = Game->Get<ICurrencyService>();
        Wealth owned{purse.Soft().Value(), purse.Hard().Value(), 0, Game->Player().HeroesState.Heroes.size()};
        for (const auto& card : Game->Player().DecksState.CardStates) owned.Cards += card.CardAll;
        return owned;
    }

    // Declared first, because Kept is made from it and Game has to be destroyed before it.
    const TestContent Content;
    // Beside the real file, so the rename stays within one directory.
    const std::filesystem::path Kept = Content.Preferences().string() + ".killed";
    std::unique_ptr<SavedGame> Game;
};

}   // namespace

TEST_F(Purchases, real_money_brings_its_product_once_wherever_the_program_is_killed) {
    for (const std::string product : {"Gems1", "StarterOffer", "SpecialBlades"}) {
        SCOPED_TRACE(product);
        const auto buy = [&]() -> Task<bool> {
            if (product == "Gems1")
                co_return co_await Game->Get<ICurrencyPackService>().TryBuy(
                    Game->Get<ICurrencyPackService>().Hard().front());
            auto& offers = Game->Get<IOfferMetaService>();
            co_return (co_await offers.TryPurchaseOffer(offers.GetOfferModel(product))).Success;
        };
        const auto before = Owned();
        // Left unfinished on purpose: the store completes nothing until Complete is called, and
        // the game is killed before that.
        Forget(buy(), "a purchase");
        ASSERT_EQ(Game->Store.Bought, std::vector{product});
        Kill();   // the player was at the till
        EXPECT_EQ(Owned(), before);

        // The copy is taken at the moment the store is told of the delivery, so a product not
        // written by then would be missing after the restart.
        Game->Store.OnDelivery = [this] { KeepDisk(); };
        // This game never asked for the purchase; it hears of it from the store alone.
        Game->Store.Complete(product, product + " 1");   // he had paid
        const auto after = Owned();
        // Gems and cards are added up because the products differ in what they bring.
        EXPECT_GT(after.Hard + after.Cards, before.Hard + before.Cards);
        EXPECT_EQ(Game->Sales.Purchases, std::vector{product});
        GoOnFromKeptDisk();   // killed when the store was to hear of it
        EXPECT_EQ(Owned(), after);
        // The same purchase again: the save knows that it was given, so nothing is added, but the
        // store must still get its confirmation.
        Game->Store.Complete(product, product + " 1");
        EXPECT_EQ(Owned(), after);
        EXPECT_TRUE(Game->Sales.Purchases.empty());   // counted once
        EXPECT_EQ(Game->Store.Delivered, std::vector{product + " 1"});
    }

    Game->Store.Complete("Withdrawn", "Withdrawn 1");   // nobody can give it: the store keeps it, and it is no income
    EXPECT_TRUE(Game->Sales.Events.empty());

    // Bought again while the store still repeats the old purchase
    const int before = Owned().Hard;
    auto& packs = Game->Get<ICurrencyPackService>();
    const auto again = packs.TryBuy(packs.Hard().front());
    Game->Store.Complete("Gems1", "Gems1 1");
    // The first purchase was given long ago and must not settle the new one. Only the second does,
    // and the gems rise by one pack, not two.
    EXPECT_FALSE(again.IsDone());
    Game->Store.Complete("Gems1", "Gems1 2");
    EXPECT_TRUE(again.GetResult());
    EXPECT_EQ(Owned().Hard, before + packs.Hard().front()->Value());
}

TEST_F(Purchases, price_and_product_reach_the_disk_together) {
    auto& purse = Game->Get<ICurrencyService>();
    purse.ChangeCurrencyValue(CurrencyType::Soft, 5000, "test");
    purse.ChangeCurrencyValue(CurrencyType::Hard, 5000, "test");
    // Without this frame the first Kill would take the money away again.
    Game->Frames.RunFrame(0.1f);

    const auto buyOffer = [this](const OfferModel& offer) {
        return Game->Get<IOfferMetaService>().TryPurchaseOffer(offer).GetResult().Success;
    };
    // Looks the offer up at each call, because Kill replaces the game in between. The inner
    // function copies what it needs, as it outlives this one.
    const auto buyWare = [&](const char* id) {
        return [this, buyOffer, id] { return buyOffer(Game->Get<IOfferMetaService>().GetOfferModel(id)); };
    };
    // They run in this order on one save, so each starts with what the former ones left in the
    // purse. Services are fetched inside the functions, since each kind is bought in two different
    // games.
    const std::pair<const char*, std::function<bool()>> kinds[] = {
        {"a casket for coins", buyWare("Booster1")},
        {"a casket for gems", buyWare("Booster2")},
        {"a card pack", buyWare("PackFire")},
        {"a card of the day", [&] { return buyOffer(Game->Get<IOfferMetaService>().GetOfferModel("DailyCard1")); }},
        {"the gift", [&] { return buyOffer(Game->Get<IOfferMetaService>().GetOfferModel("FreeBooster")); }},
        {"coins for gems",
         [&] {
             auto& packs = Game->Get<ICurrencyPackService>();
             return packs.TryBuy(packs.Soft().front()).GetResult();
         }},
        {"a hero",
         [&] { return Game->Get<IHeroService>().TryPurchase(Game->Get<IHeroService>().Heroes()[1]).GetResult().Paid; }},
        {"the day's reward", [&] {
             auto& calendar = Game->Get<IDailyRewardService>();
             return calendar.NeedGetReward() && !calendar.ApplyAndGetRewards().GetResult().empty();
         }}};
    for (const auto& [name, buy] : kinds) {
        SCOPED_TRACE(name);
        const auto before = Owned();
        ASSERT_TRUE(buy());
        // Without this, a purchase that changed nothing would pass the comparison after the kill.
        EXPECT_NE(Owned(), before);
        // No frame has run since the purchase, so neither the price nor the product may be on the
        // disk.
        Kill();
        EXPECT_EQ(Owned(), before);

        ASSERT_TRUE(buy());   // what was lost can be had again
        const auto after = Owned();
        // One frame has to be enough to write both.
        Game->Frames.RunFrame(0.1f);
        Kill();
        EXPECT_EQ(Owned(), after);
    }
}
