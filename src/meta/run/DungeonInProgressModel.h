#pragma once
#include <utility>

#include "meta/heroes/Heroes.h"
#include "meta/run/RoomGraph.h"
#include "rules/records/StatusDef.h"

namespace meta {

/// A run as it is played: what the save knows of it, and what follows from that.
class DungeonInProgressModel final : public virtual IDungeonInProgressModel {
public:
    /// Raises a sentence when the record does not fit the authored dungeon (any more).
    DungeonInProgressModel(Ref<IDungeonModel> dungeon, const DungeonStructure& structure,
                           Ref<DungeonInProgressState> state, const IRunHero& hero);

    IDungeonModel& DungeonInfo() const override { return *_dungeon; }
    const DungeonStructure& Structure() const override { return _structure; }
    const std::vector<Ref<IDungeonLevelModel>>& Levels() const override { return _levels; }
    IDungeonLevelModel* GetLevel(int id) const override { return Graph.GetLevel(id); }
    IDungeonLevelModel* LastPassed() const override { return Graph.LastPassed(); }
    int LastFloorIndex() const override;
    std::optional<int> GetNextFloor() const override;
    const ReactiveProperty<HealthPointsPack>& Health() const override { return _health; }
    const ReactiveProperty<DungeonRewards>& Rewards() const override { return LiveRewards; }
    std::vector<Ref<IStatus>> Statuses() const override;
    int LevelsCountCompleted() const override { return State->LevelsCountCompleted; }
    int TurnsCountMade() const override { return State->TurnsCountMade; }
    const std::optional<std::vector<CardReward>>& CardRewards() const override { return State->CardRewards; }
    bool DungeonRewardApplied() const override { return State->DungeonPassRewardApplied; }
    void SetDungeonRewardApplied() override { State->DungeonPassRewardApplied = true; }
    bool ChoiceTaken() const override { return State->LastChoiceLevelId == State->LastFinishedLevelId; }

    /// Between 0 and the maximum.
    void UpdateHealth(int current, std::optional<int> maximum = {});
    void PublishHealth() { _health.Set({State->CurrentHealth, State->MaxHealth, 0}); }

    // What happened in the run's battles since the program began, for analytics
    void OnUseAbility(CardType card);
    void EnemyDied(EnemyType enemy);
    void OnDropHand() { ++_dropHandCount; }
    const std::vector<std::pair<CardType, int>>& UseAbilityCounter() const { return _usedCards; }   // by first use
    CardType MostUsableAbility() const;   // of equal ones the one that came later; `None` before the first
    int EnemyDeathCount(EnemyType enemy) const;
    int DropHandCount() const { return _dropHandCount; }
    void ResetLevelParams();   // forgets all that was counted

    const Ref<DungeonInProgressState> State;   // shared with the save document while the run lasts
    DungeonGraph Graph;
    ReactiveProperty<DungeonRewards> LiveRewards;   // the saved ones and what has come since

private:
    Ref<IDungeonModel> _dungeon;
    const DungeonStructure& _structure;
    const IRunHero& _hero;
    const std::vector<StatusDef> _dungeonStatuses;
    std::vector<Ref<IDungeonLevelModel>> _levels;
    ReactiveProperty<HealthPointsPack> _health;

    std::vector<std::pair<CardType, int>> _usedCards;
    std::vector<std::pair<EnemyType, int>> _deaths;
    int _dropHandCount = 0;
};

}   // namespace meta
