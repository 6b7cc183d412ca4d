#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "base/Event.h"
#include "base/tasks/Sources.h"
#include "meta/Enums.h"
#include "meta/Fwd.h"

namespace meta {

struct CurrencyChangeParams {
    meta::CurrencyType CurrencyType{};
    int CurrentValue = 0, Delta = 0;   // after the change; what was asked for
    int OldValue = CurrentValue - Delta;
};

/// The player's two purses. Every change is saved, told and reported under the name of its source.
class ICurrencyService : public virtual Object {
public:
    virtual const ReactiveProperty<int>& GetCurrency(CurrencyType type) const = 0;
    const ReactiveProperty<int>& Soft() const { return GetCurrency(CurrencyType::Soft); }
    const ReactiveProperty<int>& Hard() const { return GetCurrency(CurrencyType::Hard); }
    /// Negative to spend; an empty purse stays at 0. Ask `TryPay` for prices.
    virtual void ChangeCurrencyValue(CurrencyType type, int count, std::string_view source) = 0;
    void ChangeSoft(int count, std::string_view source) { ChangeCurrencyValue(CurrencyType::Soft, count, source); }
    void ChangeHard(int count, std::string_view source) { ChangeCurrencyValue(CurrencyType::Hard, count, source); }
    virtual bool TryPay(CurrencyType type, int price, std::string_view source) = 0;
    bool CanPay(CurrencyType type, int price) const { return GetCurrency(type).Value() >= price; }
    virtual Event<const CurrencyChangeParams&>& EventCurrencyChanged() = 0;
};

/// A price. For real money, `Id` is the store's name of the product.
struct Cost {
    std::string Id;
    meta::CostType CostType = CostType::Free;
    int CostValue = 0;
};
struct Payment {
    bool Paid = false;
    /// Of real money: set it once the player has what he bought, or the store will deliver it again. Setting it also
    /// writes the save.
    std::optional<CompletionSource<bool>> Delivered;
};

namespace PaymentUtils {
/// The purse that such a price comes out of. Raises `std::out_of_range` for real money and for gifts.
CurrencyType ToCurrencyType(CostType type);
}   // namespace PaymentUtils

class IPaymentService : public virtual Object {
public:
    virtual bool CanPay(CostType type, int amount) const = 0;
    bool CanPay(const Cost& cost) const { return CanPay(cost.CostType, cost.CostValue); }
    virtual Task<Payment> TryPay(Cost cost, bool forceFree) = 0;
    virtual std::string GetCost(const Cost& cost) const = 0;   // as the player reads it
};

/// Something with a price on it.
class IPurchaseItem : public virtual Object {
public:
    virtual const meta::Cost& Cost() const = 0;
    virtual bool CanPay() const = 0;
    virtual std::string LocalizedCostValue() const = 0;
    virtual Event<>& OnCostChanged() = 0;   // the store has told its prices
    const std::string& Id() const { return Cost().Id; }
};

/// What a purchase gives.
class IPurchaseReward : public virtual Object {
public:
    virtual const std::string& Id() const = 0;
};

/// Gives what was bought for real money, also long after it was paid.
class IInAppConsumer : public virtual Object {
public:
    virtual bool RestoreInApp(std::string_view productId) = 0;   // false: it gives no such thing, or not now
    virtual void UpdateInAppPriceInfo() = 0;
};

}   // namespace meta
