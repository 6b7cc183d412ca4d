/*
 * Runs the calendar of daily rewards on a saved record of the current day, whether its reward was
 * taken and when. RewardAvailable() and NeedGetReward() bring that record up to today first, while
 * CurrentModel() and ApplyAndGetRewards() use it as it stands, so ask one of the first two before
 * them.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/player/Player.h"
#include "meta/shop/DailyReward.h"
#include "meta/shop/State.h"

namespace meta {

class BoosterService;

class DailyRewardService final : public virtual IDailyRewardService, public virtual IDailyRewardTestService {
public:
    DailyRewardService(engine::IJsonSettingLoader& tables, BoosterService& boosters,
                       engine::SaveProvider<DailyRewardState>& save, ISessionService& sessions,
                       const IConstantBalanceService& constants, Clock& clock);

    std::vector<DailyRewardModel> Models() const override;
    DailyRewardModel CurrentModel() const override;
    bool NeedGetReward() override;
    bool RewardAvailable() override;
    Task<std::vector<CardReward>> ApplyAndGetRewards() override;
    void ResetState(int dayNumber) override;

private:
    // A reward taken yesterday moves day 3 to 4; an untaken one leaves it at 3; a missed day or
    // the end of the table leads back to 1. Calling it again on the same date does not advance
    // further.
    void TurnPage();

    BoosterService& _boosters;
    engine::SaveProvider<DailyRewardState>& _save;
    ISessionService& _sessions;
    const IConstantBalanceService& _constants;
    Clock& _clock;
    std::vector<Ref<BoosterModel>> _days;   // from day 1
};

}   // namespace meta
