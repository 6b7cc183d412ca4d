#pragma once
#include <vector>

#include "meta/cards/Collection.h"

namespace meta {
class ICurrencyService;
}

namespace screens {
using namespace base;
using namespace battle;

/// A card that was won, as the collection will have it after this one reward.
struct RewardScreenCardModel {
    CardStatsModel Stats;
    int RewardCount = 0;          // copies, or an amount of currency
    bool IsNew = false;           // the player had none
    meta::CardUpgradeInfo Info;   // nothing for a currency
    bool CanUpgrade = false;      // also by the player's level
    bool CanPayUpgrade = false;
    bool IsShown = false;   // its face is up

    bool IsCurrency() const { return meta::IsCurrencyCard(Stats.Type); }
};

/// What the screen of rewards computes and grants.
class RewardScreenInteractor final : public virtual Object {
public:
    RewardScreenInteractor(meta::ICardsService& cards, meta::ILevelLimitService& limits,
                           meta::IPlayerCardsService& playerCards, meta::ICurrencyService& currency)
        : _cards(cards), _limits(limits), _playerCards(playerCards), _currency(currency) {}

    /// Each reward is computed from the collection as it is now: two of one kind know nothing of each other.
    std::vector<RewardScreenCardModel> BuildModels(std::span<const meta::CardReward> rewards, bool areGiven) const;
    void ApplyReward(std::span<const meta::CardReward> rewards, meta::CardObtaining obtaining);

private:
    RewardScreenCardModel BuildModel(const meta::CardReward& reward, bool isGiven) const;

    meta::ICardsService& _cards;
    meta::ILevelLimitService& _limits;
    meta::IPlayerCardsService& _playerCards;
    meta::ICurrencyService& _currency;
};

}   // namespace screens
