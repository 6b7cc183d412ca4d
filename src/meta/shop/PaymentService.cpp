/*
 * Turns a cost into a payment, either from the player's currencies or through the store. Free
 * costs and store products are split off first, because only soft and hard have a currency behind
 * them.
 */
#include "meta/shop/PaymentService.h"

#include <stdexcept>

#include "meta/shop/InApp.h"
#include "rules/EnumText.h"

namespace meta {

// Throws for InApp and Free, so callers must deal with those before.
CurrencyType PaymentUtils::ToCurrencyType(CostType type) {
    switch (type) {
        case CostType::Soft:
            return CurrencyType::Soft;
        case CostType::Hard:
            return CurrencyType::Hard;
        case CostType::InApp:
        case CostType::Free:
            break;
    }
    throw std::out_of_range("Nobody can pay with the cost type " + EnumText(type));
}

// True for a store product means only that no balance stands in the way; the purchase itself can
// still fail.
bool PaymentService::CanPay(CostType type, int amount) const {
    if (type == CostType::InApp || type == CostType::Free) return true;
    return _currency.CanPay(PaymentUtils::ToCurrencyType(type), amount);
}

// `forceFree` wins over any cost type: nothing is taken and the store is not asked.
Task<Payment> PaymentService::TryPay(Cost cost, bool forceFree) {
    if (forceFree || cost.CostType == CostType::Free) co_return Payment{.Paid = true};
    if (cost.CostType == CostType::InApp) co_return co_await _inApp.BuyInApp(cost.Id);
    co_return Payment{
        .Paid = _currency.TryPay(PaymentUtils::ToCurrencyType(cost.CostType), cost.CostValue, "For" + cost.Id)};
}

std::string PaymentService::GetCost(const Cost& cost) const {
    if (cost.CostType != CostType::InApp) return std::to_string(cost.CostValue);
    const InAppEntity* product = _inApp.FindProduct(cost.Id);
    // Without a product from the store there is no price text, so a placeholder is shown.
    return product ? product->LocalizedPrice : "N/A $";
}

}   // namespace meta
