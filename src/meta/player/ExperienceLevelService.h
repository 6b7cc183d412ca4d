#pragma once
#include <vector>

#include "engine/save/SaveProvider.h"
#include "meta/player/ExperienceLevelDef.h"
#include "meta/player/Player.h"

namespace engine {
class IJsonSettingLoader;
}
namespace platform {
class IAnalytics;
}

namespace meta {

class ICurrencyService;
struct ExperienceState;

/// The table of levels, and how far the player is in it.
class ExperienceLevelService final : public virtual IExperienceLevelService {
public:
    static constexpr bool kIsRegistered = true;

    ExperienceLevelService(engine::IJsonSettingLoader& tables, engine::SaveProvider<ExperienceState>& save,
                           ICurrencyService& currency, platform::IAnalytics& analytics);

    void ExperienceUp(int value) override;
    Event<>& ExperienceChangedEvent() override { return _experienceChanged; }
    Event<>& LevelUpEvent() override { return _levelUp; }

    int CurrentLevel() const override;
    int MaxLevel() const override { return static_cast<int>(_levels.size()); }
    int NextLevel() const override { return std::min(CurrentLevel() + 1, MaxLevel()); }
    int CalculateHpByLevel(int level) const override { return RowOf(level).Hp; }
    int GetRewardValue(int level) const override { return RowOf(level).HardRewardValue; }
    int LevelExperienceCurrent() const override;
    int LevelExperienceMax() const override { return Threshold().Up - Threshold().Low; }

private:
    /// All the experience at which the level began, and at which the next one will. The last level shows the way to
    /// itself, as a full bar.
    struct ExperienceThreshold {
        int Low, Up;
    };
    ExperienceThreshold Threshold() const;
    int CalculateLevel(int experience) const;
    const ExperienceLevelDef& RowOf(int level) const;

    engine::SaveProvider<ExperienceState>& _save;
    ICurrencyService& _currency;
    platform::IAnalytics& _analytics;
    std::vector<ExperienceLevelDef> _levels;   // the first is level 1
    std::vector<int> _totals;                  // experience from the beginning up to that level
    Event<> _experienceChanged, _levelUp;
};

}   // namespace meta
