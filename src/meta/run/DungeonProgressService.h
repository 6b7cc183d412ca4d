/*
 * Keeps the progress of a run through a dungeon, from entering it through its rooms, battles and
 * chests to leaving it. The run is held in two places: the saved state, which `Saved()` reads out
 * of `_save`, and the model in `_run`, which CurrentDungeon hands to others. The short queries
 * about levels and battles ask the saved state, while several battle events go straight on to the
 * model. So a question about whether a run exists belongs to the save, and an event needs a model
 * to receive it.
 */
#pragma once
#include "base/Random.h"
#include "engine/save/SaveProvider.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/run/DungeonInProgressModel.h"
#include "meta/run/Rewards.h"
#include "meta/shop/Offers.h"
#include "meta/worlds/DungeonGeneratorSettings.h"
#include "platform/services/Analytics.h"

namespace meta {

class IDebugService;

class DungeonProgressService final : public virtual IDungeonProgressService {
public:
    /// Goes on with the saved run, without gifts whose card no longer exists. If it names anything else that is gone,
    /// it is given up, and its coins and gems are paid.
    DungeonProgressService(IUniverseService& universe, const DungeonGeneratorSettings& dungeons,
                           const ICardsService& cards, const IRunHero& hero, const IExperienceLevelService& level,
                           IRewardService& rewards, IResurrectionService& resurrection, ICurrencyService& currency,
                           IOfferMetaService& offers, IPersonalOfferCalculationService& personalOffers,
                           platform::IAnalytics& analytics, Random& random, const IDebugService& debug,
                           engine::SaveProvider<UniverseState>& save);

    // May return a run that is over, since `_run` keeps the last one. A result that is not null
    // therefore doesn't prove that a run is going on; HasUnCompletedBattle asks the save instead.
    Ref<IDungeonInProgressModel> CurrentDungeon() const override { return _run; }
    // True for as long as a run is saved, between two battles as well as during one.
    // PausedInBattle is the narrower question.
    bool HasUnCompletedBattle() const override { return Saved() != nullptr; }
    // Compares two ids: with level 5 started and level 4 finished last it is true, and once 5 is
    // the finished one too it is false. Without a saved run it is false, as the first test keeps
    // the others from touching a null pointer.
    bool PausedInBattle() const override {
        return Saved() && Saved()->LastStartedLevelId != Saved()->LastFinishedLevelId;
    }
    // The 0 for "no saved run" looks the same as a stored 0, so ask HasUnCompletedBattle first
    // where the difference matters.
    int LastStartedLevelId() const override { return Saved() ? Saved()->LastStartedLevelId : 0; }
    std::optional<BattleResult> UnseenVictory() const override;

    void DungeonEntry(Ref<IDungeonModel> dungeon) override;
    void OnStartLevel(IDungeonLevelModel& room) override;
    void ApplyLevelResult(IDungeonLevelModel& room, const BattleResult& result) override;
    void LevelPassWithoutBattle(IDungeonLevelModel& room) override;
    void DealDamage(int damage) override;
    void DealHeal(int heal) override;
    Reward GetChestReward(const IDungeonLevelModel& room) override;
    void ApplyChestReward(const Reward& reward) override;
    void AddStatus(Ref<IStatus> status) override;
    void DropStatus(const std::function<bool(const IStatus&)>& which) override;
    Ref<IStatus> FirstOrDefault(const std::function<bool(const IStatus&)>& which) const override;
    void OnChoiceTaken() override;
    void OnPreShowReward(std::vector<CardReward> cards, const DungeonRewards& rewards) override;
    void DungeonLeave(IDungeonInProgressModel& run, bool passed) override;
    void ResetCurrentDungeon() override;

    // From the run and its battles
    void BattleDispose() override { _run->ResetLevelParams(); }
    void BattleWon(const BattleResult& result) override;
    void OnUseAbility(CardType card) override;
    // Like the other one-line events here, this uses `_run` without a null check: a run must have
    // begun before its battles report anything.
    void EnemyDied(EnemyType enemy) override { _run->EnemyDied(enemy); }
    void OnTurnEnd() override;
    void OnDropHand() override { _run->OnDropHand(); }
    void OnResurrect() override;
    void UpdateHealth(int current, int maximum) override;
    void SaveRewards() override;
    void UpdateRewards() override { _run->LiveRewards.Set(_run->State->DungeonRewards); }

private:
    // Looks into the save anew at each call. The pointer owns nothing, so don't keep it across a
    // step that may replace or clear the saved run.
    const DungeonInProgressState* Saved() const { return _save.State.CurrentInProgress.Get(); }
    void Resume(const Ref<DungeonInProgressState>& saved);
    void Begin(Ref<IDungeonModel> dungeon, Ref<DungeonInProgressState> state);
    void FinishLevel(IDungeonLevelModel& room, bool passed);
    void LogLevel(const IDungeonLevelModel& room) const;

    // The services are held by reference, so they must outlive this object.
    IUniverseService& _universe;
    const DungeonGeneratorSettings& _dungeons;
    const ICardsService& _cards;
    const IRunHero& _hero;
    const IExperienceLevelService& _level;
    IRewardService& _rewards;
    IResurrectionService& _resurrection;
    ICurrencyService& _currency;
    IOfferMetaService& _offers;
    IPersonalOfferCalculationService& _personalOffers;
    platform::IAnalytics& _analytics;
    Random& _random;
    const IDebugService& _debug;
    engine::SaveProvider<UniverseState>& _save;
    Ref<DungeonInProgressModel> _run;   // the present one, or the last
    std::optional<int> _healthBeforeVictory;
};

}   // namespace meta
