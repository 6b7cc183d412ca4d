#pragma once
#include <vector>

#include "meta/player/ExperienceLevelDef.h"
#include "meta/player/Player.h"

namespace engine {
class IJsonSettingLoader;
}

namespace meta {

struct ExperienceState;

/// The table of the player's levels, which go up from 1. Experience is counted from the beginning of the game.
class ExperienceLevelBalanceService final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    explicit ExperienceLevelBalanceService(engine::IJsonSettingLoader& tables);

    int MaxLevel() const { return static_cast<int>(_levels.size()); }
    int CalculateLevel(int experience) const;
    // These raise `std::invalid_argument` for a level that does not exist.
    int CalculateHpByLevel(int level) const { return RowOf(level).Hp; }
    int CalculateHpByExperience(int experience) const { return CalculateHpByLevel(CalculateLevel(experience)); }
    int GetRewardValue(int level) const { return RowOf(level).HardRewardValue; }
    ExperienceThreshold GetExperienceThreshold(int level) const;   // of the last one for those beyond it
    ExperienceState GetDefaultExperienceState() const;             // how the player begins

private:
    const ExperienceLevelDef& RowOf(int level) const;

    std::vector<ExperienceLevelDef> _levels;
    std::vector<int> _totals;   // experience up to that level
};

}   // namespace meta
