/*
 * Fills the pause popup and turns its buttons into an answer: false to go on, true to leave. Show
 * chooses between two layouts, one for a fight with limited turns and one for the current dungeon
 * run. Leaving passes through a confirmation, whose question ShowRun may have replaced.
 */
#include "screens/player/PauseScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"
#include "looks/Questions.h"
#include "meta/player/Player.h"
#include "meta/run/Run.h"

namespace screens {

void PauseScreenPresenter::Show(std::optional<meta::TurnsOfFight> turns) {
    auto& view = View();
    using enum engine::SoundType;
    view.MusicSoundUiController->Initialize(Music, _soundService.GetSoundParams(Music), _soundService, _audio);
    view.EffectSoundUiController->Initialize(Effect, _soundService.GetSoundParams(Effect), _soundService, _audio);
    // Given turns take precedence; the current run is not even looked up then.
    if (turns) ShowTurns(*turns);
    else ShowRun();
    engine::OnClickForeach(
        *view.ResumeButton, [this] { Answer(false); }, VisibilityCt());
    engine::OnClickForeach(
        *view.ExitButton, [this] { return Exit(); }, VisibilityCt());
}

void PauseScreenPresenter::ShowRun() {
    const auto run = _dungeonProgressService.CurrentDungeon();
    // Both panels follow the run, so without one they are hidden and the name and counts are left
    // untouched.
    for (auto* figure : {&View().Levels, &View().Turns}) (*figure)->SetActive(run != nullptr);
    if (!run) return;   // a fight that belongs to nothing
    if (IsLesson(run->DungeonInfo())) _exitQuestion = "KEY_CONFIRMATION_LEAVE_TUTORIAL";
    View().DungeonName->SetTerm(run->DungeonInfo().Def().Name);
    View().LevelsCountCompleted->SetText(std::to_string(run->LevelsCountCompleted()));
    View().TurnsCountMade->SetText(std::to_string(run->TurnsCountMade()));
}

void PauseScreenPresenter::ShowTurns(const meta::TurnsOfFight& turns) {
    View().Levels->SetActive(false);
    // With 7 turns made of 20 this reads "7/20", in the label that otherwise shows a bare count.
    View().TurnsCountMade->SetText(std::to_string(turns.Made) + "/" + std::to_string(turns.Most));
    // Until that tutorial is passed the exit is hidden altogether, so resuming is the only button
    // left.
    View().ExitButton->Owner().SetActive(_tutorialService.IsSet(meta::TutorialFlag::EndlessDungeonTutorialPassed));
}

/// Who leaves one of these skips what is left to learn.
bool PauseScreenPresenter::IsLesson(const meta::IDungeonModel& dungeon) const {
    // A battle tutorial always counts as a lesson, the first dungeon only until its tutorial flag
    // is set.
    return dungeon.BattleTutorialDungeon() ||
           (dungeon.IsFirstDungeon() && !_tutorialService.IsSet(meta::TutorialFlag::DungeonTutorialPassed));
}

Task<> PauseScreenPresenter::Exit() {
    // A refusal gives no answer, so the pause popup simply stays open.
    if (co_await battle::ConfirmationScreen.AskAsync(Navigation(), Ct(), _exitQuestion)) Answer(true);
}

}   // namespace screens
