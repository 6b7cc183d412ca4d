/*
 * Turns victories of the endless mode into a booster of cards and currency. The constructor joins
 * league rows with booster rows, and that list then stays fixed while the methods work on the
 * saved state. ProcessLevelResult counts victories up to the quota and then notes which booster
 * the rating has earned. OpenCurrentBooster pays it out and starts the cooldown, during which
 * victories are not counted. The cooldown runs out by the clock or is ended by ResetCooldown.
 */
#include "meta/endless/EndlessBattleBoosterService.h"

#include <algorithm>
#include <cmath>

#include "base/Json.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/cards/Collection.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "rules/CardType.h"

namespace meta {

EndlessBattleBoosterService::EndlessBattleBoosterService(engine::IJsonSettingLoader& tables,
                                                         engine::SaveProvider<EndlessRewardState>& save,
                                                         const IConstantBalanceService& constants, IUserService& user,
                                                         Clock& clock, ICurrencyService& currency,
                                                         ICardRewardService& rewards, IPlayerCardsService& cards,
                                                         ITutorialService& tutorials)
    : _save(save),
      _constants(constants.Values()),
      _user(user),
      _clock(clock),
      _currency(currency),
      _rewards(rewards),
      _cards(cards),
      _tutorials(tutorials) {
    const auto boosters = tables.GetData<BoosterDef>();
    for (const auto& league : tables.GetData<EndlessBoosterDef>()) {
        const auto def = std::ranges::find(boosters, league.BoosterId, &BoosterDef::Id);
        if (def == boosters.end()) throw std::out_of_range("Not found booster with " + league.BoosterId + " Id");
        // The save names an earned booster by its id alone, so one id must not stand for two
        // leagues.
        if (std::ranges::any_of(_models, [&](const auto& one) { return one.Def.Id == def->Id; }))
            throw std::invalid_argument("EndlessBoosterDef: " + def->Id + " has two rows");
        _models.push_back({league.MinRating, league.MaxRating, *def, ParseMandatoryCards(def->MandatoryCards)});
    }
    if (_models.empty()) throw std::out_of_range("The endless mode has no leagues");
}

int EndlessBattleBoosterService::MaxNumberOfWins() const {
    // The first reward comes with the first victory.
    return _tutorials.IsSet(TutorialFlag::EndlessDungeonRewardReceived) ? _constants.NumberOfWins : 1;
}

const EndlessBooster& EndlessBattleBoosterService::FindBoosterByRating() const {
    const int rating = _user.Rating().Value();
    const auto league = std::ranges::find_if(_models, [rating](const auto& one) { return one.Holds(rating); });
    // A rating that no league holds gets the last row; the constructor has made sure that there is
    // one.
    return league != _models.end() ? *league : _models.back();
}

const EndlessBooster& EndlessBattleBoosterService::CurrentBooster() const {
    // The earned booster stays the same when the rating moves before it is opened. An id that
    // matches no league falls back to the present rating.
    const std::string& earned = _save.State.BoosterToOpen;
    const auto found = std::ranges::find_if(_models, [&](const auto& one) { return one.Def.Id == earned; });
    return found != _models.end() ? *found : FindBoosterByRating();
}

TimeSpan EndlessBattleBoosterService::Cooldown() const {
    const DateTime now = _clock.Now();
    // A clock that was set back makes no rest longer than a whole one.
    const DateTime latest = now + TimeSpan::FromHours(_constants.RatingBoosterCooldown);
    // With a cooldown of 8 hours and a clock set back by 24, the saved end could lie 32 hours
    // ahead; it is cut to 8. So this getter can write the save.
    if (auto& end = _save.State.Timestamp; end > latest.Ticks) {
        end = latest.Ticks;
        _save.Save();   // or each start would begin it anew
    }
    return std::max(DateTime{_save.State.Timestamp} - now, TimeSpan());
}

// The price falls with the time left and is rounded up: 2 of 8 hours left at a full price of 50
// give 12.5, so 13. Without a cooldown it is 0.
int EndlessBattleBoosterService::PriceToReset() const {
    const auto hours = static_cast<float>(Cooldown().Seconds() / 3600);
    return static_cast<int>(std::ceil(hours / static_cast<float>(_constants.RatingBoosterCooldown) *
                                      static_cast<float>(_constants.RatingPriceToResetCooldown)));
}

void EndlessBattleBoosterService::ProcessLevelResult(LevelResult result) {
    auto& state = _save.State;
    if (result == LevelResult::Lose || state.NumberOfWins >= MaxNumberOfWins() || Cooldown() > TimeSpan()) return;
    // The booster is fixed by the rating at the moment the quota is reached. With a quota of 3,
    // the step from 2 to 3 does it, and further victories return above.
    if (++state.NumberOfWins >= MaxNumberOfWins()) state.BoosterToOpen = FindBoosterByRating().Def.Id;
    _save.Save();
}

std::vector<CardReward> EndlessBattleBoosterService::OpenCurrentBooster() {
    if (!HasReward()) return {};
    const EndlessBooster& booster = CurrentBooster();
    auto given = _rewards.GetReward(booster.Def.RandomCardCount, booster.MandatoryCards, booster.Def.DropChance());
    // The cards go to the collection before the currencies join the list, because those entries
    // are only there to be shown.
    _cards.AddCards(given, CardObtaining::EndlessDungeonReward);
    const auto pay = [&](CurrencyType type, CardType shownAs, int count) {
        if (count <= 0) return;
        _currency.ChangeCurrencyValue(type, count, "From Endless Booster");
        given.push_back({shownAs, count});
    };
    pay(CurrencyType::Soft, CardType::Soft, booster.Def.Soft);
    pay(CurrencyType::Hard, CardType::Hard, booster.Def.Hard);

    // Replacing the whole state also clears the victories, the earned booster and the popup mark.
    // The cooldown counts from the opening, not from the last victory.
    _save.State = {.Timestamp = (_clock.Now() + TimeSpan::FromHours(_constants.RatingBoosterCooldown)).Ticks};
    _save.Save();
    // From here on MaxNumberOfWins gives the full quota instead of 1.
    _tutorials.Set(TutorialFlag::EndlessDungeonRewardReceived);
    return given;
}

std::vector<CardReward> EndlessBattleBoosterService::GetRewardForBattle(int count) {
    // The chances are those of the first league, whatever the rating. The caller has to add the
    // cards to the collection.
    return _rewards.GetReward(count, {}, _models.front().Def.DropChance());
}

void EndlessBattleBoosterService::ResetCooldown() {
    // Victories already counted are kept. No price is taken here.
    _save.State.Timestamp = _clock.Now().Ticks;
    _save.State.OnCooldownBeforeFightOpened = false;
    _save.Save();
}

bool EndlessBattleBoosterService::IsOpenBeforeFightPopup() const {
    return Cooldown() > TimeSpan() && !_save.State.OnCooldownBeforeFightOpened;
}
void EndlessBattleBoosterService::MarkOpenPopupBeforeFight() {
    _save.State.OnCooldownBeforeFightOpened = true;
    _save.Save();
}

}   // namespace meta
