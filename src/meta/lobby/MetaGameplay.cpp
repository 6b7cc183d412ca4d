/*
 * Keeps the lobby going through one visit after another. An arrival opens the pages, starts the
 * music and sets off the greetings; a departure cancels all that, closes the pages and hands the
 * run to ReturnFrom, which waits for its result and makes it the next arrival. The token of _stay
 * marks one visit, and the music's token is made from it. The pages exist only between ShowScreens
 * and Leave, so whatever waits in between has to look whether they are still there.
 */
#include "meta/lobby/MetaGameplay.h"

#include "base/log/EngineLog.h"
#include "engine/precedents/PrecedentUtils.h"
#include "engine/ui/InteractableGates.h"
#include "meta/IDebugParts.h"
#include "meta/cards/Collection.h"
#include "meta/endless/UncompletedEndlessBattleHandler.h"
#include "meta/lobby/ArrivalChain.h"
#include "meta/lobby/MetaTutorials.h"
#include "meta/lobby/MetaUiNavigation.h"
#include "meta/player/Player.h"
#include "meta/player/SaveNotices.h"
#include "meta/run/DungeonGameplay.h"
#include "meta/shop/DailyReward.h"
#include "meta/shop/Offers.h"
#include "meta/worlds/ComicsUtils.h"
#include "meta/worlds/DialogNavigation.h"
#include "meta/worlds/State.h"
#include "platform/audio/Audio.h"
#include "platform/services/Analytics.h"
#include "platform/ui/UserInterface.h"

namespace meta {

namespace {

constexpr std::string_view kLobbyMusic = "event:/Music/lobby_music";

}   // namespace

Ref<engine::IPrecedent> MetaGameplay::Start(engine::IPrecedentNavigation& navigation, Arrival arrival) {
    return engine::Build<MetaGameplay>(navigation, {})->AddEntryArg(std::move(arrival)).Entry();
}

// The type of the argument picks the entry: a run goes to Entry, which returns at once and leaves
// the waiting to ReturnFrom, while an Arrival goes to EntryAsync.
Ref<engine::IPrecedent> MetaGameplay::StartAfter(engine::IPrecedentNavigation& navigation,
                                                 Ref<engine::IPrecedent> run) {
    return engine::Build<MetaGameplay>(navigation, {})->AddEntryArg(std::move(run)).Entry();
}

void MetaGameplay::AfterInitialize() {
    // Has to exist before any entry runs, since EntryAsync uses _ui without a check. The same
    // object serves every visit; only its screens are opened anew.
    _ui = Container().Make<MetaUiNavigation>(Overrides().With(Navigation()));
    Container().Borrow<MetaUiNavigation>(*_ui);
    Container().Borrow<MetaGameplay, IMetaGameplay>(*this);
}

void MetaGameplay::Dispose() {
    _music.Cancel();
    _stay.Cancel();
    Precedent::Dispose();
}

// Coming

Task<> MetaGameplay::EntryAsync(Arrival arrival) {
    // Leave has cancelled the source of the visit before, so each arrival needs a new one.
    _stay = CancellationSource(Ct());
    // A copy, because _stay is replaced at the next arrival, and what belongs to this visit must
    // keep to its own token.
    const CancellationToken stay = _stay.Token();
    TabFocus focus;
    if (const auto* run = std::get_if<DungeonResult>(&arrival); run && !run->Dungeon->BattleTutorialDungeon()) {
        // The dialog of the dungeon comes before the map shows that it is passed.
        focus =
            PassedDungeon{run->FirstPassed ? run->Dungeon : nullptr, [this, stay] {
                              const auto* last = _universeService.LastPassedDungeon();
                              auto& dialogs = Container().Get<DialogNavigation>();
                              return last ? dialogs.ShowDialogByDungeonId(last->Def().Id, stay, true) : Task<>::Done();
                          }};
    }
    co_await _ui->ShowScreens(std::move(focus));
    if (auto* parts = Container().TryGet<IDebugParts>()) _debugRows = parts->OpenLobby(Container(), Navigation());
    PlayMusic();
    const auto chain = Container().Make<ArrivalChain>(Overrides().With(*this));
    // Not awaited, so the entry ends while the greetings still run. The arrival may be moved only
    // here: run, above, points into it.
    Forget(chain->Play(std::move(arrival), stay), "what greets the player in the lobby");
}

void MetaGameplay::Entry(Ref<engine::IPrecedent> run) { Forget(ReturnFrom(std::move(run)), "the way into the lobby"); }

/// However the run ends, the player finds the lobby again.
Task<> MetaGameplay::ReturnFrom(Ref<engine::IPrecedent> run) {
    // Stays empty if the run fails, is cancelled or ends with some other kind of result; the lobby
    // then opens with nothing to report.
    Arrival arrival;
    try {
        co_await run->EntryTask();
        const engine::Value result = co_await run->ResultTask();
        if (result.Is<DungeonResult>()) arrival = result.As<DungeonResult>();
        else if (result.Is<EndlessBattleResult>()) arrival = result.As<EndlessBattleResult>();
    } catch (const std::exception&) {
        EngineLog::Error(std::current_exception(), "a run that could not go on");
    } catch (const OperationCancelled&) {   // it was taken away
        // If the lobby itself is being ended, this throws and no pages are opened. If only the run
        // was cancelled, it goes on to the arrival below.
        Ct().ThrowIfCancelled();
    }
    // Stands outside the try, so that an error in opening the lobby is not logged as a failed run.
    co_await EntryAsync(std::move(arrival));
}

// Going

void MetaGameplay::StartDungeon(Ref<IDungeonModel> dungeon) {
    // The pages and the music of the lobby end before the run is built.
    Leave();
    _energyService.OnStartDungeon();
    Forget(ReturnFrom(DungeonGameplay::Start(Navigation(), std::move(dungeon))), "a run");
}

void MetaGameplay::StartEndlessBattle() {
    Leave();
    Forget(ReturnFrom(engine::Build<EndlessDungeonGameplay>(Navigation(), {})->Entry()), "an endless battle");
}

void MetaGameplay::Leave() {
    _music.Cancel();
    _stay.Cancel();   // nothing greets a player who has gone
    if (_debugRows) _debugRows->Dispose();
    _ui->Deinitialize();
}

void MetaGameplay::PlayMusic() {
    _music.Cancel();
    // Made from the token of the visit, so that the music ends with it, yet can be stopped alone,
    // as ShowComics does.
    _music = CancellationSource(_stay.Token());
    _audio.Play(kLobbyMusic, _music.Token());
}

// Staying

void MetaGameplay::SwitchScreen(MetaScreenType tab, TabFocus focus) {
    Forget(SwitchScreenAsync(tab, std::move(focus)), "the way to another tab");
}

Task<> MetaGameplay::SwitchScreenAsync(MetaScreenType tab, TabFocus focus) {
    // The tab that is open may refuse, for the player or because there is nowhere to go; then
    // nothing changes.
    if (!co_await _ui->CanFocus(tab, focus)) co_return;
    co_await _ui->FocusAsync(tab, std::move(focus));
    // FocusAsync returns normally even when its slide was cancelled. After Deinitialize the tab
    // bar is null as well, and the next line would reach through it.
    if (!_ui->PlayerStats()) co_return;   // the lobby was left meanwhile
    _ui->ButtonNavigation().Select(tab);
    ScreenSwitched.Raise();
}

bool MetaGameplay::PlayerStatsInteractable() const { return _ui->PlayerStats() && _ui->PlayerStats()->Interactable(); }
void MetaGameplay::SetPlayerStatsInteractable(bool interactable) {
    if (auto* stats = _ui->PlayerStats()) stats->SetInteractable(interactable);
}

Task<> MetaGameplay::ShowEndlessDungeonScreen() { return _ui->TryShowEndlessDungeonScreen(); }

bool MetaGameplay::HasDungeonComics(std::string_view dungeonId) const {
    return _comicsService.TryGetComicsByDungeonId(dungeonId) != nullptr;
}

Task<> MetaGameplay::TryShowComicsByDungeonId(std::string dungeonId, bool afterDungeonComplete) {
    const ComicsModel* comics = _comicsService.TryGetComicsByDungeonId(dungeonId);
    // After a dungeon a comic comes only if it is meant for that moment and has not been watched.
    // With afterDungeonComplete false, a watched one plays again.
    if (!comics || (afterDungeonComplete && (!comics->TriggerAfterPassing || comics->IsWatched))) co_return;
    co_await ShowComics(comics->Id);
}

Task<> MetaGameplay::ShowComics(std::string id) {
    _music.Cancel();
    co_await ComicsUtils::ShowComics(Navigation(), std::move(id), _stay.Token());
    PlayMusic();
}

}   // namespace meta
