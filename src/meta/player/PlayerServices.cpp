/*
 * Carries out the changes to the small saved records: a setter alters the state in memory and then
 * saves it. UserService also passes nickname and rating on to their watchers, after the save.
 * PolicyService raises its event first and saves even if a listener throws.
 */
#include "meta/player/PlayerServices.h"

#include <algorithm>
#include <stdexcept>

#include "platform/services/Cloud.h"
#include "rules/EnumText.h"

namespace meta {

void SettingService::SetUseConforms(bool use) {
    _save.State.UseConforms = use;
    _save.Save();
}
void SettingService::SetAutoPlay(bool play) {
    _save.State.AutoPlay = play;
    _save.Save();
}

void UpdateHandleService::OnUpdateShow() {
    _save.State.WasUpdate = false;
    _save.Save();
}
// Compares the published version with the saved one as text, so any difference counts as an
// update. A ServiceError on the way ends in false.
Task<bool> UpdateHandleService::HasUpdate() {
    try {
        co_await _remote.FetchAsync(TimeSpan::FromDays(1));
        co_await _remote.ActivateAsync();
        co_return _remote.GetText("CurrentVersion") != _save.State.CurrentVersion;
    } catch (const platform::ServiceError&) {}
    co_return false;
}

// Listeners run while PolicyApplied still has its old value. An exception from them is held until
// the consent is saved and then thrown on to the caller.
void PolicyService::ApplyPolicy() {
    std::exception_ptr failure;
    try {
        _applied.Raise();
    } catch (...) {
        failure = std::current_exception();   // the player has agreed, whatever a listener does wrong
    }
    _save.State.PolicyApplied = true;
    _save.Save();
    if (failure) std::rethrow_exception(failure);
}

bool ScreenInfoService::ScreenWasOpen(ScreenType type) const {
    switch (type) {
        case ScreenType::BattleScreen:
            return _save.State.BattleScreenWasOpen;
        case ScreenType::CardDeckScreen:
            return _save.State.CardDeckScreenWasOpen;
        // Nothing is recorded for this page, so asking about it throws.
        case ScreenType::LegendScreen:
            break;
    }
    throw std::invalid_argument(EnumText(type) + " did not handled");
}
void ScreenInfoService::ScreenOpened(ScreenType type) {
    switch (type) {
        case ScreenType::BattleScreen:
            _save.State.BattleScreenWasOpen = true;
            break;
        case ScreenType::CardDeckScreen:
            _save.State.CardDeckScreenWasOpen = true;
            break;
        case ScreenType::LegendScreen:
            break;   // is shown each time
        default:
            throw std::invalid_argument(EnumText(type) + " did not handled");
    }
    _save.Save();
}

void UserService::SetNickname(std::string nickname) {
    // Copied, not moved, because the argument is still needed for the property below.
    _save.State.Nickname = nickname;
    _save.Save();
    _nickname.Set(std::move(nickname));
}
void UserService::AddRating(int change) {
    // Summed in 64 bits, then clamped to what an int holds from 0 up: a rating of 30 and a change
    // of -50 give 0.
    const auto rating = std::int64_t{_rating.Value()} + change;
    _save.State.Rating = static_cast<int>(std::clamp<std::int64_t>(rating, 0, std::numeric_limits<int>::max()));
    _save.Save();
    _rating.Set(_save.State.Rating);
}
void UserService::SetCloudDocumentId(std::string id) {
    _save.State.LeaderboardDocumentId = std::move(id);
    _save.Save();
}

}   // namespace meta
