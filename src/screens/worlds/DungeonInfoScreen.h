/*
 * Declares the page of a dungeon in two halves: a view that holds the widgets and draws what it is
 * given, and a presenter that holds the dungeon and the services. The presenter passes plain
 * values and the model to the view's Show, so the view keeps no state of the game. Resume needs a
 * dungeon and is therefore of use after the presenter's Show.
 */
#pragma once
#include "engine/ui/Screen.h"
#include "meta/worlds/Screens.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"

namespace meta {
class IEnergyService;
class IMetaGameplay;
class ITutorialService;
}   // namespace meta
namespace platform {
class Audio;
class Localization;
}   // namespace platform

namespace screens {
using namespace base;

class DungeonInfoScreen final : public engine::ScreenView<DungeonInfoScreenPresenter> {
public:
    // `mustOpen` swaps the close button for the tap hint, so the way on is to start the dungeon.
    void Show(const meta::IDungeonModel& dungeon, int energyForDungeon, bool mustOpen,
              const platform::Localization& texts);

    platform::Handle<platform::Image> Picture;
    platform::Handle<platform::LocalizedText> DungeonName, DungeonDifficulty, DungeonLevelStatsInfo,
        DungeonTurnsStatsInfo, DungeonDescription, DungeonDescription2, StartDungeonButtonText;
    platform::Handle<platform::Button> StartDungeonButton, CloseButton;
    platform::Handle<platform::SceneObject> TapHint;
    std::vector<platform::Colour> DifficultyColours;   // as the kinds of DungeonDifficult follow each other
    // Stands for the number of turns while the dungeon has no record of them.
    platform::TextName UndefinedStatsText = "KEY_DUNGEON_NO_RECORD";
    platform::SoundName BattleTapEvent = "event:/UI/battle_tap";
    BOOST_DESCRIBE_CLASS(DungeonInfoScreen, (),
                         (Picture, DungeonName, DungeonDifficulty, DungeonLevelStatsInfo, DungeonTurnsStatsInfo,
                          DungeonDescription, DungeonDescription2, StartDungeonButtonText, StartDungeonButton,
                          CloseButton, TapHint, DifficultyColours, UndefinedStatsText, BattleTapEvent),
                         (), ())
};

/// What waits in a dungeon, and the way into it.
class DungeonInfoScreenPresenter final : public engine::Screen<DungeonInfoScreen> {
public:
    // The services are kept as references, so they have to outlive the presenter.
    DungeonInfoScreenPresenter(meta::IMetaGameplay& gameplay, meta::IEnergyService& energyService,
                               meta::ITutorialService& tutorialService, platform::Audio& audio,
                               const platform::Localization& texts)
        : _gameplay(gameplay),
          _energyService(energyService),
          _tutorialService(tutorialService),
          _audio(audio),
          _texts(texts) {}
    void Show(Ref<meta::IDungeonModel> dungeon, bool mustOpen);
    /// Fills the page anew from what it holds: the price may have changed behind another one.
    Task<> Resume();

private:
    // May wait for the energy screen in between, so it has to ask afterwards whether the view is
    // still there.
    Task<> StartDungeon();
    void Enter();
    Task<> TryShowTutorialMessage();

    meta::IMetaGameplay& _gameplay;
    meta::IEnergyService& _energyService;
    meta::ITutorialService& _tutorialService;
    platform::Audio& _audio;
    const platform::Localization& _texts;
    // Held for as long as the page may be redrawn or the dungeon started; empty until Show.
    Ref<meta::IDungeonModel> _dungeon;
    // Kept beside the dungeon, so that a later Resume does not bring the close button back.
    bool _mustOpen = false;
};

}   // namespace screens
