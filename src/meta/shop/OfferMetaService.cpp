/*
 * Builds one service for each booster and the timed offers beside them, then leads each sale
 * through the service that owns it. A purchase is checked, paid through the service, noted by it,
 * announced, and only then reported as delivered. Deliveries that come late from the store join
 * the same path at OnPurchased.
 */
#include "meta/shop/OfferMetaService.h"

#include "meta/shop/BoosterService.h"
#include "meta/shop/OfferKinds.h"
#include "meta/worlds/Worlds.h"

namespace meta {

OfferMetaService::OfferMetaService(Container& services, const OfferKinds& kinds, const BoosterService& boosters,
                                   const IConstantBalanceService& constants, const IUniverseService& universe)
    : _constants(constants.Values()) {
    Overrides known;
    // Lets the offers take this object by its two interfaces while it is still under construction.
    // Their constructors may keep the reference, but `_services` is not full yet.
    known.With<IOfferMetaService>(*this).With<IOfferNotifier>(*this);
    for (const auto& booster : boosters.Boosters()) {
        const auto kind = kinds.Services.find(booster->Def().OfferType);
        if (kind == kinds.Services.end()) throw std::invalid_argument("Unknown id: " + booster->Id());
        // Adds the booster to a copy, so that it does not reach the next service or the timed
        // offers.
        const auto service = kind->second(services, Overrides(known).With(*booster));
        _services.Add(booster->Id(), service);
        // A service that is also a timed offer stands in both collections as the same object, here
        // under its booster's id.
        if (auto* timed = dynamic_cast<ITimedOffer*>(service.Get())) _timedOffers[booster->Id()] = Ref(timed);
    }
    // A game that is older than the offer has passed its dungeon already.
    for (const auto& dungeon : universe.Dungeons()) {
        if (dungeon->Passed()) OnDungeonPass(dungeon->Def().Id);
    }
    // `known` itself is passed on here: each maker adds its offer to it, so later ones can ask for
    // earlier ones.
    for (const auto& [name, make] : kinds.Timed) _timedOffers[name] = make(services, known);
}

ITimedOffer& OfferMetaService::GetTimedOffer(std::string_view name) const {
    if (const auto found = _timedOffers.find(name); found != _timedOffers.end()) return *found->second;
    throw std::out_of_range("No offer is registered as \"" + std::string(name) + "\"; see meta/shop/Register.cpp");
}
std::vector<std::string> OfferMetaService::TimedOffers() const {
    std::vector<std::string> names;
    for (const auto& [name, offer] : _timedOffers) names.push_back(name);
    return names;
}

int OfferMetaService::PacksPurchasedCount() const {
    int count = 0;
    for (const auto* pack : GetOfferModels<ICardsPackOfferModel>()) count += pack->PurchasedCount();
    return count;
}

void OfferMetaService::OnDungeonPass(std::string_view dungeonId) {
    for (const auto& [id, service] : _services) service->TryStartOffer(dungeonId);
}

Task<OfferPurchase> OfferMetaService::TryPurchaseOffer(OfferModel shown) {
    // The Ref keeps the service alive across the wait. `shown` must come from one of these
    // services, since the lookup is not checked.
    const Ref<IOfferService> service = *_services.Find(shown.Id());
    const auto& chosenBy = shown.ChosenBy;
    if (_isBuying || !service->IsForSale(shown) || (chosenBy && !chosenBy->IsForSale(shown))) co_return OfferPurchase{};

    // Set before the first wait and cleared on every way out, also by an exception, so that a
    // failed purchase does not block the next ones.
    struct Busy {
        explicit Busy(bool& flag) : Flag(flag) { Flag = true; }
        ~Busy() { Flag = false; }
        bool& Flag;
    } const busy(_isBuying);
    auto purchase = co_await service->TryPurchaseOffer(shown);
    if (purchase.Success) OnPurchased(shown, purchase.Rewards);
    else if (chosenBy) chosenBy->OnDeclined();
    // The store hears last that it is delivered: that also writes the save, with everybody's notes.
    if (purchase.Delivered) std::exchange(purchase.Delivered, {})->TrySetResult(true);
    co_return purchase;
}

// Uses the offer as it is now, since the one that was shown when it was paid is not at hand.
void OfferMetaService::OnDelivered(const BoosterModel& booster, const std::vector<CardReward>& rewards) {
    OnPurchased(GetOfferModel(booster.Id()), rewards);
}

// The service notes the sale first, so listeners to the event already find its new state.
void OfferMetaService::OnPurchased(const OfferModel& sold, const std::vector<CardReward>& rewards) {
    (*_services.Find(sold.Id()))->OnPurchased(sold, rewards);
    EventOfferPurchased.Raise(sold.Id());
}

}   // namespace meta
