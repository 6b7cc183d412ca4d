/*
 * Works out the player's energy as the saved amount plus the points that time has brought back,
 * and handles spending, buying and refills for advertisements. AddEnergy is where the saved amount
 * is rewritten: it takes in the restored points and starts the timer again. Refills for
 * advertisements have a count of their own, renewed by the calendar day when somebody asks for it.
 */
#include "meta/player/EnergyService.h"

#include <algorithm>
#include <stdexcept>

#include "base/Numbers.h"
#include "meta/DebugService.h"
#include "meta/balance/Constants.h"
#include "meta/player/Currency.h"
#include "meta/player/State.h"

namespace meta {

EnergyService::EnergyService(engine::SaveProvider<EnergyState>& save, const IConstantBalanceService& constants,
                             IAdvertisementService& advertisements, ICurrencyService& currency,
                             const IDebugService& debug, Clock& clock)
    : _save(save),
      _constants(constants.Values()),
      _advertisements(advertisements),
      _currency(currency),
      _debug(debug),
      _clock(clock) {}

// Although const, it may correct and save the state, since every reading of the energy passes
// through here.
std::int64_t EnergyService::SecondsSinceLastChange() const {
    const auto now = _clock.Now().Ticks;
    // The clock was set back. Torches come from now on, or there would be none until that date.
    if (auto& last = _save.State.LastEnergyChange; last > now) {
        last = now;
        _save.Save();   // or each start would begin anew
    }
    // Whole seconds; the fraction is dropped.
    return (now - _save.State.LastEnergyChange) / TimeSpan::kPerSecond;
}

int EnergyService::RestoredEnergy() const {
    // What was bought beyond the maximum stays.
    const std::int64_t room = _constants.MaxEnergy - std::clamp(_save.State.Energy, 0, _constants.MaxEnergy);
    // Time earns whole points, but no more than there is room for. With a maximum of 10, a saved 8
    // and 300 seconds a point, 1000 seconds earn 3 and give 2. A saved 12 has no room, so it stays
    // 12. The restore time must not be zero, as it divides.
    return static_cast<int>(std::min(SecondsSinceLastChange() / _constants.OneEnergyRestoreTime, room));
}

int EnergyService::Energy() const { return Saturate(std::int64_t{_save.State.Energy} + RestoredEnergy()); }
int EnergyService::MaxEnergy() const { return _constants.MaxEnergy; }
int EnergyService::EnergyForDungeon() const { return _constants.EnergyForDungeon; }
int EnergyService::EnergyAdRepairValue() const { return _constants.EnergyAdRepairValue; }

int EnergyService::OneEnergyRestoreTime() const { return _constants.OneEnergyRestoreTime; }

std::int64_t EnergyService::SecondsBeforeRestoreNext() const {
    // At the maximum RestoredEnergy is held down by the room, and the sum below would go negative:
    // 2 points given after 1000 seconds would make 300 * 3 - 1000 = -100.
    if (FullEnergy()) return 0;
    // The moment of the next point less the time gone by: after 1000 seconds at 300 a point, 3
    // have come and the fourth is 1200 - 1000 = 200 seconds away.
    return std::int64_t{OneEnergyRestoreTime()} * (RestoredEnergy() + 1) - SecondsSinceLastChange();
}
std::int64_t EnergyService::SecondsBeforeFullRestore() const {
    return FullEnergy() ? 0 : (std::int64_t{MaxEnergy()} - Energy()) * OneEnergyRestoreTime();
}

bool EnergyService::EnoughEnergyToBattle() const {
    return Energy() >= _constants.EnergyForDungeon || _debug.UnlimitedEnergy();
}

// Also turns the day over, so it has to be asked before the saved count is used, as
// TryBuyEnergyForAds does.
int EnergyService::LostEnergyAdRepairCountForDay() {
    EnergyState& state = _save.State;
    const DateTime now = _clock.Now();
    // A mark later than the start of today would hold back the renewal until the clock caught up
    // with it. It is moved to today, and the count stays as it is.
    if (const auto today = now.StartOfDay().Ticks; state.EnergyRepairZeroingTime > today) {   // set back, too
        state.EnergyRepairZeroingTime = today;
        _save.Save();
    }
    if (now.Ticks - state.EnergyRepairZeroingTime >= TimeSpan::FromDays(1).Ticks) {
        // The start of the day and not the present moment, so the count renews at midnight. If
        // somebody first asks at 18:00, the next renewal is still due at the coming midnight, not
        // at 18:00 tomorrow.
        state.EnergyRepairZeroingTime = now.StartOfDay().Ticks;
        state.LostEnergyAdRepairCount = _constants.EnergyAdRepairCountForDay;
        _save.Save();
    }
    return state.LostEnergyAdRepairCount;
}

IEnergyService::Offer EnergyService::GetEnergyOfferData(bool bigPack) const {
    if (bigPack) return {_constants.EnergyCurrencyRepairCost, _constants.EnergyCurrencyRepairValue};
    return {_constants.EnergyCurrencySmallPackRepairCost, _constants.EnergyCurrencySmallPackRepairValue};
}

void EnergyService::OnStartDungeon() {
    // Does not ask whether there is enough, unlike SpendEnergy; EnoughEnergyToBattle is the
    // question to ask first.
    if (!_debug.UnlimitedEnergy()) AddEnergy(-_constants.EnergyForDungeon);
}

void EnergyService::SpendEnergy() {
    if (Energy() < EnergyForDungeon()) throw std::logic_error("Need more energy");
    AddEnergy(-EnergyForDungeon());
}

void EnergyService::AddEnergy(int count) {
    // Read before anything is written, because it includes the restored points, which the new
    // timestamp would otherwise wipe out. A saved 4 with 2 restored and a count of -5 is saved as
    // 1, and listeners hear 1 and 6.
    const int before = Energy();
    _save.State.Energy = Saturate(std::int64_t{before} + count);
    _save.State.LastEnergyChange = _clock.Now().Ticks;
    _save.Save();
    _changed.Raise({_save.State.Energy, before});
}

bool EnergyService::TryBuyForCurrency(int cost, int value) {
    // Payment comes first, so a refused one gives no energy.
    if (!_currency.TryPay(CurrencyType::Hard, cost, "ForEnergy")) return false;
    AddEnergy(value);
    return true;
}

Task<bool> EnergyService::TryBuyEnergyForAds() {
    if (LostEnergyAdRepairCountForDay() <= 0 || !_advertisements.IsRewardedAvailable()) co_return false;
    // An advertisement that was not watched to its reward uses up none of the day's refills.
    if (!co_await _advertisements.ShowRewardAsync()) co_return false;
    EnergyState& state = _save.State;
    state.LostEnergyAdRepairCount = std::max(state.LostEnergyAdRepairCount - 1, 0);
    // Using the last refill moves the mark to the start of today, so the next ones come with the
    // following midnight.
    if (state.LostEnergyAdRepairCount == 0) state.EnergyRepairZeroingTime = _clock.Now().StartOfDay().Ticks;
    AddEnergy(_constants.EnergyAdRepairValue);
    co_return true;
}

}   // namespace meta
