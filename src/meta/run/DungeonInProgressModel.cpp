/*
 * Answers questions about one run by combining its saved record, the authored dungeon and the
 * hero. Health changes are written to the shared `State` and then published from it, so listeners
 * see the clamped figures. Saving is left to the caller. The tallies of cards and deaths are kept
 * only in memory and start empty with each new model.
 */
#include "meta/run/DungeonInProgressModel.h"

#include <algorithm>

#include "base/Json.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/StatusType.h"
#include "rules/records/StatusDef.h"

namespace meta {
namespace {

template <class Key>
void Count(std::vector<std::pair<Key, int>>& counters, Key key) {
    const auto found = std::ranges::find(counters, key, &std::pair<Key, int>::first);
    if (found != counters.end()) ++found->second;
    else counters.emplace_back(key, 1);
}

}   // namespace

// The order of the members in the class matters here: `State` takes over the record before `Graph`
// reads it, and `Graph` gets `dungeon` before `_dungeon` moves it away.
DungeonInProgressModel::DungeonInProgressModel(Ref<IDungeonModel> dungeon, const DungeonStructure& structure,
                                               Ref<DungeonInProgressState> state, const IRunHero& hero)
    : State(std::move(state)),
      Graph(structure, dungeon, State),
      _dungeon(std::move(dungeon)),
      _structure(structure),
      _hero(hero),
      _dungeonStatuses(ReadAuthoredJson<std::vector<StatusDef>>(_dungeon->Def().Status,
                                                                "DungeonDef: " + _dungeon->Def().Id + ": Status")),
      _levels(Graph.Levels().begin(), Graph.Levels().end()) {
    PublishHealth();
}

int DungeonInProgressModel::LastFloorIndex() const {
    return std::ranges::max(_structure.Levels, {}, &DungeonLevelDef::Floor).Floor;
}

// Floors count from 0, which is also the answer while no room is passed. Once a room on the last
// floor is passed there is no next one, and the result is empty.
std::optional<int> DungeonInProgressModel::GetNextFloor() const {
    const auto* last = LastPassed();
    if (!last) return 0;
    if (last->FloorId() >= LastFloorIndex()) return {};
    return last->FloorId() + 1;
}

std::vector<Ref<IStatus>> DungeonInProgressModel::Statuses() const {
    std::vector<Ref<IStatus>> statuses = State->Statuses;
    for (const auto& def : _dungeonStatuses) statuses.push_back(StatusUtils::GetStatus(def));
    for (auto& status : _hero.HeroStatuses()) statuses.push_back(std::move(status));
    return statuses;
}

// The maximum is set first because it bounds the new health: with `current` 45 and `maximum` 40
// the hero ends at 40, and with `current` -5 at 0.
void DungeonInProgressModel::UpdateHealth(int current, std::optional<int> maximum) {
    if (maximum) State->MaxHealth = *maximum;
    State->CurrentHealth = std::max(0, std::min(current, State->MaxHealth));
    PublishHealth();
}

void DungeonInProgressModel::OnUseAbility(CardType card) { Count(_usedCards, card); }
void DungeonInProgressModel::EnemyDied(EnemyType enemy) { Count(_deaths, enemy); }

void DungeonInProgressModel::ResetLevelParams() {
    _usedCards.clear();
    _deaths.clear();
    _dropHandCount = 0;
}

CardType DungeonInProgressModel::MostUsableAbility() const {
    std::pair best{CardType::None, 0};
    for (const auto& used : _usedCards) {
        // With `>=` a later card replaces an equal one: counts of 3, 5, 5 give the third card.
        if (used.second >= best.second) best = used;
    }
    return best.first;
}

int DungeonInProgressModel::EnemyDeathCount(EnemyType enemy) const {
    const auto found = std::ranges::find(_deaths, enemy, &std::pair<EnemyType, int>::first);
    return found == _deaths.end() ? 0 : found->second;
}

}   // namespace meta
