/*
 * Builds the rooms of a run from the dungeon's structure and the saved states, then works out from
 * the passed rooms which ones the hero sees and which he can enter. The constructor throws on
 * unknown ids and floors, so later steps follow links without checking them. After MarkPassed the
 * status of the other rooms is stale until UpdateDungeonProgress has run.
 */
#include "meta/run/RoomGraph.h"

#include <algorithm>

namespace meta {

// Only the Passed bit comes from the save; the others need UpdateDungeonProgress. The state is
// held by reference, so it must keep its place within the run while the room lives.
DungeonLevelModel::DungeonLevelModel(const DungeonLevelDef& def, const DungeonFloor& floor, Ref<IDungeonModel> dungeon,
                                     Ref<DungeonInProgressState> run, DungeonLevelState& state)
    : _def(def),
      _floor(floor),
      _dungeon(std::move(dungeon)),
      _run(std::move(run)),
      _state(state),
      _status(state.Passed ? LevelModelStatus::Passed : LevelModelStatus::None) {}

// Put together at each call, since the card chance changes once the room is passed.
RoomRewardTerms DungeonLevelModel::RewardTerms() const {
    const DungeonDef& dungeon = _dungeon->Def();
    return {.EnemyLevel = _floor.DefaultEnemyLevel,
            .HardToSoft = dungeon.HardToSoft,
            .ChestCardDrop = dungeon.ChestCardDrop,
            .CardDropChance = Passed() ? dungeon.CardDropChanceInPassDungeon : dungeon.CardDropChanceInNotPassDungeon,
            .WithoutReward = _dungeon->World().Def().Hiding};
}

// Sets the bit and the saved flag together, because the next graph is built from the flag. It
// neither writes the save nor raises the event.
void DungeonLevelModel::MarkPassed() {
    Add(LevelModelStatus::Passed);
    _state.Passed = true;
}

DungeonGraph::DungeonGraph(const DungeonStructure& structure, const Ref<IDungeonModel>& dungeon,
                           const Ref<DungeonInProgressState>& run) {
    const auto fail = [&](const std::string& problem) {
        throw std::invalid_argument("dungeon " + dungeon->Def().Id + ", structure " + structure.Id + ": " + problem);
    };
    if (structure.Levels.empty()) fail("there is no room");
    const auto& floors = dungeon->Template().Floors;
    for (const auto& def : structure.Levels) {
        const auto state = std::ranges::find(run->LevelStates, def.Id, &DungeonLevelState::LevelId);
        if (state == run->LevelStates.end()) fail("the run does not know room " + std::to_string(def.Id));
        if (def.Floor < 0 || def.Floor >= static_cast<int>(floors.size()))
            fail("there is no floor " + std::to_string(def.Floor));
        _levels.push_back(
            New<DungeonLevelModel>(def, floors[static_cast<std::size_t>(def.Floor)], dungeon, run, *state));
    }
    // A second pass, since a link may lead to a room that stands later in the structure.
    for (const auto& def : structure.Levels) {
        for (const int next : def.NextLevels) {
            if (!GetLevel(next)) fail("room " + std::to_string(def.Id) + " leads to no room " + std::to_string(next));
        }
    }
}

DungeonLevelModel* DungeonGraph::GetLevel(int id) const {
    const auto found = std::ranges::find(_levels, id, [](const auto& level) { return level->Id(); });
    return found == _levels.end() ? nullptr : found->Get();
}

DungeonLevelModel* DungeonGraph::LastPassed() const {
    DungeonLevelModel* last = nullptr;
    for (const auto& level : _levels) {
        // Strictly greater, so that of two passed rooms on one floor the first stays.
        if (level->Passed() && (!last || level->FloorId() > last->FloorId())) last = level.Get();
    }
    return last;
}

void DungeonGraph::UpdateDungeonProgress() {
    // Keeps bit 4 and drops the rest, or rooms beside the path taken would stay available.
    for (const auto& level : _levels)
        level->_status = LevelModelStatus(int(level->_status) & int(LevelModelStatus::Passed));
    const auto addToNext = [this](const DungeonLevelModel& level, LevelModelStatus status) {
        for (const int next : level.NextLevels()) GetLevel(next)->Add(status);
    };
    // OnNextFloor (1) and Open (2) together make Available (3). Rooms after the last passed one
    // get 1 here and 2 below, so they can be entered; those that only an earlier passed room leads
    // to get just 2 and are merely shown.
    if (const auto* last = LastPassed()) addToNext(*last, LevelModelStatus::OnNextFloor);
    else _levels.front()->Add(LevelModelStatus::Available);
    for (const auto& level : _levels) {
        if (level->Passed()) addToNext(*level, LevelModelStatus::Open);
    }
    // The last room is shown from the start, but this bit alone does not make it available.
    _levels.back()->Add(LevelModelStatus::Open);

    // Raised only when the status of all rooms is final, as a listener may read other rooms too.
    // The copy keeps the list and its rooms alive even if a listener replaces the graph.
    for (const auto levels = _levels; const auto& level : levels) level->EventChange().Raise();
}

}   // namespace meta
