#include "meta/shop/DailyRewardService.h"

#include <algorithm>
#include <stdexcept>

#include "base/Json.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/shop/BoosterService.h"

namespace meta {

DailyRewardService::DailyRewardService(engine::IJsonSettingLoader& tables, BoosterService& boosters,
                                       engine::SaveProvider<DailyRewardState>& save, ISessionService& sessions,
                                       const IConstantBalanceService& constants, Clock& clock)
    : _boosters(boosters), _save(save), _sessions(sessions), _constants(constants), _clock(clock) {
    for (const auto& day : tables.GetData<DailyRewardDef>()) _days.push_back(Ref(&boosters.GetBooster(day.BoosterId)));
}

std::vector<DailyRewardModel> DailyRewardService::Models() const {
    const auto& state = _save.State;
    std::vector<DailyRewardModel> models;
    for (int day = 1; const auto& booster : _days) {
        const bool isTaken =
            day < state.CurrentDayNumber || (day == state.CurrentDayNumber && state.CurrentDayRewardGet);
        models.push_back({day++, booster, isTaken});
    }
    return models;
}

DailyRewardModel DailyRewardService::CurrentModel() const {
    const int day = _save.State.CurrentDayNumber;
    if (day < 1 || day > static_cast<int>(_days.size())) throw std::invalid_argument("Invalid current day");
    return Models()[day - 1];
}

bool DailyRewardService::NeedGetReward() {
    // Who comes before the hour has played on this day all the same: the page is turned first.
    return RewardAvailable() && _clock.Now().TimeOfDay() >= _constants.Values().RewardShowTime;
}

bool DailyRewardService::RewardAvailable() {
    TurnPage();
    return _save.State.CurrentDayNumber > 0 && !_save.State.CurrentDayRewardGet;
}

void DailyRewardService::TurnPage() {
    auto& state = _save.State;
    const DateTime now = _clock.Now(), today = now.StartOfDay();
    // The clock was set back. The reward counts as today's, or there would be none until that date.
    if (state.CurrentDayRewardGetTime > now) state.CurrentDayRewardGetTime = now;

    const DateTime taken = state.CurrentDayRewardGetTime.StartOfDay();
    DateTime played = _sessions.PreviousDaysLastSessionStart().StartOfDay();
    if (taken < today) played = std::max(played, taken);
    const TimeSpan day = TimeSpan::FromDays(1);
    const bool isFirst = state.CurrentDayNumber == 0;
    if (today - played < day || taken == today) return;

    if (isFirst || today - played > day) {
        state.CurrentDayNumber = 1;   // a day was missed
    } else if (state.CurrentDayRewardGet) {
        ++state.CurrentDayNumber;
    }
    if (state.CurrentDayNumber > static_cast<int>(_days.size())) state.CurrentDayNumber = 1;
    state.CurrentDayRewardGet = false;
    _save.Save();
}

void DailyRewardService::ResetState(int dayNumber) {
    // As if the last one was taken today: then the page is not turned before tomorrow.
    _save.State = {
        .CurrentDayNumber = dayNumber, .CurrentDayRewardGet = false, .CurrentDayRewardGetTime = _clock.Now()};
    _save.Save();
}

/// What is free is given at once, so the gift and its mark go into the same save: neither is there without the other.
Task<std::vector<CardReward>> DailyRewardService::ApplyAndGetRewards() {
    auto& state = _save.State;
    const auto today = CurrentModel();
    if (today.GotReward) co_return {};
    auto purchase = co_await _boosters.TryPurchase(today.Booster, true, CardObtaining::DailyReward);
    if (!purchase.Success)
        throw std::runtime_error("The reward of day " + std::to_string(today.DayNumber) + " was not given");
    state.CurrentDayRewardGet = true;
    state.CurrentDayRewardGetTime = _clock.Now();
    _save.Save();
    co_return std::move(purchase.Rewards);
}

}   // namespace meta
