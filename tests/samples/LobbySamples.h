/*
 * Builds the samples of the lobby: loading and update screens, the wiki, the navigation bar,
 * tutorial messages and information pages. Plain and Tab cover screens that need no arguments of
 * their own, while the others pass theirs in a small function.
 */
#pragma once
#include "meta/lobby/Screens.h"
#include "samples/SamplePlayer.h"

namespace samples {

inline std::vector<Sample> LobbySamples() {
    // Makes an opener for one message. The id is captured by copy because the opener outlives this
    // call, and the typing animation is switched off so that the text does not depend on how much
    // time has passed.
    const auto message = [](std::string id) {
        return [id](SamplePlayer& player) {
            return meta::TutorialMessageScreen.Open(player.Module(), {}, id, {.EnableTypeAnimation = false});
        };
    };
    return {Plain("Loading", meta::LoadingScreen),
            Plain("Preloading", meta::PreloadingScreen),
            Plain("Policy", meta::PolicyScreen),
            Tab("Wiki", meta::WikiScreen, meta::MetaScreenType::Wiki),
            Plain("HeroPreview", meta::HeroPreviewScreen),
            Plain("ChangeDeck", meta::ChangeDeckPopup),
            Plain("Update", meta::UpdatePopup),
            Plain("CanUpdate", meta::CanUpdatePopup),
            Plain("Complete", meta::CompleteScreen),
            {"Message", message("EntryMessage")},
            {"Message low", message("HoldCardForInfo")},
            {"Tabs",
             [](SamplePlayer& player) {
                 return meta::MetaNavigationScreen.Open(player.Module(), {}, meta::MetaScreenType::World);
             }},
            {"NoInternet",
             [](SamplePlayer& player) {
                 return meta::NoInternetScreen.Open(player.Module(), {}, meta::NoInternetScreenType::Shop);
             }},
            {"Info deck",
             [](SamplePlayer& player) {
                 return meta::InfoScreen.Open(player.Module(), {}, meta::ScreenType::CardDeckScreen);
             }},
            {"Info legend", [](SamplePlayer& player) {
                 return meta::InfoScreen.Open(player.Module(), {}, meta::ScreenType::LegendScreen);
             }}};
}

}   // namespace samples
