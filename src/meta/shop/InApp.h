#pragma once
// What is sold for real money, and the currency packs.
#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/class.hpp>

#include "meta/player/PricedItem.h"
#include "platform/services/Analytics.h"

namespace meta {

enum class InAppType { HardPack = 0, Offer = 1, Hero = 2 };
BOOST_DESCRIBE_ENUM(InAppType, HardPack, Offer, Hero)

/// A product of the store. It has the id of the pack, booster, hero or skin that it brings.
struct InAppDef {
    std::string Id;
    InAppType Type{};
    BOOST_DESCRIBE_CLASS(InAppDef, (), (Id, Type), (), ())
};
struct InAppEntity : InAppDef {
    std::string LocalizedPrice;   // as the player's country writes it
    platform::Price Price;
};

class IInAppService : public virtual Object {
public:
    /// Empty until the store has told its prices.
    virtual const std::vector<InAppEntity>& InAppPriceInfos() const = 0;
    const InAppEntity* FindProduct(std::string_view id) const {
        for (const auto& product : InAppPriceInfos()) {
            if (product.Id == id) return &product;
        }
        return nullptr;
    }
    /// Ends as not paid when anything goes wrong. Ask `IPaymentService::TryPay`, which knows all kinds of prices.
    virtual Task<Payment> BuyInApp(std::string inAppId) = 0;
    // Each start is followed by one end.
    virtual Event<>& OnPurchaseStarted() = 0;
    virtual Event<>& OnPurchaseFinished() = 0;
};

struct CurrencyPackDef {
    std::string Id;
    int Value = 0;   // what it gives
    int Cost = 0;    // in hard currency, of a soft pack
    CurrencyType Type{};
    BOOST_DESCRIBE_CLASS(CurrencyPackDef, (), (Id, Value, Cost, Type), (), ())
};
class CurrencyPackModel final : public PricedItem {
public:
    CurrencyPackModel(const CurrencyPackDef& def, Lazy<IPaymentService> payment);
    int Value() const { return _def.Value; }
    meta::CurrencyType CurrencyType() const { return _def.Type; }   // that it gives

private:
    CurrencyPackDef _def;
};

class ICurrencyPackService : public virtual Object {
public:
    // In the order of the table.
    virtual const std::vector<Ref<CurrencyPackModel>>& Soft() const = 0;
    virtual const std::vector<Ref<CurrencyPackModel>>& Hard() const = 0;
    virtual Task<bool> TryBuy(Ref<CurrencyPackModel> pack) = 0;   // true: bought, and in the purse
    virtual Event<>& EventPriceChange() = 0;                      // the store has told its prices
};

}   // namespace meta
