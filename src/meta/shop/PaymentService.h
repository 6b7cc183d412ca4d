/*
 * Declares the payment service, which only passes on to the currencies and the store and keeps no
 * state of its own.
 */
#pragma once
#include "meta/player/Currency.h"

namespace meta {

class IInAppService;

class PaymentService final : public virtual IPaymentService {
public:
    static constexpr bool kIsRegistered = true;

    // Both are kept by reference and must outlive this object.
    PaymentService(ICurrencyService& currency, IInAppService& inApp) : _currency(currency), _inApp(inApp) {}

    bool CanPay(CostType type, int amount) const override;
    Task<Payment> TryPay(Cost cost, bool forceFree) override;
    std::string GetCost(const Cost& cost) const override;

private:
    ICurrencyService& _currency;
    IInAppService& _inApp;
};

}   // namespace meta
