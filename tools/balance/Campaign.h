#pragma once
// The campaign from an empty purse to the last boss, with real fights and the real economy.
#include "Runs.h"

namespace balance {

/// Prints with what so many players of a kind come to each dungeon, and how many runs it takes them.
void TellCampaign(PlayerKind player, const char* title, int players);

}   // namespace balance
