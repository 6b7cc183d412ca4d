/*
 * Decides where a started program leads. EntryAsync first tells save notices, then asks for the
 * policy and shows the intro comic if they are still due. After that one of four ways is taken:
 * first lesson, lobby with the news of an update, the run left behind, or the plain lobby. The
 * order of the tests matters, and IsRunOver holds the first two back, so that a finished run still
 * gives its rewards.
 */
#include "meta/lobby/LaunchGameplay.h"

#include "engine/precedents/PrecedentUtils.h"
#include "meta/fight/Screens.h"
#include "meta/lobby/LaunchUiNavigation.h"
#include "meta/lobby/MetaGameplay.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Player.h"
#include "meta/player/SaveNotices.h"
#include "meta/run/DungeonGameplay.h"
#include "platform/services/Analytics.h"
#include "rules/EnumText.h"

namespace meta {

Task<> LaunchGameplay::EntryAsync() {
    _analytics.LogEvent("load_complete");
    co_await _saveNotices.TellAsync(Navigation(), {});
    if (!_policyService.PolicyApplied()) {
        co_await PolicyScreen.AskAsync(Navigation(), {});
        // Applied only after the screen was answered: a start broken off before that asks again.
        _policyService.ApplyPolicy();
    }
    if (!_comicsService.IsComicsWatched(EnumText(ComicsEnum::Intro)))
        co_await New<LaunchUiNavigation>(Navigation())->ShowComics(ComicsEnum::Intro);

    // Example: the battle lesson is not passed, but its run is over with rewards waiting.
    // IsRunOver is true, this branch and the next are skipped, and ResumeOrDropRun takes him back
    // into the run without a question.
    if (!_tutorialService.IsSet(TutorialFlag::BattleTutorialPassed) && !IsRunOver()) {
        StartFirstLesson();
    } else if (_updateHandleService.WasUpdate() && !IsRunOver()) {
        // An unfinished run does not outlive an update; it is dropped before the lobby starts.
        _dungeonProgressService.ResetCurrentDungeon();
        co_await engine::GetEntryResultAsync(MetaGameplay::Start(Navigation(), UpdateParams()));
        // Called only when the lobby's entry has ended, so a start that fails before leaves the
        // update unmarked.
        _updateHandleService.OnUpdateShow();
    } else if (_dungeonProgressService.HasUnCompletedBattle()) {
        co_await ResumeOrDropRun();
    } else {
        co_await engine::GetEntryResultAsync(MetaGameplay::Start(Navigation()));
    }
    CompletionSource().TryComplete();
}

void LaunchGameplay::StartFirstLesson() {
    auto* dungeon = _universeService.GetDungeon("TutorialDungeon0");
    if (!dungeon) throw std::runtime_error("balance/DungeonDef.json has no TutorialDungeon0: a new game cannot begin");
    MetaGameplay::StartAfter(Navigation(), DungeonGameplay::Start(Navigation(), Ref(dungeon)));
    _analytics.LogEvent("tutorial_begin");
}

/// Only its rewards have not been seen and given yet. They are the player's, also after an update or the first lesson.
bool LaunchGameplay::IsRunOver() const {
    // The order guards the dereference: the current dungeon is looked at only when there is an
    // uncompleted battle.
    return _dungeonProgressService.HasUnCompletedBattle() && _dungeonProgressService.CurrentDungeon()->CardRewards();
}

Task<> LaunchGameplay::ResumeOrDropRun() {
    // In the middle of the lessons there is nothing else to do.
    if (!_tutorialService.IsSet(TutorialFlag::DungeonTutorialPassed) || IsRunOver() ||
        co_await ResumeScreen.AskAsync(Navigation(), {})) {
        const ResumeBattleParam run{_dungeonProgressService.CurrentDungeon(), _dungeonProgressService.PausedInBattle()};
        MetaGameplay::StartAfter(Navigation(), DungeonGameplay::Start(Navigation(), run));
    } else {
        _dungeonProgressService.ResetCurrentDungeon();
        co_await engine::GetEntryResultAsync(MetaGameplay::Start(Navigation()));
    }
}

}   // namespace meta
