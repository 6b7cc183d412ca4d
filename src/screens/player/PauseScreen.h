/*
 * Declares the pause popup: a view with progress labels, two sound controls and two buttons, and a
 * presenter that answers a bool. The presenter reads progress once in Show and does not follow it
 * afterwards. Its one piece of changing state is the question asked before leaving.
 */
#pragma once
#include <optional>

#include "engine/ui/Screen.h"
#include "meta/player/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Text.h"
#include "screens/player/SoundUiController.h"

namespace meta {
class IDungeonModel;
class IDungeonProgressService;
class ITutorialService;
}   // namespace meta

namespace screens {

class PauseScreen final : public engine::ScreenView<PauseScreenPresenter> {
public:
    platform::Handle<platform::LocalizedText> DungeonName;
    // Whole panels, switched on and off; the counts inside them have their own handles below.
    platform::Handle<platform::SceneObject> Levels, Turns;
    // TurnsCountMade serves both layouts: a plain count for a run, made and most for a fight with
    // limited turns.
    platform::Handle<platform::Text> LevelsCountCompleted, TurnsCountMade;
    platform::Handle<SoundUiController> MusicSoundUiController, EffectSoundUiController;
    platform::Handle<platform::Button> ResumeButton, ExitButton;
    BOOST_DESCRIBE_CLASS(PauseScreen, (),
                         (DungeonName, Levels, Turns, LevelsCountCompleted, TurnsCountMade, MusicSoundUiController,
                          EffectSoundUiController, ResumeButton, ExitButton),
                         (), ())
};

/// Where the player stands, how loud it is, and the way out. The fight waits for him by itself.
class PauseScreenPresenter final : public engine::Screen<PauseScreen, bool> {
public:
    // The sound service and audio are not used here directly but handed on to the two sound
    // controls in Show. All four references must outlive the presenter.
    PauseScreenPresenter(meta::IDungeonProgressService& dungeonProgressService, engine::ISoundService& soundService,
                         platform::Audio& audio, meta::ITutorialService& tutorialService)
        : _dungeonProgressService(dungeonProgressService),
          _soundService(soundService),
          _audio(audio),
          _tutorialService(tutorialService) {}
    // An empty value means that the popup describes the current dungeon run, if there is one.
    void Show(std::optional<meta::TurnsOfFight> turns);

private:
    void ShowRun();
    void ShowTurns(const meta::TurnsOfFight& turns);
    // Decides only which question Exit asks; it does not prevent leaving.
    bool IsLesson(const meta::IDungeonModel& dungeon) const;
    Task<> Exit();

    meta::IDungeonProgressService& _dungeonProgressService;
    engine::ISoundService& _soundService;
    platform::Audio& _audio;
    meta::ITutorialService& _tutorialService;
    // A bare pointer that owns nothing, so only text that outlives the presenter, such as a
    // literal, may be put here.
    const char* _exitQuestion = "";   // the usual one
};

}   // namespace screens
