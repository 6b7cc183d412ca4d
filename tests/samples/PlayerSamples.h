#pragma once
#include "meta/player/Screens.h"
#include "meta/shop/Screens.h"
#include "samples/SamplePlayer.h"

namespace samples {

inline std::vector<Sample> PlayerSamples() {
    const auto energy = [](bool fromDungeon) {
        return [=](SamplePlayer& player) { return meta::EnergyScreen.Open(player.Module(), {}, fromDungeon); };
    };
    return {Plain("PlayerStats", meta::PlayerStatsScreen),
            Plain("Settings", meta::SettingsScreen),
            {"Energy", energy(false)},
            {"HardOffer", [](SamplePlayer& player) { return meta::HardOfferScreen.Open(player.Module(), {}, 450); }},
            Plain("Lack", meta::LackOfCurrencyScreen),
            Tab("Shop", meta::ShopScreen)};
}

}   // namespace samples
