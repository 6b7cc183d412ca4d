/*
 * Declares the service behind the player's two purses. Reading gives an observable value, and
 * writing goes through ChangeCurrencyValue, which keeps that value and the saved record the same.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/player/Currency.h"

namespace platform {
class IAnalytics;
}

namespace meta {

struct Currency;
struct CurrencyState;

class CurrencyService final : public virtual ICurrencyService {
public:
    static constexpr bool kIsRegistered = true;

    CurrencyService(engine::SaveProvider<CurrencyState>& save, platform::IAnalytics& analytics);

    const ReactiveProperty<int>& GetCurrency(CurrencyType type) const override;
    void ChangeCurrencyValue(CurrencyType type, int count, std::string_view source) override;
    bool TryPay(CurrencyType type, int price, std::string_view source) override;
    Event<const CurrencyChangeParams&>& EventCurrencyChanged() override { return _changed; }

private:
    // Ties the record in the save to the value that observers follow. Setting one without the
    // other would show an amount that differs from the saved one, so they change together.
    struct Purse {
        explicit Purse(Currency& saved);
        Currency& Saved;
        ReactiveProperty<int> Value;
    };
    // Whatever is not Soft is taken for the hard purse, as in GetCurrency; a third type would need
    // a change in both.
    Purse& PurseOf(CurrencyType type) { return type == CurrencyType::Soft ? _soft : _hard; }

    engine::SaveProvider<CurrencyState>& _save;
    platform::IAnalytics& _analytics;
    Purse _soft, _hard;
    Event<const CurrencyChangeParams&> _changed;
};

}   // namespace meta
