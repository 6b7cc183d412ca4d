// The whole campaign: from an empty folder to the last boss of the last world. The hero fights alone; between the
// dungeons the player makes the best of what he has won. That takes too long for every day (see README.md).
#include <fmt/format.h>

#include "base/Json.h"
#include "meta/cards/Collection.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/shop/Offers.h"
#include "meta/worlds/Worlds.h"
#include "platform/assets/TextLines.h"
#include "play/Beginner.h"
#include "rules/abilities/CardType.h"

namespace {

constexpr float kPatience = 300;   // seconds: a fight in which he does nothing

/// A deck of tools/balance, which knows what fits each dungeon.
struct Advice {
    std::string Dungeon, Name;
    std::vector<battle::CardType> Cards;
    BOOST_DESCRIBE_CLASS(Advice, (), (Dungeon, Name, Cards), (), ())
};

class Adventurer : public Beginner {
public:
    explicit Adventurer(std::uint32_t seed) : Beginner(seed, {180, 390}) {
        const std::string file = "tools/balance/Decks.json";
        base::ReadJsonInto(_advice, platform::ReadWholeFile(file, file), file);
        LetsHeroFight = true;
    }

    /// New cards for his coins, upgrades, the deck that is advised for the next dungeon (another one after each
    /// defeat), and a rest until there is light enough.
    void Prepare(const std::string& dungeon, int tries) {
        std::vector<const Advice*> fitting;
        for (const auto& advice : _advice) {
            if (advice.Dungeon == dungeon) fitting.push_back(&advice);
        }
        const auto deck = Owned(fitting.at(static_cast<std::size_t>(tries) % fitting.size())->Cards);
        Service<meta::IDeckMetaService>().SetCurrentDeckCards(deck);
        do UpgradeAll(deck);
        while (BuysPack());
        while (!Service<meta::IEnergyService>().EnoughEnergyToBattle()) {
            Clock().Advance(base::TimeSpan::FromHours(1));
            Wait(1);
        }
    }

private:
    /// In place of cards that he lacks he takes plain blows.
    std::vector<battle::CardType> Owned(std::vector<battle::CardType> cards) const {
        for (auto& type : cards) {
            if (!Service<meta::IPlayerCardsService>().HasCard(type)) type = battle::CardType::BasicAttack;
        }
        return cards;
    }
    bool BuysPack() const {
        auto& shop = Service<meta::IOfferMetaService>();
        const auto purchase = shop.TryPurchaseOffer(shop.GetOfferModel("Booster1"));
        return purchase.IsDone() && purchase.GetResult().Success;
    }
    /// The cards of the deck come first, and all raise the hero's level.
    void UpgradeAll(const std::vector<battle::CardType>& deck) const {
        for (const auto type : deck) Upgrade(type);
        for (const auto& card : Service<meta::IPlayerCardsService>().AvailableCards()) Upgrade(card->Type());
    }
    void Upgrade(battle::CardType type) const {
        auto& cards = Service<meta::IPlayerCardsService>();
        const auto card = cards.GetCardOrDefault(type);
        const auto canUpgrade = [&] {
            const auto info = card->UpgradeInfo();
            return info.CanUpgrade() && !card->LevelLimitReached() &&
                   Service<meta::ICurrencyService>().CanPay(info.CurrencyType, info.Price);
        };
        while (canUpgrade()) cards.UpgradeCard(*card);
    }

    std::vector<Advice> _advice;
};

}   // namespace

TEST(Campaign, DISABLED_can_be_won_by_a_player_who_only_makes_decks) {
    Adventurer player(1);
    const auto begin = player.Clock().Now();
    const auto next = [&] { return player.Service<meta::IUniverseService>().LastOpenWorld().LastOpenDungeon(); };
    ASSERT_TRUE(player.GoOnUntil([&] { return player.Sees("MetaNavigationScreen/Marker"); }, kPatience)) << player.Last;
    ASSERT_TRUE(player.ComesHome(kPatience)) << "after " << player.Last;
    int tries = 0;
    for (int run = 1; !next()->Passed(); ++run) {
        const std::string dungeon = next()->Def().Id;
        ASSERT_LT(tries, 25) << "he cannot win " << dungeon;
        player.Prepare(dungeon, tries);
        player.Last.clear();
        ASSERT_TRUE(player.GoOnUntil([&] { return player.Last == "DungeonInfoScreen/Enter"; })) << player.Last;
        player.Wait(2);
        ASSERT_TRUE(player.ComesHome(kPatience)) << "in " << dungeon << " after " << player.Last;
        const bool isWon = player.Service<meta::IUniverseService>().IsDungeonPassed(dungeon);
        tries = isWon ? 0 : tries + 1;
        fmt::print(stderr, "run {}: {} {}, day {}, level {}, {} coins\n", run, dungeon, isWon ? "won" : "lost",
                   (player.Clock().Now() - begin).Ticks / base::TimeSpan::FromDays(1).Ticks + 1,
                   player.Service<meta::IExperienceLevelService>().CurrentLevel(),
                   player.Service<meta::ICurrencyService>().Soft().Value());
        std::fflush(stderr);
    }
    EXPECT_EQ(next()->Def().Id, "Dungeon2.5");
}
