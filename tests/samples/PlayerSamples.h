/*
 * Lists the samples for the player's own screens: statistics, settings, energy, offers, notices,
 * pause and shop. An entry is a name and a function that opens the screen for a given
 * SamplePlayer, so building the list opens nothing. Screens without arguments go through Plain,
 * and those that differ in one argument share a small factory lambda.
 */
#pragma once
#include "looks/Questions.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/player/Screens.h"
#include "meta/shop/Screens.h"
#include "platform/ui/Button.h"
#include "samples/RunSamples.h"
#include "samples/SamplePlayer.h"

namespace samples {

/// As the lobby leaves it: it can be touched.
inline Ref<engine::IScreen> OpenStats(SamplePlayer& player) {
    const auto bar =
        engine::Entry<meta::IPlayerStatsScreenPresenter>(*meta::PlayerStatsScreen.Build(player.Module(), {}));
    player.Frames.RunFrame(0);
    bar->SetInteractable(true);
    return bar;
}

inline std::vector<Sample> PlayerSamples() {
    // The inner lambda copies the flag, since it runs long after this call has returned.
    const auto energy = [](bool fromDungeon) {
        return [=](SamplePlayer& player) { return meta::EnergyScreen.Open(player.Module(), {}, fromDungeon); };
    };
    const auto notice = [](meta::SaveNotice what) {
        return [=](SamplePlayer& player) { return meta::SaveNoticePopup.Open(player.Module(), {}, what); };
    };
    return {
        {"PlayerStats", OpenStats},
        {"PlayerStats level",
         [](SamplePlayer& player) {
             const auto bar = OpenStats(player);
             // The click goes straight to the button's handler, so neither a pointer position nor
             // the layout has a part in it.
             player.Ui().Root().Find("Stats/Level")->Get<platform::Button>()->OnPointerClick({});
             return bar;
         }},
        Plain("Settings", meta::SettingsScreen),
        {"Energy", energy(false)},
        {"HardOffer", [](SamplePlayer& player) { return meta::HardOfferScreen.Open(player.Module(), {}, 450); }},
        Plain("Lack", meta::LackOfCurrencyScreen),
        {"CannotSave", notice(meta::SaveNotice::CannotSave)},
        {"MayNotSave", notice(meta::SaveNotice::MayNotSave)},
        {"SaveInParts", notice(meta::SaveNotice::InParts)},
        {"SaveLost", notice(meta::SaveNotice::Lost)},
        {"Pause",
         [](SamplePlayer& player) {
             // A run is begun first, so that the screen opens with a dungeon in progress. The
             // tower sample below starts none and hands over the turns instead, 5 of 20.
             StartRun(player, "Dungeon0.4", 3);
             return meta::PauseScreen.Open(player.Module(), {}, {});
         }},
        {"Pause tower",
         [](SamplePlayer& player) {
             return meta::PauseScreen.Open(player.Module(), {}, meta::TurnsOfFight{.Made = 5, .Most = 20});
         }},
        {"Consumables", [](SamplePlayer& player) { return battle::ConsumablesScreen.Open(player.Module(), {}, {}); }},
        Tab("Shop", meta::ShopScreen, meta::MetaScreenType::Shop)};
}

}   // namespace samples
