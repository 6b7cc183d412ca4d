/*
 * Sells the currency packs of the table, kept in two lists by the currency that they give. A
 * purchase in TryBuy() goes through the payment service and then ApplyPack(); a product restored
 * by RestoreInApp() goes straight to ApplyPack(). When store prices change, the listeners of the
 * single hard packs are told first, then those of the service.
 */
#include "meta/shop/CurrencyPackService.h"

#include <stdexcept>

#include "base/Json.h"
#include "engine/balance/JsonSettingLoader.h"

namespace meta {
namespace {

/// Hard currency costs real money, soft currency costs hard currency.
CostType CostTypeOf(const CurrencyPackDef& def) {
    if (def.Type == CurrencyType::Hard) return CostType::InApp;
    return def.Value > 0 ? CostType::Hard : CostType::Free;
}

}   // namespace

CurrencyPackModel::CurrencyPackModel(const CurrencyPackDef& def, Lazy<IPaymentService> payment)
    : PricedItem({def.Id, CostTypeOf(def), def.Cost}, payment), _def(def) {}

CurrencyPackService::CurrencyPackService(engine::IJsonSettingLoader& tables, ICurrencyService& currency,
                                         Lazy<IPaymentService> payment)
    : _currency(currency), _payment(payment) {
    for (const auto& def : tables.GetData<CurrencyPackDef>()) {
        // Find() looks through both lists, so an id may not be shared between a soft and a hard
        // pack either.
        if (Find(def.Id)) throw std::invalid_argument("CurrencyPackDef: " + def.Id + " has two rows");
        (def.Type == CurrencyType::Soft ? _soft : _hard).push_back(New<CurrencyPackModel>(def, payment));
    }
}

const CurrencyPackModel* CurrencyPackService::Find(std::string_view id) const {
    for (const auto* packs : {&_soft, &_hard}) {
        for (const auto& pack : *packs) {
            if (pack->Id() == id) return pack.Get();
        }
    }
    return nullptr;
}

void CurrencyPackService::ApplyPack(const CurrencyPackModel& pack) {
    _currency.ChangeCurrencyValue(pack.CurrencyType(), pack.Value(), "For" + pack.Id());
}

Task<bool> CurrencyPackService::TryBuy(Ref<CurrencyPackModel> pack) {
    Payment payment = co_await _payment->TryPay(pack->Cost(), false);
    if (!payment.Paid) co_return false;
    ApplyPack(*pack);
    // Set only after the pack has been applied, so whoever waits for it finds the currency given.
    if (payment.Delivered) payment.Delivered->TrySetResult(true);
    co_return true;
}

bool CurrencyPackService::RestoreInApp(std::string_view productId) {
    const auto* pack = Find(productId);
    if (pack) ApplyPack(*pack);
    return pack != nullptr;
}

void CurrencyPackService::UpdateInAppPriceInfo() {
    // The hard packs alone are told: CostTypeOf() gives InApp to them and to no soft pack.
    for (const auto& pack : _hard) pack->OnCostChanged().Raise();
    _priceChanged.Raise();
}

}   // namespace meta
