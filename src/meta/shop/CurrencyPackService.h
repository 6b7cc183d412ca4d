/*
 * Declares the shop of currency packs, which is both the list that buyers see and a consumer of
 * store products. The two lists are filled in the constructor and do not change afterwards, so a
 * pointer from Find() stays good for the life of the service.
 */
#pragma once
#include "meta/shop/InApp.h"

namespace engine {
class IJsonSettingLoader;
}

namespace meta {

class CurrencyPackService final : public virtual ICurrencyPackService, public virtual IInAppConsumer {
public:
    static constexpr bool kIsRegistered = true;

    CurrencyPackService(engine::IJsonSettingLoader& tables, ICurrencyService& currency, Lazy<IPaymentService> payment);

    const std::vector<Ref<CurrencyPackModel>>& Soft() const override { return _soft; }
    const std::vector<Ref<CurrencyPackModel>>& Hard() const override { return _hard; }
    Task<bool> TryBuy(Ref<CurrencyPackModel> pack) override;
    Event<>& EventPriceChange() override { return _priceChanged; }

    bool RestoreInApp(std::string_view productId) override;
    void UpdateInAppPriceInfo() override;

private:
    // Null if neither list has the id.
    const CurrencyPackModel* Find(std::string_view id) const;
    // Asks for no payment: each call adds the pack's value once more.
    void ApplyPack(const CurrencyPackModel& pack);

    ICurrencyService& _currency;
    Lazy<IPaymentService> _payment;
    std::vector<Ref<CurrencyPackModel>> _soft, _hard;
    Event<> _priceChanged;
};

}   // namespace meta
