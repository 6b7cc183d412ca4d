#pragma once
// What a player who never pays makes of his winnings between two runs.
#include <algorithm>
#include <functional>

#include "base/Container.h"
#include "base/Json.h"
#include "meta/cards/Collection.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/shop/Offers.h"
#include "platform/assets/TextLines.h"
#include "rules/CardType.h"

namespace meta {

/// What a player holds when he first comes to a dungeon.
struct DeckDef {
    std::string Dungeon, Name;
    int HeroLevel = 1, Floor = -1, Hand = 4;   // the floor it is for, or all
    std::vector<CardType> Cards;
    std::vector<int> Levels;   // one for each card
    BOOST_DESCRIBE_CLASS(DeckDef, (), (Dungeon, Name, HeroLevel, Floor, Hand, Cards, Levels), (), ())
};
inline std::vector<DeckDef> ReadDecks() {
    const std::string file = "tools/balance/Decks.json";
    return base::ReadJson<std::vector<DeckDef>>(platform::ReadWholeFile(file, file), file);
}

class Quartermaster {
public:
    /// Puts together the deck that fits the dungeon and in which the cards are highest; after some defeats he tries
    /// another. Then he spends what he has on cards.
    void Prepare(base::Container& services, const std::string& dungeon, int defeats) const {
        std::vector<std::vector<CardType>> decks;
        for (const auto& deck : _decks) {
            if (deck.Dungeon == dungeon) decks.push_back(Owned(services, deck.Cards));
        }
        std::ranges::stable_sort(decks, std::greater(), [&](const auto& deck) { return Levels(services, deck); });
        const auto& deck = decks.at(static_cast<std::size_t>(defeats / kPatience) % decks.size());
        services.Get<IDeckMetaService>().SetCurrentDeckCards(deck);
        do UpgradeAll(services, deck);
        while (BuysPack(services, "Booster3") || (LacksCopies(services, deck) && BuysPack(services, "Booster1")));
    }

private:
    static constexpr int kPatience = 3;   // defeats with one deck

    /// In place of cards that he lacks he takes plain blows.
    static std::vector<CardType> Owned(base::Container& services, std::vector<CardType> cards) {
        for (auto& type : cards) {
            if (!services.Get<IPlayerCardsService>().HasCard(type)) type = CardType::BasicAttack;
        }
        return cards;
    }
    static int Levels(base::Container& services, const std::vector<CardType>& deck) {
        int sum = 0;
        for (const auto type : deck)
            sum += services.Get<IPlayerCardsService>().GetCardOrDefault(type)->GetStats().Level;
        return sum;
    }
    /// Else he saves: the coins are for his own cards.
    static bool LacksCopies(base::Container& services, const std::vector<CardType>& deck) {
        return std::ranges::none_of(deck, [&](CardType type) {
            const auto card = services.Get<IPlayerCardsService>().GetCardOrDefault(type);
            return card->UpgradeInfo().CanUpgrade() && !card->LevelLimitReached();
        });
    }
    static bool BuysPack(base::Container& services, const char* pack) {
        auto& shop = services.Get<IOfferMetaService>();
        const auto purchase = shop.TryPurchaseOffer(shop.GetOfferModel(pack));
        return purchase.IsDone() && purchase.GetResult().Success;
    }
    /// The cards of the deck come first, and all raise the hero's level.
    static void UpgradeAll(base::Container& services, const std::vector<CardType>& deck) {
        for (const auto type : deck) Upgrade(services, type);
        for (const auto& card : services.Get<IPlayerCardsService>().AvailableCards()) Upgrade(services, card->Type());
    }
    static void Upgrade(base::Container& services, CardType type) {
        auto& cards = services.Get<IPlayerCardsService>();
        const auto card = cards.GetCardOrDefault(type);
        const auto canUpgrade = [&] {
            const auto info = card->UpgradeInfo();
            return info.CanUpgrade() && !card->LevelLimitReached() &&
                   services.Get<ICurrencyService>().CanPay(info.CurrencyType, info.Price);
        };
        while (canUpgrade()) cards.UpgradeCard(*card);
    }

    std::vector<DeckDef> _decks = ReadDecks();
};

}   // namespace meta
