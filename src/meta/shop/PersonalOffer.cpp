/*
 * Picks an offer to suit the cards the player uses. Each use adds points to the candidates that
 * contain the card, and the first to reach its threshold becomes the active offer. It ends when
 * its time is over or after enough wins, and then counting begins again from zero. Other offers
 * can hold it back through WaitFor. All progress lives in the save state, so even a question such
 * as CurrentModel may change and save it.
 */
#include "meta/shop/PersonalOffer.h"

#include <algorithm>
#include <charconv>
#include <sstream>
#include <stdexcept>

namespace meta {

// Reads "a:10, b:5" as a with 10 and b with 5. An empty text gives an empty list; a threshold of
// zero or less, trailing characters or a repeated id throw.
std::vector<std::pair<std::string, int>> ParsePersonalOfferCounters(std::string text) {
    std::vector<std::pair<std::string, int>> counters;
    std::erase(text, ' ');
    std::istringstream items(text);
    for (std::string item; std::getline(items, item, ',');) {
        // Without a colon this becomes the last index, so the number is read from an empty range
        // and fails. For an empty item the index wraps round to the start, with the same result.
        const std::size_t colon = std::min(item.find(':'), item.size() - 1);
        int threshold = 0;
        const auto [end, error] = std::from_chars(item.data() + colon + 1, item.data() + item.size(), threshold);
        const std::string id = item.substr(0, colon);
        if (error != std::errc() || end != item.data() + item.size() || threshold <= 0 ||
            std::ranges::count(counters, id, &std::pair<std::string, int>::first) > 0)
            throw std::invalid_argument("Invalid Personal Offer Counters: \"" + item + "\"");
        counters.emplace_back(id, threshold);
    }
    return counters;
}

PersonalOffer::PersonalOffer(std::vector<Candidate> candidates, engine::SaveProvider<PersonalOfferState>& save,
                             const OfferConstants& constants, ICardsService& cards, Clock& clock,
                             platform::IAnalytics& analytics)
    : _candidates(std::move(candidates)),
      _save(save),
      _constants(constants),
      _cards(cards),
      _clock(clock),
      _analytics(analytics) {}

// Null also when the saved id is no longer among the candidates.
const PersonalOffer::Candidate* PersonalOffer::Active() const {
    const auto found = std::ranges::find_if(_candidates, [&](const Candidate& candidate) {
        return candidate.Booster->Id() == _save.State.CurrentActiveOfferId;
    });
    return found == _candidates.end() ? nullptr : &*found;
}

bool PersonalOffer::IsCandidate(std::string_view id) const {
    return std::ranges::any_of(_candidates, [&](const Candidate& candidate) { return candidate.Booster->Id() == id; });
}

std::optional<OfferModel> PersonalOffer::CurrentModel() {
    // TimeLeft is asked last and matters for the next line: it is above zero only if Active()
    // finds a candidate.
    if (!_save.State.CanStartCount || HasOffersTimers() || TimeLeft() == TimeSpan()) return {};
    return ModelOf(Active()->Booster);
}
// With a timer of 60 minutes and a start at 10:00, 10:45 gives 15 minutes. At 11:00 nothing is
// left and the offer is reset, as it is when its candidate is gone.
TimeSpan PersonalOffer::TimeLeft() {
    if (_save.State.CurrentActiveOfferId.empty()) return {};
    const TimeSpan left = _save.State.StartTime + TimeSpan::FromMinutes(_constants.PersonalOfferTimer) - _clock.Now();
    if (left > TimeSpan() && Active()) return left;
    Reset();
    return {};
}

// An entry holds until its finish plus the time-out: with 30 minutes and a finish at 12:00, it
// still counts at 12:29 and is dropped at 12:30.
bool PersonalOffer::HasOffersTimers() {
    const DateTime since = _clock.Now() - TimeSpan::FromMinutes(_constants.PersonalOfferTimeOut);
    auto& waiting = _save.State.OffersToWait;
    if (std::erase_if(waiting, [&](const auto& offer) { return offer.second <= since; }) > 0) _save.Save();
    return !waiting.empty();
}

int PersonalOffer::PointsOf(CardType card) const {
    switch (_cards.GetDef(card).RarityValue) {
        case RarityValue::Common:
            return _constants.CommonCardUsingValue;
        case RarityValue::Rare:
            return _constants.RareCardUsingValue;
        case RarityValue::Epic:
            return _constants.EpicCardUsingValue;
        default:
            return 0;
    }
}

void PersonalOffer::OnUseAbility(CardType card) {
    auto& state = _save.State;
    // Nothing is counted before StartCounting, or while an offer is active.
    if (!state.CanStartCount || !state.CurrentActiveOfferId.empty()) return;
    for (const auto& [booster, threshold] : _candidates) {
        if (std::ranges::count(booster->MandatoryCards(), card, &CardReward::CardType) == 0) continue;
        const int* known = state.Counters.Find(booster->Id());
        const int points = (known ? *known : 0) + PointsOf(card);
        state.Counters.Set(booster->Id(), points);
        _save.Save();
        // A threshold of 10 is met by 8 points and a card worth 2. The order of the candidates
        // decides when one card would complete several, and those after the winner are not looked
        // at.
        if (points < threshold) continue;
        // Must come before the new id is set, since it clears the id along with all counters.
        Reset();
        state.CurrentActiveOfferId = booster->Id();
        state.StartTime = _clock.Now();
        _analytics.LogEvent("offer_ready_" + booster->Id());
        return;
    }
}

void PersonalOffer::OnLevelComplete(bool win) {
    auto& state = _save.State;
    if (!win || state.CurrentActiveOfferId.empty()) return;
    _save.Save();
    // Only wins during an active offer count. With a limit of 3, the third one ends it.
    if (++state.WinCount >= _constants.PersonalOfferWinTimeOut) Reset();
}

// Leaves StartTime as it is, because TimeLeft does not read it while no offer is active.
void PersonalOffer::Reset() {
    auto& state = _save.State;
    state.CurrentActiveOfferId.clear();
    state.WinCount = 0;
    state.Suggested = false;
    for (const auto& candidate : _candidates) state.Counters.Set(candidate.Booster->Id(), 0);
    _save.Save();
}

void PersonalOffer::OnSuggested() {
    _analytics.LogEvent("offer_show_" + _save.State.CurrentActiveOfferId);
    _save.State.Suggested = true;
    _save.Save();
}

void PersonalOffer::StartCounting() {
    // Only the first call changes anything, so later ones do not save.
    if (std::exchange(_save.State.CanStartCount, true)) return;
    _save.Save();
}
void PersonalOffer::WaitFor(const std::string& offerId, DateTime finish) {
    auto& waiting = _save.State.OffersToWait;
    // Keeps one entry for each offer: a new finish replaces the old one, be it earlier or later.
    std::erase_if(waiting, [&](const auto& offer) { return offer.first == offerId; });
    waiting.emplace_back(offerId, finish);
    _save.Save();
}

}   // namespace meta
