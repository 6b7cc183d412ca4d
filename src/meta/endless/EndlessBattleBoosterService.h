/*
 * Declares the service that keeps the victories, the earned booster and the cooldown of the
 * endless mode. Its progress lives in the save and its leagues in a list built once, so the
 * getters derive their answers from these two, the rating, the tutorial flags and the clock.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/endless/Endless.h"
#include "meta/endless/State.h"

namespace engine {
class IJsonSettingLoader;
}

namespace meta {

class ICardRewardService;
class ICurrencyService;
class IPlayerCardsService;
class ITutorialService;
class IUserService;

class EndlessBattleBoosterService final : public virtual IEndlessBattleBoosterService {
public:
    /// Raises `std::out_of_range` for a league whose booster does not exist.
    EndlessBattleBoosterService(engine::IJsonSettingLoader& tables, engine::SaveProvider<EndlessRewardState>& save,
                                const IConstantBalanceService& constants, IUserService& user, Clock& clock,
                                ICurrencyService& currency, ICardRewardService& rewards, IPlayerCardsService& cards,
                                ITutorialService& tutorials);

    const std::vector<EndlessBooster>& Models() const override { return _models; }
    int NumberOfWins() const override { return _save.State.NumberOfWins; }
    int MaxNumberOfWins() const override;
    // The reference points into the list of leagues and stays valid as long as the service, also
    // after the booster was opened.
    const EndlessBooster& CurrentBooster() const override;
    // Never negative: zero means that victories count again.
    TimeSpan Cooldown() const override;
    int PriceToReset() const override;
    void ProcessLevelResult(LevelResult result) override;
    std::vector<CardReward> OpenCurrentBooster() override;
    std::vector<CardReward> GetRewardForBattle(int count) override;
    void ResetCooldown() override;
    bool IsOpenBeforeFightPopup() const override;
    void MarkOpenPopupBeforeFight() override;

private:
    // Needs at least one league, which the constructor guarantees.
    const EndlessBooster& FindBoosterByRating() const;

    // Held by reference, so const getters can still correct and save the state, as Cooldown does.
    engine::SaveProvider<EndlessRewardState>& _save;
    const EndlessConstants& _constants;
    IUserService& _user;
    Clock& _clock;
    ICurrencyService& _currency;
    ICardRewardService& _rewards;
    IPlayerCardsService& _cards;
    ITutorialService& _tutorials;
    // In the order of the league table: the first row gives the chances for battle cards, the last
    // one catches ratings without a league.
    std::vector<EndlessBooster> _models;
};

}   // namespace meta
