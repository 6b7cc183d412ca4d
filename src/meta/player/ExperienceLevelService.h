/*
 * Puts the saved experience and the table of levels behind one interface: current values are read
 * from the save, and what belongs to a given level is asked of the table. After construction the
 * level changes through ExperienceUp, which also raises the two events held here.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/player/ExperienceLevelBalanceService.h"

namespace platform {
class IAnalytics;
}

namespace meta {

class ICurrencyService;
struct ExperienceState;

/// How far the player is in the table of levels.
class ExperienceLevelService final : public virtual IExperienceLevelService {
public:
    static constexpr bool kIsRegistered = true;

    ExperienceLevelService(const ExperienceLevelBalanceService& levels, engine::SaveProvider<ExperienceState>& save,
                           ICurrencyService& currency, platform::IAnalytics& analytics);

    void ExperienceUp(int value) override;
    Event<const ExperienceChangedEventArgs&>& ExperienceChangedEvent() override { return _experienceChanged; }
    Event<>& LevelUpEvent() override { return _levelUp; }

    int CurrentLevel() const override;
    int MaxLevel() const override { return _levels.MaxLevel(); }
    int CurrentExperience() const override;
    // Asks for the level after the current one. At the last level there is none, and the table
    // then answers with the threshold of the last.
    ExperienceThreshold CurrentExperienceThreshold() const override {
        return _levels.GetExperienceThreshold(CurrentLevel() + 1);
    }
    int CalculateHpByLevel(int level) const override { return _levels.CalculateHpByLevel(level); }
    int GetRewardValue(int level) const override { return _levels.GetRewardValue(level); }

private:
    // The four references are not owned and must outlive the service.
    const ExperienceLevelBalanceService& _levels;
    engine::SaveProvider<ExperienceState>& _save;
    ICurrencyService& _currency;
    platform::IAnalytics& _analytics;
    Event<const ExperienceChangedEventArgs&> _experienceChanged;
    Event<> _levelUp;
};

}   // namespace meta
