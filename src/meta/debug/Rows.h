#pragma once
// What the developers' menu offers of the game, a file for each theme.
#include <vector>

#include "engine/diagnostics/DebugOptions.h"
#include "meta/Fwd.h"

namespace meta {

class DebugService;

using DebugRows = std::vector<engine::DebugOption>;

DebugRows EconomyRows(Container& services);    // money, energy, cards, worlds, language
DebugRows ProgressRows(Container& services);   // lessons, the saved game, advertisements, screens
DebugRows SwitchRows(DebugService& debug);     // of fights and heroes

}   // namespace meta
