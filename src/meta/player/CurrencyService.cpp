/*
 * Keeps the soft and the hard purse, each as a record in the save and a value that others can
 * observe. Payments and other changes all end in ChangeCurrencyValue, which corrects the amount,
 * updates both copies, saves, raises the event and then reports to analytics.
 */
#include "meta/player/CurrencyService.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/Numbers.h"
#include "base/log/EngineLog.h"
#include "meta/player/State.h"
#include "platform/services/Analytics.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

/// What the save counts. A purse that it does not know yet begins empty.
Currency& SavedCurrency(CurrencyState& state, CurrencyType type) {
    const auto found = std::ranges::find(state.Currencies, type, &Currency::CurrencyType);
    return found != state.Currencies.end() ? *found : state.Currencies.emplace_back(Currency{type, 0});
}

}   // namespace

CurrencyService::Purse::Purse(Currency& saved) : Saved(saved), Value(saved.Value) {}

CurrencyService::CurrencyService(engine::SaveProvider<CurrencyState>& save, platform::IAnalytics& analytics)
    : _save(save),
      _analytics(analytics),
      _soft(SavedCurrency(save.State, CurrencyType::Soft)),
      _hard(SavedCurrency(save.State, CurrencyType::Hard)) {}

const ReactiveProperty<int>& CurrencyService::GetCurrency(CurrencyType type) const {
    return (type == CurrencyType::Soft ? _soft : _hard).Value;
}

// Spending more than there is empties the purse: 30 with a count of -50 comes to -20, which is
// logged and corrected to 0. Callers that must not sell below the price use TryPay, which checks
// first.
void CurrencyService::ChangeCurrencyValue(CurrencyType type, int count, std::string_view source) {
    Purse& purse = PurseOf(type);
    // 64 bits: a full purse must not turn over into a debt.
    int value = Saturate(std::int64_t{purse.Saved.Value} + count);
    if (value < 0) {
        EngineLog::Error(fmt::format("Invalide operation result {} count {} result {} correct to {}", EnumText(type),
                                     count, value, 0));
        value = 0;
    }
    // Both copies change before the event is raised, so a listener that asks GetCurrency finds the
    // new amount.
    purse.Saved.Value = value;
    purse.Value.Set(value);
    _save.Save();
    _changed.Raise({type, value, count});
    // A change by 0 is still saved and told to listeners, but it is neither income nor expense and
    // is not reported.
    if (count == 0) return;
    // The purse and the sign make up the name: -20 from the hard purse is reported as
    // "hard_expense" with the value -20.
    const std::string event = type == CurrencyType::Soft ? "soft" : "hard";
    _analytics.LogEvent(event + (count > 0 ? "_income" : "_expense"),
                        {{"Source", std::string(source)}, {"Value", count}});
}

bool CurrencyService::TryPay(CurrencyType type, int price, std::string_view source) {
    // A price equal to the amount passes and leaves 0. A refusal changes nothing, so the caller
    // can simply give up.
    if (!CanPay(type, price)) return false;
    ChangeCurrencyValue(type, -price, source);
    return true;
}

}   // namespace meta
