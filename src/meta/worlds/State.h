#pragma once
#include <limits>

#include "meta/CardReward.h"
#include "meta/State.h"
#include "rules/run/BattleRun.h"

namespace meta {

struct ComicsState : ISingletonState {
    std::vector<std::string> WatchedComicsIds;
    BOOST_DESCRIBE_CLASS(ComicsState, (), (WatchedComicsIds), (), ())
};
struct DialogState : ISingletonState {
    std::vector<std::string> WatchedDialogIds;
    BOOST_DESCRIBE_CLASS(DialogState, (), (WatchedDialogIds), (), ())
};

struct DungeonState {
    std::string Id;
    bool Pass = false;
    int MinTurnsMade = std::numeric_limits<int>::max();   // that much, or 0: never passed
    int MaxLevelsCompleted = 0;
    BOOST_DESCRIBE_CLASS(DungeonState, (), (Id, Pass, MinTurnsMade, MaxLevelsCompleted), (), ())
};
struct WorldState {
    std::string Id;
    std::list<DungeonState> DungeonStates;
    BOOST_DESCRIBE_CLASS(WorldState, (), (Id, DungeonStates), (), ())
};
struct DungeonLevelState {
    int LevelId = 0;
    battle::DungeonLevelType DungeonLevelType{};
    bool Passed = false;
    BOOST_DESCRIBE_CLASS(DungeonLevelState, (), (LevelId, DungeonLevelType, Passed), (), ())
};
/// The run that is under way. Its model goes on reading it when the document has already dropped it.
struct DungeonInProgressState : virtual Object {
    std::string Id, StructureId;
    int CurrentHealth = 0, MaxHealth = 0;
    int LastStartedLevelId = 0, LastFinishedLevelId = -1;
    std::optional<int> LastChoiceLevelId;   // the room after which a choice was taken
    std::list<DungeonLevelState> LevelStates;
    std::vector<Ref<IStatus>> Statuses;
    int LevelsCountCompleted = 0, TurnsCountMade = 0;
    std::optional<std::vector<CardReward>> CardRewards;   // fixed when the run has ended
    battle::DungeonRewards DungeonRewards;
    std::optional<battle::DungeonRewards> VictoryRewards;   // of a won fight whose ending is still to be seen
    bool Resurrected = false;                               // only in old files
    int ResurrectionCount = 0;                              // only in old files
    bool DungeonPassRewardApplied = false;
    BOOST_DESCRIBE_CLASS(DungeonInProgressState, (),
                         (Id, StructureId, CurrentHealth, MaxHealth, LastStartedLevelId, LastFinishedLevelId,
                          LastChoiceLevelId, LevelStates, Statuses, LevelsCountCompleted, TurnsCountMade, CardRewards,
                          DungeonRewards, VictoryRewards, Resurrected, ResurrectionCount, DungeonPassRewardApplied),
                         (), ())
};
struct UniverseState : ISingletonState {
    std::list<WorldState> States;
    Ref<DungeonInProgressState> CurrentInProgress;
    WorldState& GetOrCreate(std::string_view id) {
        for (auto& world : States) {
            if (world.Id == id) return world;
        }
        return States.emplace_back(WorldState{.Id = std::string(id)});
    }
    BOOST_DESCRIBE_CLASS(UniverseState, (), (States, CurrentInProgress), (), ())
};

}   // namespace meta
