#pragma once
#include "meta/player/Screens.h"
#include "samples/SamplePlayer.h"

namespace samples {

inline std::vector<Sample> PlayerSamples() { return {Plain("PlayerStats", meta::PlayerStatsScreen)}; }

}   // namespace samples
