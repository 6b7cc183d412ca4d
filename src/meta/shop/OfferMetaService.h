/*
 * Declares the one object that holds the offers and also raises their events, being both the
 * service and the notifier. Services and timed offers are kept by name, and one flag lets a single
 * purchase through at a time.
 */
#pragma once
#include <map>

#include "meta/shop/Offers.h"

namespace meta {

class BoosterService;
class IUniverseService;
class OfferKinds;

/// Has all offers and sells them. What is special about one, that one knows itself.
class OfferMetaService final : public virtual IOfferMetaService, public virtual IOfferNotifier {
public:
    // `constants` must outlive this object, which keeps a reference to its values. The kinds,
    // boosters and universe are only read during construction.
    OfferMetaService(Container& services, const OfferKinds& kinds, const BoosterService& boosters,
                     const IConstantBalanceService& constants, const IUniverseService& universe);

    const std::string& StartedOfferId() const override { return _constants.StartedOfferId; }
    const std::string& FreeOfferId() const override { return _constants.FreeOfferId; }
    const std::string& UniqueOfferId() const override { return _constants.UniqueOfferId; }

    const OfferServices& Services() const override { return _services; }
    ITimedOffer& GetTimedOffer(std::string_view name) const override;
    std::vector<std::string> TimedOffers() const override;
    int PacksPurchasedCount() const override;

    void OnDungeonPass(std::string_view dungeonId) override;
    Task<OfferPurchase> TryPurchaseOffer(OfferModel shown) override;
    void OnDelivered(const BoosterModel& booster, const std::vector<CardReward>& rewards) override;

private:
    void OnPurchased(const OfferModel& sold, const std::vector<CardReward>& rewards);

    const OfferConstants& _constants;
    OfferServices _services;
    // `std::less<>` allows a search by string_view without building a string. The names come out
    // sorted, not in the order of registration.
    std::map<std::string, Ref<ITimedOffer>, std::less<>> _timedOffers;
    // True from the accepted purchase until its end; another one tried meanwhile returns an empty
    // result.
    bool _isBuying = false;
};

}   // namespace meta
