/*
 * Declares the service that decides whether the endless mode is open and what a battle was worth.
 * ApplyResult has to run once for each battle, because every call adds rating and rewards again;
 * ShowResult takes what it returned and may run later.
 */
#pragma once
#include "meta/endless/Endless.h"

namespace platform {
class IAnalytics;
}

namespace meta {

class EndlessBattleModel;
class EndlessBattleProgressService;
class ICurrencyService;
class ILeaderboardService;
class IPlayerCardsService;
class IUniverseService;
class IUserService;
class LevelGeneratorSettingsContainer;

class EndlessDungeonService final : public virtual IEndlessDungeonService {
public:
    static constexpr bool kIsRegistered = true;

    EndlessDungeonService(const LevelGeneratorSettingsContainer& settings, const IConstantBalanceService& constants,
                          IUniverseService& universe, IUserService& user, EndlessBattleProgressService& progress,
                          IEndlessBattleBoosterService& boosters, IPlayerCardsService& cards,
                          ICurrencyService& currency, ILeaderboardService& leaderboard, platform::IAnalytics& analytics)
        : _settings(settings),
          _constants(constants),
          _universe(universe),
          _user(user),
          _progress(progress),
          _boosters(boosters),
          _cards(cards),
          _currency(currency),
          _leaderboard(leaderboard),
          _analytics(analytics) {}

    bool IsUnlocked() const override;
    std::string DungeonIdWhenUnlock() const override;
    /// Changes the rating and gives what was won, at once.
    EndlessBattleResult ApplyResult(const EndlessBattleModel& model, const BattleResult& battle);
    // Takes the result by value, so it lives on in the coroutine while the screens wait for the
    // player. The navigation is a reference and must last until the task ends.
    Task<> ShowResult(EndlessBattleResult result, engine::IPrecedentNavigation& navigation,
                      CancellationToken ct) override;

private:
    // Looks at the present rating, so the rating change has to be applied before it.
    std::vector<CardReward> GiveRatingCards();
    // Holds its own reference to the model, because it can finish long after the battle.
    Task<> LogEndlessBattleEvent(Ref<const EndlessBattleModel> model);

    const LevelGeneratorSettingsContainer& _settings;
    // The service is kept, not its values: they are fetched when a result is applied.
    const IConstantBalanceService& _constants;
    IUniverseService& _universe;
    IUserService& _user;
    EndlessBattleProgressService& _progress;
    IEndlessBattleBoosterService& _boosters;
    IPlayerCardsService& _cards;
    ICurrencyService& _currency;
    ILeaderboardService& _leaderboard;
    platform::IAnalytics& _analytics;
};

}   // namespace meta
