/*
 * Declares a service for a daily card offer and the pool it can rent card rewards from. Both work
 * on the saved `OffersState` through a reference to its provider, so neither owns that data. The
 * service overrides the steps of an offer's life: building the model, judging one that was shown,
 * buying it and handling the sale. Beside the shared state it holds a list of prices by rarity.
 */
#pragma once
#include <functional>
#include <span>

#include "engine/save/SaveProvider.h"
#include "meta/cards/ICardsService.h"
#include "meta/shop/State.h"
#include "meta/shop/offers/OfferService.h"

namespace meta {

class ICardRewardService;
class ICurrencyService;
class IPlayerCardsService;

/// Keeps the cards of one day from coming back on the next.
class DailyOfferPersistentPool final : public virtual Object {
public:
    DailyOfferPersistentPool(engine::SaveProvider<OffersState>& save, ICardRewardService& rewards,
                             const ICardsService& cards)
        : _save(save), _rewards(rewards), _cards(cards) {}

    CardReward RentReward(const CardDropChance& chance, std::span<const RarityValue> rarities,
                          const std::function<int(RarityValue)>& getCount);

private:
    std::vector<CardType> Locked(std::span<const RarityValue> rarities);
    void Roll();

    // References bound in the constructor, so the provider, the rewards and the cards must outlive
    // the pool.
    engine::SaveProvider<OffersState>& _save;
    ICardRewardService& _rewards;
    const ICardsService& _cards;
};

/// A few copies of one card, another one each day, from the hour on which is its `TimerDuration`.
class UniqueOfferService final : public OfferService {
public:
    UniqueOfferService(BoosterModel& booster, BoosterService& boosters, engine::SaveProvider<OffersState>& save,
                       DailyOfferPersistentPool& pool, const ICardsService& cards, IPlayerCardsService& playerCards,
                       ICurrencyService& currency, Clock& clock);

    OfferModel Model() override;
    bool IsForSale(const OfferModel& shown) override;
    // Takes the model by value, unlike `IsForSale`, so the task has its own copy even if the
    // caller's is gone before it ends.
    Task<OfferPurchase> TryPurchaseOffer(OfferModel shown) override;
    void OnPurchased(const OfferModel& sold, const std::vector<CardReward>& rewards) override;

private:
    struct Price {
        RarityValue Rarity{};
        int Cost = 0, Count = 0;
    };
    static std::vector<Price> ParseCustomPrice(std::string text);
    const Price* PriceOf(RarityValue rarity) const;
    void Update();
    bool IsCurrent(const OfferModel& shown) const;
    // Gives a mutable reference although the method is const, so a const caller can still change
    // the state.
    UniqueOfferState& State() const;

    engine::SaveProvider<OffersState>& _save;
    DailyOfferPersistentPool& _pool;
    const ICardsService& _cards;
    IPlayerCardsService& _playerCards;
    ICurrencyService& _currency;
    Clock& _clock;
    std::vector<Price> _prices;
};

}   // namespace meta
