#pragma once
// Every screen of the game, a file for each feature. `view screen NAME` draws one; a test opens them all.
#include "samples/CardsSamples.h"
#include "samples/EndlessSamples.h"
#include "samples/FightSamples.h"
#include "samples/HeroesSamples.h"
#include "samples/LobbySamples.h"
#include "samples/PlayerSamples.h"
#include "samples/RunSamples.h"
#include "samples/ShopSamples.h"
#include "samples/WorldsSamples.h"

namespace samples {

inline std::vector<Sample> All() {
    std::vector<Sample> all;
    const auto add = [&all](std::vector<Sample> feature) { all.insert(all.end(), feature.begin(), feature.end()); };
    add(LobbySamples());
    add(PlayerSamples());
    add(CardsSamples());
    add(HeroesSamples());
    add(FightSamples());
    add(EndlessSamples());
    add(WorldsSamples());
    add(RunSamples());
    add(ShopSamples());
    return all;
}

}   // namespace samples
