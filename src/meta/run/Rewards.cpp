/*
 * Draws what kills and chests pay, adds it up over a battle, and works out the price of a revival
 * and the health a run begins with. The coins of a kill and the coins or gems of a chest all start
 * from GetSoftForEnemy. BattleRewardService picks the chest or the enemy draw for each kill and
 * keeps the sum. The revival price follows from a saved counter, which is written back after each
 * change.
 */
#include "meta/run/Rewards.h"

#include <cmath>

#include "base/Numbers.h"
#include "base/RandomUtils.h"
#include "rules/EnemyType.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/records/Units.h"

namespace meta {
namespace {

/// Halves go to the even neighbour.
int Round(double value) { return static_cast<int>(std::lrint(value)); }

}   // namespace

float RewardService::GetSoftForEnemy(int level) {
    // Level 1 pays the base alone. With 10 for an enemy, 2 for a level and a dispersion of 50,
    // level 3 is worth 10 + 2 * 2 = 14, give or take 7.
    const auto base = static_cast<float>(_constants.SoftForEnemy + _constants.SoftForLevelEnemy * (level - 1));
    const float spread = base * _constants.SoftDispersion / 100;
    return base + _random.Range(-spread, spread);
}

Reward RewardService::GetEnemyReward(int enemyLevel, const RoomRewardTerms& room) {
    const int cards = RandomUtils::RandomThrow(_random, room.CardDropChance) ? 1 : 0;
    const int soft =
        RandomUtils::RandomThrow(_random, _constants.SoftDropChance) ? Round(GetSoftForEnemy(enemyLevel)) : 0;
    return {.Soft = soft, .Cards = cards};
}

Reward RewardService::GetChestReward(const RoomRewardTerms& room) {
    // One draw picks one of three kinds, so the hard chance is added to the soft one below and
    // cards take what is left.
    const auto draw = static_cast<float>(_random.Below(100));
    if (draw <= _constants.ChestSoftChance) return {.Soft = Round(GetSoftForEnemy(room.EnemyLevel))};
    // 50 coins at a HardToSoft of 10 make 2 * 50 / 10 = 10 gems.
    if (draw <= _constants.ChestSoftChance + _constants.ChestHardChance)
        return {.Hard = Round(2 * GetSoftForEnemy(room.EnemyLevel) / room.HardToSoft)};
    return {.Cards = room.ChestCardDrop};
}

DungeonRewards BattleRewardService::AddReward(const IEnemyModel& enemy) {
    const RoomRewardTerms terms = _room.RewardTerms();
    // Leaves before any draw, so such a kill changes neither the sum nor the sequence of random
    // numbers.
    if (terms.WithoutReward || enemy.IsSpecialObject()) return {};
    const DungeonRewards reward{.BattleReward = enemy.Type() == EnemyType::Chest
                                                    ? _rewards.GetChestReward(terms)
                                                    : _rewards.GetEnemyReward(enemy.Level(), terms)};
    _sum = _sum + reward;
    return reward;
}

int ResurrectionService::CurrentResurrectionCost() const {
    // Doubles with each revival: a first cost of 10 gives 10, 20, 40. It is a double so that a
    // high count meets the cap below instead of overflowing an int.
    const double cost = std::ldexp(_constants.FirstResurrectionCost, _save.State.ResurrectionCount);
    return cost < std::numeric_limits<int>::max() ? static_cast<int>(cost) : std::numeric_limits<int>::max();
}
void ResurrectionService::OnResurrection() {
    _save.State.Resurrected = true;
    ++_save.State.ResurrectionCount;
    _save.Save();
}
void ResurrectionService::ResetState() {
    _save.State = {};
    _save.Save();
}

int HeroUtils::GetStartHp(std::span<const Ref<IStatus>> heroStatuses, int initialHp) {
    // The first status of this kind decides; further ones are not added up.
    for (const auto& status : heroStatuses) {
        if (const auto* more = dynamic_cast<const ChangeStartHpStatus*>(status.Get()))
            return initialHp + CeilPercent(initialHp, more->Percent);
    }
    return initialHp;
}

}   // namespace meta
