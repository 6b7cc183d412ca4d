#pragma once
#include "meta/run/Run.h"
#include "meta/worlds/State.h"

namespace meta {

/// A room of a run. Its kind and whether it was passed stand in the save, all else follows from that.
class DungeonLevelModel final : public virtual IDungeonLevelModel {
public:
    DungeonLevelModel(const DungeonLevelDef& def, const DungeonFloor& floor, Ref<IDungeonModel> dungeon,
                      Ref<DungeonInProgressState> run, DungeonLevelState& state);

    int Id() const override { return _def.Id; }
    int FloorId() const override { return _def.Floor; }
    DungeonLevelType LevelType() const override { return _state.DungeonLevelType; }
    LevelModelStatus Status() const override { return _status; }
    const std::vector<int>& NextLevels() const override { return _def.NextLevels; }
    const DungeonFloor& Floor() const override { return _floor; }
    RoomRewardTerms RewardTerms() const override;
    Event<>& EventChange() override { return _eventChange; }

    void MarkPassed();

private:
    friend class DungeonGraph;
    void Add(LevelModelStatus status) { _status = LevelModelStatus(int(_status) | int(status)); }

    const DungeonLevelDef& _def;
    const DungeonFloor& _floor;
    Ref<IDungeonModel> _dungeon;
    Ref<DungeonInProgressState> _run;   // keeps the next one
    DungeonLevelState& _state;
    LevelModelStatus _status;
    Event<> _eventChange;
};

/// The rooms of a run and the ways between them.
class DungeonGraph {
public:
    /// Raises a sentence when structure, floors and saved rooms do not fit together, as it may be after an update.
    DungeonGraph(const DungeonStructure& structure, const Ref<IDungeonModel>& dungeon,
                 const Ref<DungeonInProgressState>& run);

    const std::vector<Ref<DungeonLevelModel>>& Levels() const noexcept { return _levels; }
    DungeonLevelModel* GetLevel(int id) const;   // or none
    /// The hero went through it last: of all passed rooms the deepest, and of those the first.
    DungeonLevelModel* LastPassed() const;

    /// Recomputes where the hero can go and what he sees, and tells every room.
    void UpdateDungeonProgress();

private:
    std::vector<Ref<DungeonLevelModel>> _levels;
};

}   // namespace meta
