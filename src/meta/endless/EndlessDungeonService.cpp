/*
 * Settles a finished endless battle, then shows and reports it. ApplyResult changes the rating,
 * gives cards and soft currency, and starts the analytics report without waiting for it.
 * ShowResult later presents the finished result and grants nothing, so a closed screen costs the
 * player no reward. The report asks the leaderboard for a place, but goes out without one if the
 * service fails.
 */
#include "meta/endless/EndlessDungeonService.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/log/EngineLog.h"
#include "meta/cards/Collection.h"
#include "meta/cards/Screens.h"
#include "meta/endless/EndlessBattle.h"
#include "meta/endless/Leaderboard.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/run/LevelGenerators.h"
#include "meta/run/Screens.h"
#include "platform/services/Analytics.h"
#include "platform/services/Cloud.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"

namespace meta {

std::string EndlessDungeonService::DungeonIdWhenUnlock() const { return _settings.DungeonIdWhenUnlock; }
bool EndlessDungeonService::IsUnlocked() const { return _universe.IsDungeonPassed(_settings.DungeonIdWhenUnlock); }

EndlessBattleResult EndlessDungeonService::ApplyResult(const EndlessBattleModel& model, const BattleResult& battle) {
    // Filled before AddRating, so that RatingBefore is still the old value; the result screen gets
    // it together with the change.
    EndlessBattleResult result{
        .Win = battle.Win,
        .RatingBefore = _user.Rating().Value(),
        .Rating = EndlessLevelRewardService::CalculateRating(_constants.Values(), model.TurnsLeft(), battle.Win),
        .TurnsLeft = model.TurnsLeft(),
        .MaxTurns = model.MaxNumberOfTurns(),
        .Rewards = battle.LevelRewards};
    EngineLog::Info(fmt::format("Endless battle: Result: {} Rating: {}", result.Win ? "True" : "False", result.Rating));
    _user.AddRating(result.Rating);
    if (const int cards = result.Rewards.Cards(); cards > 0) {
        result.Cards = _boosters.GetRewardForBattle(cards);
        _cards.AddCards(result.Cards, CardObtaining::Battle);
    }
    // Must follow AddRating: a player who goes from 95 to 105 receives a card with the threshold
    // 100 from this very battle.
    result.RatingCards = GiveRatingCards();
    _currency.ChangeSoft(result.Rewards.Soft(), "From Endless Battle Result");
    // The reference keeps the model alive while the report waits for the network.
    Forget(LogEndlessBattleEvent(Ref(&model)), "the report of an endless battle");
    return result;
}

/// Some kinds of cards belong to everybody who has reached a certain rating.
std::vector<CardReward> EndlessDungeonService::GiveRatingCards() {
    std::vector<CardReward> rewards;
    for (const auto& card : _cards.UnAvailableCards()) {
        const int rating = card->GetStats().SpecialCardRatingValue;
        // Both ends count: a card with the threshold 100 comes at exactly 100. A value below 1
        // means that no rating gives the card.
        if (rating >= 1 && rating <= _user.Rating().Value()) rewards.push_back({card->Type(), 1});
    }
    _cards.AddCards(rewards, CardObtaining::EndlessDungeonReward);
    return rewards;
}

Task<> EndlessDungeonService::ShowResult(EndlessBattleResult result, engine::IPrecedentNavigation& navigation,
                                         CancellationToken ct) {
    // The screen gets turns made, not turns left: 30 allowed and 12 left show as 18.
    co_await DungeonResultScreen.AskAsync(navigation, ct,
                                          {.Name = "KEY_ENDLESS_DUNGEON",
                                           .Rewards = result.Rewards,
                                           .Win = result.Win,
                                           .TurnsCountMade = result.MaxTurns - result.TurnsLeft,
                                           .Rating = result.RatingBefore,
                                           .RatingToAdd = result.Rating});
    // A copy, so that the soft currency can join the cards on the screen without changing the
    // result. ApplyResult has already given both, hence RewardGrant::Already.
    auto won = result.Cards;
    if (result.Rewards.Soft() > 0) won.push_back({CardType::Soft, result.Rewards.Soft()});
    if (!won.empty()) co_await RewardScreen.AskAsync(navigation, ct, won, RewardGrant::Already, CardObtaining::Battle);
    if (!result.RatingCards.empty()) {
        co_await RewardScreen.AskAsync(navigation, ct, result.RatingCards, RewardGrant::Already,
                                       CardObtaining::EndlessDungeonReward);
    }
}

Task<> EndlessDungeonService::LogEndlessBattleEvent(Ref<const EndlessBattleModel> model) {
    // Rating and nickname are read before the wait below, so a later change cannot slip into the
    // report of this battle. The rating already includes its outcome.
    const int rating = _user.Rating().Value();
    const std::string nickname = _user.Nickname().Value();
    // Stays when the player is not among the ten best, and also when the list cannot be read.
    std::string place = "10+";
    try {
        const auto best = co_await _leaderboard.GetLeaderboardAsync({});
        const auto own = std::ranges::find(best, true, &LeaderboardData::IsCurrentPlayerInTop);
        if (own != best.end()) place = std::to_string(own->Place);
    } catch (const platform::ServiceError& error) {   // the battle needed no network either
        EngineLog::Warning(std::string("A battle is reported without its place in the leaderboard: ") + error.what());
    }
    // Each kind gets a line of its own and a comma, the last one too; a battle without abilities
    // gives {}.
    std::string used = "{";
    for (const auto& [card, count] : model->UseAbilityCounter())
        used += "\n" + std::string(EnumText(card)) + ": " + std::to_string(count) + ",";
    _analytics.LogEvent("level_complete_rating", {{"Moves", model->MaxNumberOfTurns() - model->TurnsLeft()},
                                                  {"Hp", model->StartHp()},
                                                  {"PopularAbility", std::string(EnumText(model->MostUsableAbility()))},
                                                  {"UsedAbilities", used + "}"},
                                                  {"CurrentRating", rating},
                                                  {"RatingPlace", place},
                                                  {"PlayerName", nickname}});
}

}   // namespace meta
