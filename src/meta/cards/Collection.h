#pragma once
#include <span>
#include <string>
#include <vector>

#include "base/Event.h"
#include "meta/cards/ICardsService.h"
#include "meta/state/Constants.h"

namespace meta {

class IDungeonModel;

/// One kind of card, owned or not.
class ICardModel : public virtual IReadonlyCardModel {
public:
    virtual CardType Type() const = 0;
    virtual bool IsInPlayerLibrary() const = 0;
    virtual int CurrentCount() const = 0;   // copies to spare
    virtual bool IsNew() const = 0;
    virtual void SetSeen() = 0;
    virtual bool LevelLimitReached() const = 0;
    virtual CardUpgradeInfo UpgradeInfo() const = 0;
    virtual std::string DungeonIndex() const = 0;   // "1.2": where it comes from
    virtual Event<const ICardModel&>& EventChange() = 0;
};

class IPlayerCardsService : public virtual Object {
public:
    virtual std::vector<Ref<ICardModel>> AvailableCards() const = 0;
    virtual std::vector<Ref<ICardModel>> UnAvailableCards() const = 0;
    virtual Ref<ICardModel> GetCardOrDefault(CardType type) const = 0;   // none for a currency
    virtual bool HasNotDefaultDeckChange() const = 0;

    virtual void AddCards(std::span<const CardReward> rewards, CardObtaining obtaining) = 0;
    virtual void UpgradeCard(ICardModel& card) = 0;   // raises when it cannot be
    virtual Event<>& UpgradeCardEvent() = 0;
};

struct DeckModel {
    int Id = 0;
    std::string Name;
    std::vector<CardType> Cards;
};

class IDeckMetaService : public virtual Object {
public:
    virtual std::vector<Ref<ICardModel>> DeckCards() const = 0;   // of the current deck, one for each slot
    virtual const DeckModel& CurrentDeck() const = 0;
    virtual std::vector<DeckModel> DeckModels() const = 0;
    virtual bool HasChanged() const = 0;   // the deck's tab has news
    virtual void CheckCard() = 0;          // they were seen
    virtual void SetCurrentDeckCards(std::vector<CardType> cards) = 0;
    virtual Event<>& DeckChangeEvent() = 0;
};

/// Draws cards. Each call draws anew: keep the list.
class ICardRewardService : public virtual Object {
public:
    virtual std::vector<CardReward> GetDungeonReward(const IDungeonModel& dungeon, int randomCount, bool passed,
                                                     bool forceWin) = 0;
    virtual std::vector<CardReward> GetReward(int count, std::span<const CardReward> mandatory,
                                              const CardDropChance& chance) = 0;
    virtual void AddToLoot(std::span<const CardType> cards) = 0;
};

}   // namespace meta
