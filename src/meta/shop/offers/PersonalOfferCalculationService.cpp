/*
 * Picks a booster by the cards that the player uses. Used cards add points to the packs that hold
 * them, and a pack that reaches its threshold becomes the active offer for a limited time. Events
 * of the other offers start the counting and fill a list of end times; while one of these is still
 * ahead or too recent, CurrentModel offers nothing. Reset clears the active pack and the counters,
 * and is the common way out, for example after a purchase, a refusal or the end of the time.
 */
#include "meta/shop/offers/PersonalOfferCalculationService.h"

#include <algorithm>
#include <charconv>
#include <sstream>
#include <stdexcept>

#include "base/log/EngineLog.h"
#include "meta/cards/ICardsService.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/offers/MiniSpecialOfferService.h"
#include "platform/services/Analytics.h"

namespace meta {

// Turns "PackA:10, PackB:5" into (PackA, 10) and (PackB, 5); blanks are dropped. An empty text
// gives no counters.
std::vector<std::pair<std::string, int>> ParsePersonalOfferCounters(std::string text) {
    std::vector<std::pair<std::string, int>> counters;
    std::erase(text, ' ');
    std::istringstream items(text);
    for (std::string item; std::getline(items, item, ',');) {
        // Without a colon this is the last character, so no digits are left to read and the item
        // is refused. An empty item ends the same way: size() - 1 wraps to the largest value, and
        // colon + 1 wraps back to 0.
        const std::size_t colon = std::min(item.find(':'), item.size() - 1);
        int threshold = 0;
        const auto [end, error] = std::from_chars(item.data() + colon + 1, item.data() + item.size(), threshold);
        const std::string id = item.substr(0, colon);
        // The number must reach the end of the item and be above 0, so "PackA:10x" and "PackA:0"
        // are refused, as is an id that is named twice.
        if (error != std::errc() || end != item.data() + item.size() || threshold <= 0 ||
            std::ranges::count(counters, id, &std::pair<std::string, int>::first) > 0)
            throw std::invalid_argument("Invalid Personal Offer Counters: \"" + item + "\"");
        counters.emplace_back(id, threshold);
    }
    return counters;
}

PersonalOfferCalculationService::PersonalOfferCalculationService(
    IOfferMetaService& offers, IOfferNotifier& notifier, MiniSpecialOfferService& mini, const BoosterService& boosters,
    engine::SaveProvider<PersonalOfferState>& save, const IConstantBalanceService& constants,
    const ICardsService& cards, Clock& clock, platform::IAnalytics& analytics)
    : TimedOffer(offers),
      _constants(constants.Values()),
      _miniId(mini.OfferId()),
      _save(save),
      _cards(cards),
      _clock(clock),
      _analytics(analytics) {
    for (const auto& [id, threshold] : ParsePersonalOfferCounters(_constants.PersonalOfferCounters))
        _candidates.push_back({Ref(&boosters.GetBooster(id)), threshold});
    Listen(notifier);
    // The mini offer raises events of its own, so it is heard as well as the notifier.
    Listen(mini);
}

// What it hears of other offers

void PersonalOfferCalculationService::Listen(IOfferNotifier& notifier) {
    notifier.EventTimerStart.SubscribeForever(
        [this](const std::string& id, DateTime finish) { OnStartTimer(id, finish); });
    notifier.EventOfferSuggested.SubscribeForever([this](const std::string& id) {
        if (id == _offers.StartedOfferId()) StartCounting();
    });
    notifier.EventOfferPurchased.SubscribeForever([this](const std::string& id) { OnOfferPurchased(id); });
}

void PersonalOfferCalculationService::OnStartTimer(const std::string& id, DateTime finish) {
    auto& waiting = _save.State.OffersToWait;
    // The end time that was first reported for an id stays; a second start is only logged.
    if (std::ranges::count(waiting, id, &std::pair<std::string, DateTime>::first) > 0)
        return EngineLog::Error(id + " is already started");
    waiting.emplace_back(id, finish);
    _save.Save();
}

void PersonalOfferCalculationService::OnOfferPurchased(const std::string& id) {
    auto& waiting = _save.State.OffersToWait;
    // Dropping the old entry first leaves one for this id, even if the same purchase is heard from
    // both notifiers.
    if (std::erase_if(waiting, [&](const auto& offer) { return offer.first == id; }) > 0) _save.Save();
    if (id == _offers.StartedOfferId() || id == _miniId) {
        // The pause now runs from the purchase and no longer from the planned end of the timer.
        waiting.emplace_back(id, _clock.Now());
        StartCounting();
        _save.Save();
    }
    if (id == _save.State.CurrentActiveOfferId) Reset();
}

void PersonalOfferCalculationService::StartCounting() {
    if (std::exchange(_save.State.CanStartCount, true)) return;
    _save.Save();
}

// What it offers

bool PersonalOfferCalculationService::IsActive() const {
    // The id comes from the save and may no longer be among the configured packs.
    return std::ranges::any_of(_candidates, [&](const Candidate& candidate) {
        return candidate.Booster->Id() == _save.State.CurrentActiveOfferId;
    });
}

std::optional<OfferModel> PersonalOfferCalculationService::CurrentModel() {
    if (!_save.State.CanStartCount || HasOffersTimers()) return {};
    const TimeSpan left = TimeLeft();
    if (left == TimeSpan()) return {};
    return Choose(_save.State.CurrentActiveOfferId, left);
}
TimeSpan PersonalOfferCalculationService::TimeLeft() {
    if (_save.State.CurrentActiveOfferId.empty()) return {};
    const TimeSpan left = _save.State.StartTime + TimeSpan::FromMinutes(_constants.PersonalOfferTimer) - _clock.Now();
    // A pack that has run out of time or left the configuration is reset below, so asking for the
    // time can change the save.
    if (left > TimeSpan() && IsActive()) return left;
    Reset();
    return {};
}

bool PersonalOfferCalculationService::HasOffersTimers() {
    // An end time holds the offer back until the pause has passed too: with a pause of 30 minutes,
    // one of 12:00 is dropped at 12:30.
    const DateTime since = _clock.Now() - TimeSpan::FromMinutes(_constants.PersonalOfferTimeOut);
    auto& waiting = _save.State.OffersToWait;
    if (std::erase_if(waiting, [&](const auto& offer) { return offer.second <= since; }) > 0) _save.Save();
    return !waiting.empty();
}

int PersonalOfferCalculationService::PointsOf(CardType card) const {
    switch (_cards.GetDef(card).RarityValue) {
        case RarityValue::Common:
            return _constants.CommonCardUsingValue;
        case RarityValue::Rare:
            return _constants.RareCardUsingValue;
        case RarityValue::Epic:
            return _constants.EpicCardUsingValue;
        // Cards of other rarities earn nothing, though they still pass through the counting.
        default:
            return 0;
    }
}

void PersonalOfferCalculationService::OnUseAbility(CardType card) {
    auto& state = _save.State;
    // No points are gathered before the first offers allow it, nor while a pack is active.
    if (!state.CanStartCount || !state.CurrentActiveOfferId.empty()) return;
    for (const auto& [booster, threshold] : _candidates) {
        if (std::ranges::count(booster->MandatoryCards(), card, &CardReward::CardType) == 0) continue;
        const int* known = state.Counters.Find(booster->Id());
        // With 8 points known, a card worth 3 and a threshold of 10, the sum of 11 is enough. One
        // card can count for several packs.
        const int points = (known ? *known : 0) + PointsOf(card);
        state.Counters.Set(booster->Id(), points);
        _save.Save();
        if (points < threshold) continue;
        Reset();
        state.CurrentActiveOfferId = booster->Id();
        state.StartTime = _clock.Now();
        _analytics.LogEvent("offer_ready_" + booster->Id());
    }
}

void PersonalOfferCalculationService::OnLevelComplete(bool win) {
    auto& state = _save.State;
    if (!win || state.CurrentActiveOfferId.empty()) return;
    _save.Save();
    if (++state.WinCount >= _constants.PersonalOfferWinTimeOut) Reset();
}

// The counters of all candidates go back to 0, not just that of the active pack. The waiting list
// and the permission to count are kept.
void PersonalOfferCalculationService::Reset() {
    auto& state = _save.State;
    state.CurrentActiveOfferId.clear();
    state.WinCount = 0;
    state.Suggested = false;
    for (const auto& candidate : _candidates) state.Counters.Set(candidate.Booster->Id(), 0);
    _save.Save();
}

void PersonalOfferCalculationService::OnSuggested() {
    _analytics.LogEvent("offer_show_" + _save.State.CurrentActiveOfferId);
    _save.State.Suggested = true;
    _save.Save();
}

}   // namespace meta
