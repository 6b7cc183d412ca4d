#pragma once
// What one battle of the endless mode gets from the run's side, instead of a run.
#include "base/Collections.h"
#include "base/Random.h"
#include "engine/save/SaveProvider.h"
#include "meta/balance/Constants.h"
#include "meta/endless/Endless.h"
#include "meta/endless/State.h"
#include "rules/flow/BattleEnd.h"
#include "rules/input/IAutoBattleAvailableSource.h"

namespace meta {

class EndlessDungeonService;
class IPersonalOfferCalculationService;
class IResurrectionService;
class ITutorialService;

/// The battle that is being fought: its turns, and what was played in it.
class EndlessBattleModel final : public virtual battle::ITurnLimit, public virtual battle::IBattleProgressCounter {
public:
    EndlessBattleModel(int maxNumberOfTurns, int startHp)
        : _turnsLeft(maxNumberOfTurns), _maxNumberOfTurns(maxNumberOfTurns), _startHp(startHp) {}

    int StartHp() const { return _startHp; }
    int TurnsLeft() const override { return _turnsLeft; }
    int MaxNumberOfTurns() const { return _maxNumberOfTurns; }
    void OnBattleStart();   // all turns are ahead
    void OnTurnEnd();

    /// In the order in which each kind was first played.
    const ZKDictionary<CardType, int>& UseAbilityCounter() const { return _useAbilityCounter; }
    CardType MostUsableAbility() const;   // of two, the one that came later; `None` when none was played
    void OnUseAbility(CardType card);

    bool CountsTurns() const override { return true; }
    int Current() const override { return _turnsLeft; }
    int Last() const override { return _maxNumberOfTurns; }
    Event<>& ChangedEvent() override { return _changed; }

private:
    int _turnsLeft, _maxNumberOfTurns, _startHp;
    ZKDictionary<CardType, int> _useAbilityCounter;
    Event<> _changed;
};

/// Hears of the battle. From `DungeonEntry` on the save knows of it, so that nobody escapes a defeat by closing the
/// game.
class EndlessBattleProgressService final : public virtual battle::IBattleProgressReceiver {
public:
    static constexpr bool kIsRegistered = true;

    EndlessBattleProgressService(const IConstantBalanceService& constants, IEndlessBattleBoosterService& boosters,
                                 engine::SaveProvider<EndlessBattleState>& save,
                                 IPersonalOfferCalculationService& personalOffers, IResurrectionService& resurrection)
        : _constants(constants.Values()),
          _boosters(boosters),
          _save(save),
          _personalOffers(personalOffers),
          _resurrection(resurrection) {}

    Ref<EndlessBattleModel> DungeonEntry(int startHp);
    bool HasUncompletedBattle() const { return _save.State.InProgressState.has_value(); }
    void ResetState();   // also of the resurrections that were paid for in it

    void BattleStart() override { _battleModel->OnBattleStart(); }
    void OnUseAbility(CardType card) override;
    void OnTurnEnd() override { _battleModel->OnTurnEnd(); }
    void BattleEnd(LevelResult result) override;

private:
    const EndlessConstants& _constants;
    IEndlessBattleBoosterService& _boosters;
    engine::SaveProvider<EndlessBattleState>& _save;
    IPersonalOfferCalculationService& _personalOffers;
    IResurrectionService& _resurrection;
    Ref<EndlessBattleModel> _battleModel;
};

/// Adds up what the kills of one battle bring.
class EndlessLevelRewardService final : public virtual battle::ILevelRewardService {
public:
    EndlessLevelRewardService(const IConstantBalanceService& constants, Random& random)
        : _constants(constants.Values()), _random(random) {}
    DungeonRewards Reward() const override { return _rewards; }
    DungeonRewards AddReward(const IEnemyModel& enemy) override;

    /// The quicker the victory, the more it lifts; a quick defeat costs as much.
    static int CalculateRating(const EndlessConstants& constants, int turnsLeft, bool win);

private:
    battle::Reward GetEnemyReward(int enemyLevel);
    float GetSoftForEnemy(int level);

    const EndlessConstants& _constants;
    Random& _random;
    DungeonRewards _rewards;
};

/// Gives what the battle has brought at its last blow, so that whoever closes the game during the ending has it, too.
class EndlessBattleObserver final : public virtual battle::IBattleObserver {
public:
    EndlessBattleObserver(const EndlessBattleModel& model, EndlessBattleProgressService& progress,
                          EndlessDungeonService& endlessDungeonService, ITutorialService& tutorialService,
                          IPersonalOfferCalculationService& personalOffers)
        : _model(&model),
          _progress(progress),
          _endlessDungeonService(endlessDungeonService),
          _tutorialService(tutorialService),
          _personalOffers(personalOffers) {}
    Task<> BeforeBattleFinish(BattleResult result) override;
    void Resurrect(bool) override {}
    void SaveProgress() override {}
    void LevelComplete(const BattleResult& result) override;

    /// For the page after the ending.
    const EndlessBattleResult& Result() const { return _result.value(); }

private:
    Ref<const EndlessBattleModel> _model;
    EndlessBattleProgressService& _progress;
    EndlessDungeonService& _endlessDungeonService;
    ITutorialService& _tutorialService;
    IPersonalOfferCalculationService& _personalOffers;
    std::optional<EndlessBattleResult> _result;
};

class EndlessAutoBattleAvailableSource final : public virtual battle::IAutoBattleAvailableSource {
public:
    bool Available() const override { return true; }
};

}   // namespace meta
