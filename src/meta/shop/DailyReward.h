#pragma once
// The calendar: a present for each day in a row.
#include <string_view>
#include <vector>

#include "base/Object.h"
#include "meta/shop/Boosters.h"

namespace meta {

struct DailyRewardModel {
    int DayNumber = 0;
    Ref<BoosterModel> Booster;
    bool GotReward = false;

    const std::string& Id() const { return Booster->Id(); }
};

class IDailyRewardService : public virtual Object {
public:
    virtual std::vector<DailyRewardModel> Models() const = 0;
    virtual DailyRewardModel CurrentModel() const = 0;   // raises while the calendar has not begun

    /// Whether to open the calendar now: the day's reward waits, and its hour has come.
    virtual bool NeedGetReward() = 0;
    virtual bool RewardAvailable() = 0;   // turns the page of the calendar

    /// Gives the player the reward of the current day. What is returned is his already.
    virtual Task<std::vector<CardReward>> ApplyAndGetRewards() = 0;
};
/// For tests and developers.
class IDailyRewardTestService : public virtual Object {
public:
    virtual void ResetState(int dayNumber) = 0;   // that day is the current one, and its reward waits
};

}   // namespace meta
