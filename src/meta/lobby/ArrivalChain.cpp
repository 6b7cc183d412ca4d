/*
 * Plays what greets the player in the lobby as a row of awaited steps, so that one thing is on the
 * screen at a time. Play sets the order and keeps the token in `_ct` for the steps. Navigation
 * input is off from the start until the lessons are over, and stays off if a lesson has led into a
 * battle, which `_hasLeft` tells. After that come the deck, the promotion, and either advice or
 * the day's reward with the offers; last, Play stays to watch for save notices.
 */
#include "meta/lobby/ArrivalChain.h"

#include "engine/precedents/PrecedentUtils.h"
#include "engine/ui/InteractableGates.h"
#include "meta/cards/Collection.h"
#include "meta/endless/UncompletedEndlessBattleHandler.h"
#include "meta/lobby/MetaGameplay.h"
#include "meta/lobby/MetaTutorials.h"
#include "meta/lobby/MetaUiNavigation.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Player.h"
#include "meta/player/SaveNotices.h"
#include "meta/shop/DailyReward.h"
#include "meta/shop/Offers.h"
#include "meta/shop/Screens.h"
#include "meta/worlds/DialogNavigation.h"
#include "platform/services/Analytics.h"
#include "rules/turns/PlayStep.h"

namespace meta {
namespace {

constexpr int kLossesBeforeAdvice = 2;

/// The first pass of the last dungeon of all.
bool EndsTheGame(const DungeonResult& run) {
    // The dungeon is dereferenced before anything is tested, so a result must carry one.
    const auto& world = run.Dungeon->World();
    return run.FirstPassed && world.Def().Id == "World3" && world.Dungeons().back() == run.Dungeon;
}

}   // namespace

ArrivalChain::ArrivalChain(MetaGameplay& lobby, MetaUiNavigation& ui, Ref<MetaTutorials> tutorials,
                           engine::IPrecedentNavigation& navigation, DialogNavigation& dialogs,
                           ITutorialService& tutorialService, IUniverseService& universeService,
                           IDungeonProgressService& dungeonProgressService, IDeckMetaService& deckMetaService,
                           IOfferMetaService& offerMetaService, IDailyRewardService& dailyRewardService,
                           IEndlessDungeonService& endlessDungeonService,
                           UncompletedEndlessBattleHandler& uncompletedBattle, SaveNotices& saveNotices,
                           platform::IAnalytics& analytics, engine::IUiInteractableGate& gate)
    : _lobby(lobby),
      _ui(ui),
      _tutorials(std::move(tutorials)),
      _navigation(navigation),
      _dialogs(dialogs),
      _tutorialService(tutorialService),
      _universeService(universeService),
      _dungeonProgressService(dungeonProgressService),
      _deckMetaService(deckMetaService),
      _offerMetaService(offerMetaService),
      _dailyRewardService(dailyRewardService),
      _endlessDungeonService(endlessDungeonService),
      _uncompletedBattle(uncompletedBattle),
      _saveNotices(saveNotices),
      _analytics(analytics),
      _gate(gate) {}

// Wraps a step for PlayStep, with the chain's token and a name that says what was being shown. The
// callers here drop the bool, so the chain goes on whether or not the step came through.
Task<bool> ArrivalChain::Step(std::function<Task<>()> step, std::string what) {
    return battle::PlayStep(std::move(step), _ct, std::move(what));
}

Task<> ArrivalChain::Play(Arrival arrival, CancellationToken ct) {
    // Must be set before the first step, because the lambdas below and Step itself read the
    // member, not the parameter.
    _ct = std::move(ct);
    _ui.ButtonNavigation().DisableInput();
    {
        const engine::ScopedUse still(_gate.Use());   // what a first tap opened would stand below what greets him
        co_await _ui.WaitSeen(_ct);                   // a popup would stand before the dark, not before the lobby
    }
    // The gate was released at the end of the block above, so the steps run without it. Capturing
    // `arrival` by reference holds, as it lives in this coroutine's frame and the step is awaited
    // here.
    co_await Step([&] { return ShowResult(arrival); }, "the result of what the player comes from");
    _uncompletedBattle.Handle();

    co_await Step([this] { return TryShowTutorialBeforeStory(); }, "the lobby's first lesson");
    co_await Step([this] { return TryShowStoryAfterDungeon(); }, "the story after a dungeon");
    co_await Step([this] { return TryShowTutorialAfterStory(); }, "the lobby's lessons");
    // The player is in a battle now: input stays disabled, and neither offers nor notices follow
    // him there.
    if (_hasLeft) co_return;

    _ui.ButtonNavigation().EnableInput();
    _lobby.SetPlayerStatsInteractable(true);
    // After an endless battle ShowResult has already tried to bring up the tower's screen; a
    // switch to the deck would lead away from it.
    if (!std::holds_alternative<EndlessBattleResult>(arrival)) {
        OpenDeckIfEmpty();
        // Exactly one: with 0 or 2 packs bought nothing is shown. Nothing is marked here, so the
        // promotion comes again for as long as the count stays at 1.
        if (_offerMetaService.PacksPurchasedCount() == 1) {
            co_await Step([this] { return CardPackPromotionScreen.AskAsync(_navigation, _ct); }, "a promotion");
        }
    }
    co_await ShowAdviceOrOffers(std::holds_alternative<DungeonResult>(arrival));
    co_await _saveNotices.WatchAsync(_navigation, _ct);
}

Task<> ArrivalChain::ShowResult(const Arrival& arrival) {
    if (std::holds_alternative<UpdateParams>(arrival)) {
        _ui.ButtonNavigation().EnableInput();   // the news have a way into the shop
        co_await UpdatePopup.AskAsync(_navigation, _ct);
    } else if (const auto* battle = std::get_if<EndlessBattleResult>(&arrival)) {
        co_await _endlessDungeonService.ShowResult(*battle, _navigation, _ct);
        co_await _ui.TryShowEndlessDungeonScreen();
    } else if (const auto* run = std::get_if<DungeonResult>(&arrival); run && EndsTheGame(*run)) {
        co_await CompleteScreen.AskAsync(_navigation, _ct);
    }
}

Task<> ArrivalChain::TryShowTutorialBeforeStory() {
    if (!_tutorialService.IsSet(TutorialFlag::DungeonTutorialPassed)) {
        // Waits until the message has gone, so the event is logged after it was shown and not when
        // it opens.
        co_await engine::WaitExitAsync(_ui.ShowTutorialMessage("YouNeedClearFirstDungeon", _ct));
        _analytics.LogEvent("tutorial_entered_dungeon_32");
    }
    co_await _tutorials->TryShowClearNextDungeonsMessageAsync(_ct);
}

Task<> ArrivalChain::TryShowStoryAfterDungeon() {
    const auto* last = _universeService.LastPassedDungeon();
    if (!last) co_return;
    // A copy, so that both awaits below work with the same id, whatever becomes of `last` while
    // they wait.
    const std::string id = last->Def().Id;
    co_await _lobby.TryShowComicsByDungeonId(id, true);
    co_await _dialogs.ShowDialogByDungeonId(id, _ct, true);
}

Task<> ArrivalChain::TryShowTutorialAfterStory() {
    try {
        co_await _tutorials->TryShowTutorialAfterStory(_ct);
    } catch (const LeftCurrentGameplayException&) {
        _hasLeft = true;
    }
}

void ArrivalChain::OpenDeckIfEmpty() {
    if (!_deckMetaService.CurrentDeck().HasCards()) _lobby.SwitchScreen(MetaScreenType::Deck, {});
}

Task<> ArrivalChain::ShowAdviceOrOffers(bool fromDungeon) {
    auto& progress = _dungeonProgressService;
    // With the limit of 2, a player who comes from a dungeon with 1 loss gets the reward and the
    // offers; with 2 or more he gets the advice instead, unless it was shown already.
    if (fromDungeon && progress.NumberOfLosses >= kLossesBeforeAdvice && !progress.LossPopupShown) {
        co_await Step([this] { return ChangeDeckPopup.AskAsync(_navigation, _ct); }, "advice after lost runs");
        // Set after the step whatever its outcome, so advice that could not be shown is not tried
        // again while the flag stands.
        progress.LossPopupShown = true;
        co_return;
    }
    co_await Step([this] { return TryOpenDailyRewardScreen(); }, "the day's reward");
    _ui.TryOpenOffers();
}

Task<> ArrivalChain::TryOpenDailyRewardScreen() {
    if (_dailyRewardService.NeedGetReward()) co_await _ui.ShowDailyRewardScreenWaitHideAsync(_ct);
}

}   // namespace meta
