#pragma once
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "meta/balance/Constants.h"
#include "meta/cards/ICardsService.h"

namespace meta {

class IDungeonModel;

/// One kind of card, owned or not.
class ICardModel : public virtual IReadonlyCardModel {
public:
    virtual CardType Type() const = 0;
    virtual bool IsInPlayerLibrary() const = 0;
    virtual int CurrentCount() const = 0;   // copies to spare
    virtual bool IsNew() const = 0;
    virtual void SetIsNew(bool isNew) = 0;
    virtual bool LevelLimitReached() const = 0;
    virtual CardUpgradeInfo UpgradeInfo() const = 0;
    virtual std::string DungeonIndex() const = 0;   // "1.2": where it comes from
    virtual Event<const ICardModel&>& EventChange() = 0;
};

class IPlayerCardsService : public virtual Object {
public:
    virtual int AllCardsCount() const = 0;   // kinds, whether the player has them or not
    virtual std::vector<Ref<ICardModel>> AvailableCards() const = 0;
    virtual std::vector<Ref<ICardModel>> UnAvailableCards() const = 0;
    virtual Ref<ICardModel> GetCardOrDefault(CardType type) const = 0;   // none for a currency
    Ref<ICardModel> GetCard(CardType type) const;                        // raises where that has none
    bool HasCard(CardType type) const {
        const auto card = GetCardOrDefault(type);
        return card && card->IsInPlayerLibrary();
    }
    virtual bool HasNotDefaultDeckChange() const = 0;   // he has bought or upgraded cards

    /// A currency changes nothing here: purses are filled by the currency service.
    virtual void AddCard(CardType type, int count, CardObtaining obtaining) = 0;
    /// The same for what nobody has paid for, wherever it comes from.
    virtual void AddGift(CardType type, int count, CardObtaining obtaining) = 0;
    /// Also reports kinds that the player has for the first time.
    virtual void AddCards(std::span<const CardReward> rewards, CardObtaining obtaining) = 0;
    virtual void UpgradeCard(ICardModel& card) = 0;   // raises when it cannot be
    virtual Event<>& UpgradeCardEvent() = 0;
};

struct DeckModel {
    int Id = 0;
    std::string Name;
    std::vector<CardType> Cards;

    bool HasCards() const { return !Cards.empty(); }
};

class IDeckMetaService : public virtual Object {
public:
    virtual std::vector<Ref<ICardModel>> DeckCards() const = 0;   // of the current deck, one for each slot
    virtual const DeckModel& CurrentDeck() const = 0;
    virtual std::vector<DeckModel> DeckModels() const = 0;
    virtual bool HasChanged() const = 0;   // the deck's tab has news
    virtual void CheckCard() = 0;          // they were seen
    virtual void SetCurrentDeckCards(std::vector<CardType> cards) = 0;
    void Equip(std::span<const Ref<ICardModel>> cards);   // the same
    virtual Event<>& DeckChangeEvent() = 0;               // another deck is the current one, or one has a new name

    // Decks go by their names. False, or nothing: there is no such deck, or it cannot be.
    virtual void TryChangeDeck(std::string_view name) = 0;
    virtual bool TryChangeDeckName(std::string_view oldName, std::string newName) = 0;
    virtual std::string AddDeck() = 0;   // an empty one; its name
    virtual bool TryRemoveDeck(std::string_view name) = 0;
};

/// Draws cards. Each call draws anew: keep the list.
class ICardRewardService : public virtual Object {
public:
    virtual std::vector<CardReward> GetDungeonReward(const IDungeonModel& dungeon, int randomCount, bool passed,
                                                     bool forceWin) = 0;
    virtual std::vector<CardReward> GetReward(int count, std::span<const CardReward> mandatory,
                                              const CardDropChance& chance) = 0;
    /// The same, but only of kinds that the player's progress has opened.
    virtual std::vector<CardReward> GetAvailableRewardForCardOffer(int count, std::span<const CardReward> mandatory,
                                                                   const CardDropChance& chance) = 0;
    /// One kind of these rarities, `getCount` copies of it.
    virtual CardReward GetFromAllCardsRewardForOffer(const std::function<int(RarityValue)>& getCount,
                                                     const CardDropChance& chance,
                                                     std::span<const RarityValue> rarities,
                                                     std::span<const CardType> cardsToExclude) = 0;
    /// What bought packs hold may be found in dungeons from then on.
    virtual void AddToLoot(std::span<const CardType> cards) = 0;
};

}   // namespace meta
