/*
 * Declares the daily offer, which waits for the starting, mini and personal offers and keeps its
 * progress in a saved state of its own.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/shop/State.h"
#include "meta/shop/offers/MiniSpecialOfferService.h"
#include "meta/shop/offers/PersonalOfferCalculationService.h"

namespace meta {

class IUniverseService;

/// Another pack each day, once the first offers are over.
class DailySpecialOfferService final : public TimedOffer {
public:
    DailySpecialOfferService(IOfferMetaService& offers, IOfferNotifier& notifier,
                             engine::SaveProvider<DailySpecialOfferState>& save,
                             const IConstantBalanceService& constants, const MiniSpecialOfferService& mini,
                             PersonalOfferCalculationService& personal, const IUniverseService& universe, Clock& clock,
                             platform::IAnalytics& analytics);

    std::optional<OfferModel> CurrentModel() override;
    bool Suggested() const override { return _save.State.Suggested; }
    void OnSuggested() override;
    // Refuses only the pack of today once it has been bought; one that is still on the screen from
    // the day before can be sold.
    bool IsForSale(const OfferModel& shown) override { return !(_save.State.Purchased && shown.Id() == CurrentId()); }

private:
    // Not const, since asking the personal offer may change the state of that offer.
    bool HasBegun();
    const std::string& CurrentId() const;
    void OnPurchased(const std::string& id);

    const OfferConstants& _constants;
    const IStartedOfferModel& _started;
    engine::SaveProvider<DailySpecialOfferState>& _save;
    const MiniSpecialOfferService& _mini;
    PersonalOfferCalculationService& _personal;
    const IUniverseService& _universe;
    Clock& _clock;
    platform::IAnalytics& _analytics;
};

}   // namespace meta
