/*
 * Declares a timed offer that listens for its own purchase and in turn notifies others, with its
 * progress kept in the save.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/shop/State.h"
#include "meta/shop/offers/TimedOffer.h"

namespace platform {
class IAnalytics;
}

namespace meta {

/// A second chance, some time after the first offer has run out. Its `TimerDuration` is in minutes.
class MiniSpecialOfferService final : public TimedOffer, public virtual IOfferNotifier {
public:
    MiniSpecialOfferService(IOfferMetaService& offers, IOfferNotifier& notifier,
                            engine::SaveProvider<MiniSpecialOfferState>& save, const IConstantBalanceService& constants,
                            Clock& clock, platform::IAnalytics& analytics);

    std::optional<OfferModel> CurrentModel() override;
    bool Suggested() const override { return _save.State.Suggested; }
    void OnSuggested() override;
    // The clock is not looked at, so a pack that is still on the screen when the time runs out can
    // be bought.
    bool IsForSale(const OfferModel&) override { return !_save.State.Purchased; }

    const std::string& OfferId() const { return _constants.MiniSpecialOfferId; }
    bool OfferAvailable() const;
    DateTime GetFinishTime() const;

private:
    void OnPurchased();

    // Must be declared before _duration, whose initializer calls OfferId and so reads this member.
    const OfferConstants& _constants;
    const TimeSpan _duration;
    const IStartedOfferModel& _started;
    engine::SaveProvider<MiniSpecialOfferState>& _save;
    Clock& _clock;
    platform::IAnalytics& _analytics;
};

}   // namespace meta
