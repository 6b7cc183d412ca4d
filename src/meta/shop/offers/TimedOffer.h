#pragma once
#include <algorithm>

#include "meta/shop/Offers.h"

namespace meta {

/// Puts for a while on sale what the shop has anyway. To make one, say in `CurrentModel` when that is:
///
///     std::optional<OfferModel> CurrentModel() override {
///         if (!IsWeekend()) return {};
///         return Choose("PackStorm", _monday - _clock.Now());
///     }
class TimedOffer : public virtual ITimedOffer {
public:
    /// Without a record in the save, the player is shown it once in each run of the program.
    bool Suggested() const override { return _suggested; }
    void OnSuggested() override { _suggested = true; }
    bool IsForSale(const OfferModel&) override { return true; }

protected:
    explicit TimedOffer(IOfferMetaService& offers) : _offers(offers) {}
    /// A row of the table `BoosterDef`; no clock is shown while there is no time left.
    OfferModel Choose(const std::string& boosterId, TimeSpan timeLeft) {
        OfferModel model = _offers.GetOfferModel(boosterId);
        model.TimeLeft = std::max(timeLeft, TimeSpan());
        model.ChosenBy = Ref<ITimedOffer>(this);
        return model;
    }

    IOfferMetaService& _offers;

private:
    bool _suggested = false;
};

}   // namespace meta
