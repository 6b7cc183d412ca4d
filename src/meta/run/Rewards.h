#pragma once
// What a run pays, and the small services that each of its battles gets.
#include <span>

#include "base/Random.h"
#include "engine/save/SaveProvider.h"
#include "meta/balance/Constants.h"
#include "meta/run/Run.h"
#include "meta/run/State.h"
#include "rules/input/IAutoBattleAvailableSource.h"

namespace meta {

class IRewardService : public virtual Object {
public:
    /// Coins, gems or cards.
    virtual Reward GetChestReward(const RoomRewardTerms& room) = 0;
    /// Perhaps some coins, perhaps a card.
    virtual Reward GetEnemyReward(int enemyLevel, const RoomRewardTerms& room) = 0;
    /// What an enemy of that level is worth; each time a little more or less.
    virtual float GetSoftForEnemy(int level) = 0;
};

class RewardService final : public virtual IRewardService {
public:
    RewardService(const IConstantBalanceService& constants, Random& random)
        : _constants(constants.Values()), _random(random) {}
    Reward GetChestReward(const RoomRewardTerms& room) override;
    Reward GetEnemyReward(int enemyLevel, const RoomRewardTerms& room) override;
    float GetSoftForEnemy(int level) override;

private:
    const BattleConstants& _constants;
    Random& _random;
};

/// Adds up what the kills of one battle bring.
class BattleRewardService final : public virtual ILevelRewardService {
public:
    BattleRewardService(const IDungeonLevelModel& room, IRewardService& rewards) : _room(room), _rewards(rewards) {}
    DungeonRewards Reward() const override { return _sum; }
    DungeonRewards AddReward(const IEnemyModel& enemy) override;

private:
    const IDungeonLevelModel& _room;
    IRewardService& _rewards;
    DungeonRewards _sum;
};

/// Floors, counted from 1.
class DungeonBattleProgressCounter final : public virtual IBattleProgressCounter {
public:
    DungeonBattleProgressCounter(const IDungeonLevelModel& room, const IDungeonInProgressModel& run)
        : _room(room), _run(run) {}
    bool CountsTurns() const override { return false; }
    int CurrentFloorNumber() const { return _room.FloorId() + 1; }
    int FloorCount() const { return _run.LastFloorIndex() + 1; }
    int Current() const override { return CurrentFloorNumber(); }
    int Last() const override { return FloorCount(); }
    Event<>& ChangedEvent() override { return _changed; }

private:
    const IDungeonLevelModel& _room;
    const IDungeonInProgressModel& _run;
    Event<> _changed;   // never in a battle
};

/// Who is learning to fight does it himself.
class DungeonAutoBattleAvailableSource final : public virtual IAutoBattleAvailableSource {
public:
    explicit DungeonAutoBattleAvailableSource(const IDungeonModel& dungeon)
        : _available(!dungeon.BattleTutorialDungeon()) {}
    bool Available() const override { return _available; }

private:
    bool _available;
};

class ResurrectionService final : public virtual IResurrectionService {
public:
    ResurrectionService(const IConstantBalanceService& constants, engine::SaveProvider<ResurrectionState>& save)
        : _constants(constants.Values()), _save(save) {}
    bool Resurrected() const override { return _save.State.Resurrected; }
    int CurrentResurrectionCost() const override;
    float ResurrectionTimerDuration() const override {
        return static_cast<float>(_constants.ResurrectionTimerDuration);
    }
    void OnResurrectionByHard() override { OnResurrection(); }
    void OnResurrectionByAd() override { OnResurrection(); }
    void ResetState() override;

private:
    void OnResurrection();

    const BattleConstants& _constants;
    engine::SaveProvider<ResurrectionState>& _save;
};

inline Reward operator+(const Reward& a, const Reward& b) noexcept {
    return {a.Soft + b.Soft, a.Hard + b.Hard, a.Cards + b.Cards};
}
inline DungeonRewards operator+(const DungeonRewards& a, const DungeonRewards& b) noexcept {
    return {a.BattleReward + b.BattleReward, a.DungeonReward + b.DungeonReward};
}

namespace HeroUtils {
/// The health with which a run begins: the level's, and what the first status for it adds.
int GetStartHp(std::span<const Ref<IStatus>> heroStatuses, int initialHp);
}   // namespace HeroUtils

}   // namespace meta
