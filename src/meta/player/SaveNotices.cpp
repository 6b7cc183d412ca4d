/*
 * Tells once how the saved game was found at the start, then of each new trouble in saving.
 * `WatchAsync` repeats `TellAsync`, about once a second while all is well and every ten seconds
 * while it is not, and asks for another flush after each of the longer waits.
 */
#include "meta/player/SaveNotices.h"

#include "engine/save/SaveStorage.h"
#include "meta/player/Screens.h"
#include "platform/preferences/Preferences.h"

namespace meta {

constexpr float kSecondsToNextTry = 10;

Task<> SaveNotices::TellAsync(engine::IPrecedentNavigation& navigation, CancellationToken ct) {
    if (!std::exchange(_isStartTold, true)) {
        const auto condition = _saved.Condition();
        const bool isLost = condition == engine::SaveCondition::Lost ||
                            (condition == engine::SaveCondition::None && _preferences.WasDamaged());
        if (isLost) co_await SaveNoticePopup.AskAsync(navigation, ct, SaveNotice::Lost);
        if (condition == engine::SaveCondition::InParts)
            co_await SaveNoticePopup.AskAsync(navigation, ct, SaveNotice::InParts);
    }
    const int trouble = _preferences.Trouble();
    // Troubles are told apart by number. 0 returns before the exchange, so `_toldTrouble` keeps
    // the last one: 1, 0, 1 is told once; 1, 0, 2 twice.
    if (trouble == 0 || std::exchange(_toldTrouble, trouble) == trouble) co_return;
    co_await SaveNoticePopup.AskAsync(navigation, ct,
                                      _preferences.IsForbidden() ? SaveNotice::MayNotSave : SaveNotice::CannotSave);
}

Task<> SaveNotices::WatchAsync(engine::IPrecedentNavigation& navigation, CancellationToken ct) {
    while (true) {
        co_await TellAsync(navigation, ct);
        const bool isInTrouble = _preferences.Trouble() != 0;
        co_await _frames.DelayAsync(isInTrouble ? kSecondsToNextTry : 1, ct, TimeKind::Unscaled);
        if (isInTrouble) _preferences.FlushLater();   // there may be room again before anything changes
    }
}

}   // namespace meta
