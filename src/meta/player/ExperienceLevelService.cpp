/*
 * Derives the player's level and Hp from the saved experience by the table of levels. The
 * constructor brings the saved level into line with the table; ExperienceUp adds points, saves,
 * tells the listeners and, on a rise, pays the reward. The save comes before the events, so
 * listeners find the new state.
 */
#include "meta/player/ExperienceLevelService.h"

#include <algorithm>

#include "base/Numbers.h"
#include "meta/player/Currency.h"
#include "meta/player/State.h"
#include "platform/services/Analytics.h"

namespace meta {

ExperienceLevelService::ExperienceLevelService(const ExperienceLevelBalanceService& levels,
                                               engine::SaveProvider<ExperienceState>& save, ICurrencyService& currency,
                                               platform::IAnalytics& analytics)
    : _levels(levels), _save(save), _currency(currency), _analytics(analytics) {
    // What was earned holds, even if an update asks more or less for a level.
    ExperienceState& player = _save.State;
    const int level = _levels.CalculateLevel(player.Experience), health = CalculateHpByLevel(level);
    // Nothing is written when the table still gives the same two values.
    if (player.Level == level && player.Hp == health) return;
    player.Level = level;
    player.Hp = health;
    _save.Save();
}

int ExperienceLevelService::CurrentLevel() const { return _save.State.Level; }
int ExperienceLevelService::CurrentExperience() const { return _save.State.Experience; }

void ExperienceLevelService::ExperienceUp(int value) {
    ExperienceState& player = _save.State;
    // Added in 64 bits, as two ints could overflow, and capped at the last level's Up: 90 points,
    // a gain of 30 and an Up of 100 give 100.
    const int total =
        std::min(Saturate(std::int64_t{player.Experience} + value), _levels.GetExperienceThreshold(MaxLevel()).Up);
    const int previous = std::exchange(player.Level, _levels.CalculateLevel(total));
    player.Experience = total;
    player.Hp = CalculateHpByLevel(player.Level);
    _save.Save();
    _experienceChanged.Raise({*this, player.Level, player.Hp});
    if (player.Level <= previous) return;
    _levelUp.Raise();
    // Paid once, for the level reached, however many the gain has crossed.
    _currency.ChangeHard(GetRewardValue(player.Level), "FromLevelUpReward");
    _analytics.LogEvent("player_level_up", {{"Level", std::to_string(player.Level)}});
}

}   // namespace meta
