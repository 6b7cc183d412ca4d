/*
 * Charges the player the rating of a battle that was left unfinished, then clears the mark of that
 * battle.
 */
#include "meta/endless/UncompletedEndlessBattleHandler.h"

#include "base/Numbers.h"
#include "meta/balance/Constants.h"
#include "meta/endless/EndlessBattle.h"
#include "meta/player/Player.h"

namespace meta {

void UncompletedEndlessBattleHandler::Handle() {
    if (!_progress.HasUncompletedBattle()) return;
    // Rounding up a negative number goes toward zero: a constant of 7.5 gives -7, not -8.
    _user.AddRating(CeilToInt(-_constants.Values().RatingRewardConstant));
    // Without the reset, the next call would charge for the same battle again.
    _progress.ResetState();
}

}   // namespace meta
