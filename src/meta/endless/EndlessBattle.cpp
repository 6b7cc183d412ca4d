/*
 * Follows an endless battle from its entry to its result. DungeonEntry marks the save as in
 * progress and makes the model, which counts turns and used cards; the reward service adds up what
 * enemies give. At the end the observer first closes the progress, which clears that mark, and
 * then has the result applied to the model.
 */
#include "meta/endless/EndlessBattle.h"

#include <algorithm>
#include <cmath>

#include "base/Numbers.h"
#include "base/RandomUtils.h"
#include "meta/endless/EndlessDungeonService.h"
#include "meta/player/Player.h"
#include "meta/run/Rewards.h"
#include "meta/shop/Offers.h"
#include "rules/CardType.h"
#include "rules/enemies/IEnemyModel.h"

namespace meta {

void EndlessBattleModel::OnBattleStart() {
    _turnsLeft = _maxNumberOfTurns;
    _changed.Raise();
}

void EndlessBattleModel::OnTurnEnd() {
    --_turnsLeft;
    _changed.Raise();
}

void EndlessBattleModel::OnUseAbility(CardType card) {
    if (!_useAbilityCounter.ContainsKey(card)) _useAbilityCounter.Add(card, 0);
    ++_useAbilityCounter.At(card);
}

CardType EndlessBattleModel::MostUsableAbility() const {
    CardType most = battle::kAnyCard;
    int times = 0;
    for (const auto& [card, count] : _useAbilityCounter) {
        // A tie goes to the later entry: with counts of 3, 5 and 5 the third card is the answer.
        // If no card was used, kAnyCard remains.
        if (count < times) continue;
        most = card;
        times = count;
    }
    return most;
}

// Has to come before OnUseAbility, which uses the model made here. A second entry replaces both
// the saved progress and the model.
Ref<EndlessBattleModel> EndlessBattleProgressService::DungeonEntry(int startHp) {
    _save.State.InProgressState.emplace();
    _save.Save();
    return _battleModel = New<EndlessBattleModel>(_constants.MaxNumberOfTurns, startHp);
}

void EndlessBattleProgressService::ResetState() {
    _save.State.InProgressState.reset();
    _save.Save();
    _resurrection.ResetState();
}

void EndlessBattleProgressService::OnUseAbility(CardType card) {
    _battleModel->OnUseAbility(card);
    _personalOffers.OnUseAbility(card);
}

void EndlessBattleProgressService::BattleEnd(LevelResult result) {
    _boosters.ProcessLevelResult(result);
    ResetState();
}

DungeonRewards EndlessLevelRewardService::AddReward(const IEnemyModel& enemy) {
    // Leaves before any random draw, so special objects change neither the total nor the random
    // sequence.
    if (enemy.IsSpecialObject()) return {};
    const DungeonRewards reward{.BattleReward = GetEnemyReward(enemy.Level())};
    // The total of the battle grows, while the caller gets only this enemy's share.
    _rewards = _rewards + reward;
    return reward;
}

battle::Reward EndlessLevelRewardService::GetEnemyReward(int enemyLevel) {
    // Two separate throws: an enemy may give a card, soft currency, both or neither. The order of
    // the draws matters for a repeatable sequence, and the amount takes a further draw only if
    // there is soft currency.
    const int cards = RandomUtils::RandomThrow(_random, _constants.RatingCardDropChance) ? 1 : 0;
    const bool hasSoft = RandomUtils::RandomThrow(_random, _constants.RatingSoftDropChance);
    return {.Soft = hasSoft ? static_cast<int>(std::lrint(GetSoftForEnemy(enemyLevel))) : 0, .Cards = cards};
}

float EndlessLevelRewardService::GetSoftForEnemy(int level) {
    // Level 1 gets the plain base. With 10 for an enemy, 2 for a level and a dispersion of 25,
    // level 4 has a base of 16 and a spread of 4, so the result lies between 12 and 20.
    const float base =
        _constants.RatingSoftForEnemy + _constants.RatingSoftForEnemyLevel * static_cast<float>(level - 1);
    const float spread = base * _constants.RatingSoftDispersion / 100;
    return base + _random.Range(-spread, spread);
}

int EndlessLevelRewardService::CalculateRating(const EndlessConstants& constants, int turnsLeft, bool win) {
    const int used = constants.MaxNumberOfTurns - turnsLeft;
    // Each used turn takes half a point, and the result is rounded up. With a constant of 20, 30
    // turns at most and 25 left, 5 are used: 17.5 becomes 18, so a victory gives 18 and a defeat
    // costs 18. The floor of 0 keeps a long victory from costing rating and a long defeat from
    // giving any.
    const int change = std::max(CeilToInt(constants.RatingRewardConstant - 0.5f * static_cast<float>(used)), 0);
    return win ? change : -change;
}

Task<> EndlessBattleObserver::BeforeBattleFinish(BattleResult result) {
    // In one frame, so in one write: the end of the battle and all that it has changed. A counter that this victory
    // fills leads to the reward of the league in which it was fought.
    _progress.BattleEnd(result.Win ? LevelResult::Win : LevelResult::Lose);
    _result = _endlessDungeonService.ApplyResult(*_model, result);
    _tutorialService.Set(TutorialFlag::EndlessDungeonTutorialPassed);
    // Nothing above is awaited, which keeps all of it in the same frame; the task is already
    // finished when it is returned.
    return Task<>::Done();
}
void EndlessBattleObserver::LevelComplete(const BattleResult& result) { _personalOffers.OnLevelComplete(result.Win); }

}   // namespace meta
