#pragma once
#include "meta/shop/Boosters.h"

namespace engine {
class IJsonSettingLoader;
}

namespace meta {

class ICardRewardService;
class IOfferMetaService;
class IPlayerCardsService;

/// Sells boosters, and gives the player what is in them.
class BoosterService final : public virtual IInAppConsumer {
public:
    static constexpr bool kIsRegistered = true;

    BoosterService(engine::IJsonSettingLoader& tables, ICurrencyService& currency, Lazy<IPaymentService> payment,
                   ICardRewardService& rewards, IPlayerCardsService& cards, Lazy<IOfferMetaService> offers);

    /// In the order of the table. Those of the endless mode, which nobody sells, are not among them.
    const std::vector<Ref<BoosterModel>>& Boosters() const { return _boosters; }
    BoosterModel& GetBooster(std::string_view id) const;   // raises `std::out_of_range`

    Task<OfferPurchase> TryPurchase(Ref<BoosterModel> booster, bool forceFree,
                                    CardObtaining obtaining = CardObtaining::Shop);

    bool RestoreInApp(std::string_view productId) override;
    void UpdateInAppPriceInfo() override {}

private:
    const Ref<BoosterModel>* Find(std::string_view id) const;
    std::vector<CardReward> Give(const BoosterModel& booster, CardObtaining obtaining);

    ICurrencyService& _currency;
    Lazy<IPaymentService> _payment;
    ICardRewardService& _rewards;
    IPlayerCardsService& _cards;
    Lazy<IOfferMetaService> _offers;
    std::vector<Ref<BoosterModel>> _boosters;
};

}   // namespace meta
