/*
 * Holds the price of an item and asks the payment service whether it can be paid and how it is
 * shown.
 */
#pragma once
#include "base/Container.h"
#include "meta/player/Currency.h"

namespace meta {

/// What heroes, skins, currency packs and boosters have in common.
class PricedItem : public virtual IPurchaseItem {
public:
    PricedItem(meta::Cost cost, Lazy<IPaymentService> payment) : _cost(std::move(cost)), _payment(payment) {}
    const meta::Cost& Cost() const override { return _cost; }
    // Asked anew at each call, so no answer is kept that could grow stale.
    bool CanPay() const override { return _payment->CanPay(_cost); }
    std::string LocalizedCostValue() const override { return _payment->GetCost(_cost); }
    Event<>& OnCostChanged() override { return _costChanged; }

private:
    meta::Cost _cost;
    Lazy<IPaymentService> _payment;
    Event<> _costChanged;
};

}   // namespace meta
