/*
 * Declares the offer of a daily card and the pool from which such cards are rented. Both work on
 * the same `OffersState`, the offers through their own entry and the pool through the list of
 * locked cards. They keep references to the save and the services they are given, which must
 * therefore outlive them.
 */
#pragma once
#include "meta/shop/TimedOffers.h"

namespace meta {

class ICardRewardService;

/// Keeps the cards of one day from coming back on the next.
class DailyOfferPersistentPool final {
public:
    DailyOfferPersistentPool(engine::SaveProvider<OffersState>& save, ICardRewardService& rewards,
                             const ICardsService& cards)
        : _save(save), _rewards(rewards), _cards(cards) {}

    // `rarities` is only a view, so the caller must keep the array behind it alive during the
    // call. The number of copies is left to `getCount`, which is given a rarity.
    CardReward RentReward(const CardDropChance& chance, std::span<const RarityValue> rarities,
                          const std::function<int(RarityValue)>& getCount);

private:
    std::vector<CardType> Locked(std::span<const RarityValue> rarities);
    void Roll();

    engine::SaveProvider<OffersState>& _save;
    ICardRewardService& _rewards;
    const ICardsService& _cards;
};

/// A few copies of one card, another one each day.
class UniqueOffer final : public Offer {
public:
    UniqueOffer(Ref<BoosterModel> booster, engine::SaveProvider<OffersState>& save, DailyOfferPersistentPool& pool,
                const ICardsService& cards, Clock& clock);

    std::optional<OfferModel> CurrentModel() override;
    TimeSpan TimeLeft() override;
    bool IsForSale(const OfferModel& shown) override;
    void OnPurchased(const OfferModel& sold) override;

private:
    struct Price {
        RarityValue Rarity{};
        int Cost = 0, Count = 0;
    };
    // Static, so it has only the text to go by and can run before the offer's fields are filled.
    static std::vector<Price> ParseCustomPrice(std::string text);
    const Price* PriceOf(RarityValue rarity) const;
    void Update();
    bool IsCurrent(const OfferModel& shown) const;
    // Const, yet it gives out a reference through which the save can be changed, as `_save` is
    // itself a reference.
    UniqueOfferState& State() const;

    Ref<BoosterModel> _booster;
    engine::SaveProvider<OffersState>& _save;
    DailyOfferPersistentPool& _pool;
    const ICardsService& _cards;
    Clock& _clock;
    std::vector<Price> _prices;
};

}   // namespace meta
