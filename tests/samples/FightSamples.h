/*
 * Builds the samples of the screens around a fight: results, resuming, resurrection and questions.
 * Each function opens one screen with fixed arguments, and no progress is prepared for the player.
 */
#pragma once
#include "looks/Questions.h"
#include "meta/fight/Screens.h"
#include "platform/localization/Localization.h"
#include "samples/SamplePlayer.h"

namespace samples {

inline std::vector<Sample> FightSamples() {
    return {Plain("Resume", meta::ResumeScreen),
            Plain("Resurrection", meta::ResurrectionScreen),
            {"Win", [](SamplePlayer& player) { return meta::WinScreen.Open(player.Module(), {}, {}); }},
            {"NextLevel", [](SamplePlayer& player) { return meta::NextLevelScreen.Open(player.Module(), {}, {}); }},
            {"Confirm",
             [](SamplePlayer& player) {
                 // The position is given in the UI's own units and converted when the sample
                 // opens, because the conversion needs this player's UI.
                 return battle::ConfirmScreen.Open(player.Module(), {}, player.Ui().ToPixel({200, 100}));
             }},
            {"Confirmation",
             [](SamplePlayer& player) {
                 return battle::ConfirmationScreen.Open(player.Module(), {}, "KEY_CONFIRMATION_LEAVE_DUNGEON");
             }},
            {"Dialog", [](SamplePlayer& player) {
                 // The dialog takes finished texts instead of keys, so they are looked up here
                 // through the player's localization, and the 2 is filled into the description
                 // before it is passed on.
                 const auto& texts = player.Services->Get<platform::Localization>();
                 return battle::DialogScreen.Open(
                     player.Module(), {},
                     {.Title = texts.Text("KEY_BATTLE_DROP_HAND_TITLE"),
                      .Description = platform::FillNumbered(texts.Text("KEY_BATTLE_DROP_HAND_TEXT"), {"2"}),
                      .ButtonAText = texts.Text("KEY_BATTLE_DROP_HAND_YES"),
                      .ButtonBText = texts.Text("KEY_BATTLE_DROP_HAND_NO")});
             }}};
}

}   // namespace samples
