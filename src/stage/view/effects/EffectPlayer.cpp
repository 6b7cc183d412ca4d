/*
 * Switches an effect's scene object on and off and keeps track of the shows that still need it.
 * BeginShow and EndShow belong together; ShowAsync does not register a show by itself.
 */
#include "stage/view/effects/EffectPlayer.h"

#include <fmt/format.h>

namespace battle {

Task<> IEffectPlayer::TriggerEventAsync(std::string, CancellationToken) { return Task<>::Done(); }

Task<> EffectPlayer::ShowAsync(EffectContext, CancellationToken) {
    EnablePlayer();
    return Task<>::Done();
}

void EffectPlayer::Hide() { DisablePlayer(); }

int EffectPlayer::BeginShow() {
    _shows.push_back(++_lastShow);
    return _lastShow;
}

void EffectPlayer::EndShow(int show) {
    // With shows 1 and 2 under way, ending 1 changes nothing and ending 2 hides the effect. Ending
    // 2 again erases nothing, so Hide is not repeated.
    if (std::erase(_shows, show) > 0 && _shows.empty()) Hide();
}

void EffectPlayer::FailUnnamed(const char* member) const {
    throw std::logic_error(
        fmt::format("The effect {} cannot play: its template gives it no \"{}\".", Owner().Name(), member));
}

void EffectPlayer::EndAllShows() {
    _shows.clear();
    Hide();
}

}   // namespace battle
