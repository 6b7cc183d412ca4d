#include "meta/player/ExperienceLevelService.h"

#include <algorithm>
#include <stdexcept>

#include "base/Json.h"
#include "base/Numbers.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/player/Currency.h"
#include "meta/player/State.h"
#include "platform/services/Analytics.h"

namespace meta {

ExperienceLevelService::ExperienceLevelService(engine::IJsonSettingLoader& tables,
                                               engine::SaveProvider<ExperienceState>& save, ICurrencyService& currency,
                                               platform::IAnalytics& analytics)
    : _save(save), _currency(currency), _analytics(analytics), _levels(tables.GetData<ExperienceLevelDef>()) {
    for (const auto& row : _levels) {
        if (row.Level != static_cast<int>(_totals.size()) + 1 || row.Experience < 0 ||
            (row.Level == 1 && row.Experience != 0)) {
            throw std::invalid_argument(
                "ExperienceLevelDef: the levels must go up from 1 without a gap, and the first must need no "
                "experience");
        }
        _totals.push_back((_totals.empty() ? 0 : _totals.back()) + row.Experience);
    }
    if (_levels.empty()) throw std::invalid_argument("ExperienceLevelDef: there is no level");

    // What was earned holds, even if an update asks more or less for a level.
    ExperienceState& player = _save.State;
    const int level = CalculateLevel(player.Experience);
    if (player.Level == level && player.Hp == CalculateHpByLevel(level)) return;
    player.Level = level;
    player.Hp = CalculateHpByLevel(level);
    _save.Save();
}

int ExperienceLevelService::CurrentLevel() const { return _save.State.Level; }

int ExperienceLevelService::LevelExperienceCurrent() const { return _save.State.Experience - Threshold().Low; }

ExperienceLevelService::ExperienceThreshold ExperienceLevelService::Threshold() const {
    const int next = NextLevel();
    return {next > 1 ? _totals[static_cast<std::size_t>(next) - 2] : 0, _totals[static_cast<std::size_t>(next) - 1]};
}

int ExperienceLevelService::CalculateLevel(int experience) const {
    const auto next = std::ranges::upper_bound(_totals, experience);
    return std::max(1, static_cast<int>(next - _totals.begin()));
}

const ExperienceLevelDef& ExperienceLevelService::RowOf(int level) const {
    if (level < 1 || level > MaxLevel()) throw std::invalid_argument("Invalid level " + std::to_string(level));
    return _levels[static_cast<std::size_t>(level) - 1];
}

void ExperienceLevelService::ExperienceUp(int value) {
    ExperienceState& player = _save.State;
    const int total = std::min(Saturate(std::int64_t{player.Experience} + value), _totals.back());
    const int previous = std::exchange(player.Level, CalculateLevel(total));
    player.Experience = total;
    player.Hp = CalculateHpByLevel(player.Level);
    _save.Save();
    _experienceChanged.Raise();
    if (player.Level <= previous) return;
    _levelUp.Raise();
    _currency.ChangeHard(GetRewardValue(player.Level), "FromLevelUpReward");
    _analytics.LogEvent("player_level_up", {{"Level", std::to_string(player.Level)}});
}

}   // namespace meta
