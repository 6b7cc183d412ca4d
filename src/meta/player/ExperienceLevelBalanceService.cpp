/*
 * Checks the table of levels once, when it is built, and turns the experience of each row into
 * running totals. Later questions about levels and thresholds are answered from those totals, and
 * rely on the rows being in order from 1 without a gap.
 */
#include "meta/player/ExperienceLevelBalanceService.h"

#include <algorithm>
#include <stdexcept>

#include "base/Json.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/player/State.h"

namespace meta {

ExperienceLevelBalanceService::ExperienceLevelBalanceService(engine::IJsonSettingLoader& tables)
    : _levels(tables.GetData<ExperienceLevelDef>()) {
    for (const auto& row : _levels) {
        // One total is added for each accepted row, so the number of totals plus one is the level
        // that must come next. Negative experience is refused because the totals must never fall,
        // or the search in CalculateLevel would not work.
        if (row.Level != static_cast<int>(_totals.size()) + 1 || row.Experience < 0 ||
            (row.Level == 1 && row.Experience != 0)) {
            throw std::invalid_argument(
                "ExperienceLevelDef: the levels must go up from 1 without a gap, and the first must need no "
                "experience");
        }
        // Rows that need 0, 100 and 150 give the totals 0, 100 and 250.
        _totals.push_back((_totals.empty() ? 0 : _totals.back()) + row.Experience);
    }
    if (_levels.empty()) throw std::invalid_argument("ExperienceLevelDef: there is no level");
}

int ExperienceLevelBalanceService::CalculateLevel(int experience) const {
    // Finds the first total above the experience; its index is the number of levels reached. With
    // totals of 0, 100 and 250, 99 gives level 1, 100 gives 2, and 250 or more gives 3. Negative
    // experience finds index 0, which is raised to level 1.
    const auto next = std::ranges::upper_bound(_totals, experience);
    return std::max(1, static_cast<int>(next - _totals.begin()));
}

ExperienceThreshold ExperienceLevelBalanceService::GetExperienceThreshold(int level) const {
    const auto total = [this](int row) { return row > 0 ? _totals[static_cast<std::size_t>(row) - 1] : 0; };
    // Levels outside the table are pulled to its ends and do not raise. With the same totals,
    // level 3 gives 100 and 250, as does any higher one, and level 0 gives 0 and 0.
    const int last = std::clamp(level, 0, MaxLevel());
    return {total(last - 1), total(last)};
}

ExperienceState ExperienceLevelBalanceService::GetDefaultExperienceState() const {
    ExperienceState state;
    state.Experience = _levels.front().Experience;
    state.Level = _levels.front().Level;
    state.Hp = _levels.front().Hp;
    return state;
}

const ExperienceLevelDef& ExperienceLevelBalanceService::RowOf(int level) const {
    // Raises for a level outside the table, unlike GetExperienceThreshold, since there is no row
    // to refer to.
    if (level < 1 || level > MaxLevel()) throw std::invalid_argument("Invalid level " + std::to_string(level));
    return _levels[static_cast<std::size_t>(level) - 1];
}

}   // namespace meta
