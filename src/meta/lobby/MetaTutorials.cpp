/*
 * Leads the player through the lessons of the lobby, one after another. Each step shows a message
 * or a hint, then waits for a screen to report what the player did, and flags in the tutorial
 * service remember what is finished. TryShowTutorialAfterStory tries the lessons in a fixed order,
 * and an exception from one keeps the later ones from coming. The pages must be open throughout,
 * since the lessons work directly on the deck, the tab bar and the tower.
 */
#include "meta/lobby/MetaTutorials.h"

#include <algorithm>

#include "engine/precedents/PrecedentUtils.h"
#include "engine/ui/InteractableGates.h"
#include "meta/cards/Collection.h"
#include "meta/endless/Endless.h"
#include "meta/lobby/MetaGameplay.h"
#include "meta/lobby/MetaUiNavigation.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Player.h"
#include "platform/services/Analytics.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

/// A message that stands until the player has done what it says.
class OpenMessage {
public:
    explicit OpenMessage(Ref<engine::IScreen> message) : _message(std::move(message)) {}
    // Two copies would both dispose of the same message.
    OpenMessage(const OpenMessage&) = delete;
    // Closes the message on every way out of the block, also when a wait inside it is cancelled or
    // fails.
    ~OpenMessage() { _message->Dispose(); }
    Task<> WaitShown() const { return engine::WaitShowAsync(_message); }

private:
    Ref<engine::IScreen> _message;
};

// False for an empty collection too.
bool CanUpgrade(const IPlayerCardsService& cards) {
    return std::ranges::any_of(cards.AvailableCards(),
                               [](const auto& card) { return card->UpgradeInfo().CanUpgrade(); });
}

}   // namespace

Task<> MetaTutorials::ShowMessage(std::string id, CancellationToken ct) {
    co_await engine::WaitExitAsync(_ui.ShowTutorialMessage(std::move(id), std::move(ct)));
}

Task<> MetaTutorials::TryShowClearNextDungeonsMessageAsync(CancellationToken ct) {
    const std::string comics = EnumText(ComicsEnum::SkeletonsRevival);
    // The comic has no tutorial flag; its own watched state keeps it from coming twice.
    if (_universeService.IsDungeonPassed("Dungeon0.1") && !_comicsService.IsComicsWatched(comics)) {
        co_await _lobby.ShowComics(comics);
    }
    // Apart from the deck lesson, so that a player who stopped between the two still gets this
    // message at a later call.
    if (_tutorialService.IsSet(TutorialFlag::DeckTutorialPassed) &&
        !_tutorialService.IsSet(TutorialFlag::FinishMessageShown)) {
        co_await ShowMessage("ClearNextDungeons", ct);
        // Set only after the message has been read: if the wait is broken off, it comes again.
        _tutorialService.Set(TutorialFlag::FinishMessageShown);
    }
}

Task<> MetaTutorials::TryShowTutorialAfterStory(CancellationToken ct) {
    using enum TutorialFlag;
    // A lesson is due when its dungeon is passed and its flag is not yet set.
    const auto isAhead = [this](TutorialFlag flag, std::string_view dungeonId) {
        return !_tutorialService.IsSet(flag) && _universeService.IsDungeonPassed(dungeonId);
    };
    // Whoever has already changed the default deck is not taught how to.
    if (isAhead(DeckTutorialPassed, "Dungeon0.1") && !_playerCardsService.HasNotDefaultDeckChange()) {
        co_await TeachDeck(ct);
    }
    // Both messages share one flag, so breaking off at the second brings back the first as well.
    if (isAhead(PriestBecomeUndeadMessageShown, "Dungeon0.2")) {
        co_await ShowMessage("PriestBecomeUndead", ct);
        co_await ShowMessage("ReadyForNextBattle", ct);
        _tutorialService.Set(PriestBecomeUndeadMessageShown);
    }
    // The lesson ends by throwing, so the heroes below wait for a later call. The two flags of the
    // tower are not set in this class.
    if (isAhead(EndlessDungeonTutorialPassed, _endlessDungeonService.DungeonIdWhenUnlock())) {
        co_await TeachEndlessDungeon(ct);
    } else if (_tutorialService.IsSet(EndlessDungeonTutorialPassed) &&
               !_tutorialService.IsSet(EndlessDungeonRewardReceived)) {
        co_await ShowEndlessReward(ct);
    }
    if (isAhead(HeroesPreviewShown, "Dungeon0.3")) {
        co_await _ui.ShowHeroPreviewScreenWaitHideAsync(ct);
        _tutorialService.Set(HeroesPreviewShown);
    }
}

// The deck

Task<> MetaTutorials::TeachDeck(CancellationToken ct) {
    _tutorialService.StartDeckTutorial();
    co_await LeadToDeck(ct);

    auto& deck = _ui.DeckScreen();
    // Held until this method ends, by whatever way, so filters and sorting stay under the gates
    // for the whole lesson.
    const engine::ScopedUse filters(deck.FilterGate().Use()), sorts(deck.SortGate().Use());
    const Task<> lesson = TeachInDeck(ct);
    // Waits for the end without raising what went wrong, so that the deck can be put in order
    // first. The second co_await on the lesson raises it.
    co_await lesson.EndAsync();
    // Comes before the deck is touched: when the player has left, Deinitialize has let go of the
    // screen that this reference points to.
    ct.ThrowIfCancelled();
    deck.FinishTutorial();   // whatever has become of it, the deck is the player's again
    deck.SetActiveTierButtons(true);
    co_await lesson;

    {
        const engine::ScopedUse still(_gate.Use());   // the last words come before the next dungeon
        co_await _lobby.SwitchScreenAsync(MetaScreenType::World, {});
    }
    co_await TryShowClearNextDungeonsMessageAsync(ct);
    if (_socialNetwork.IsInitialized()) _socialNetwork.LogEvent("tutorial_completed");
}

Task<> MetaTutorials::TeachInDeck(CancellationToken ct) {
    auto& deck = _ui.DeckScreen();
    // TeachDeck switches them on again, also after a failure in here.
    deck.SetActiveTierButtons(false);
    co_await deck.ShowTutorialMessageWithWaitClick("AboutDeckScreen");
    deck.ShowDeckHint();
    co_await deck.ShowTutorialMessageWithWaitClick("AboutDeck");
    deck.HideDeckHint();
    deck.ShowCardsHint();
    co_await deck.ShowTutorialMessageWithWaitClick("AboutCard");
    deck.HideCardsHint();
    deck.ShowNewCardHint();
    co_await deck.ShowTutorialMessageWithWaitClick("ThisIsNewCard");
    deck.HideNewCardHint();

    // From here on the player must act, not just read: each message stays until the deck reports
    // the move.
    deck.ShowTutorialMessage("NeedFreeDeckSlot");
    co_await deck.WaitForSlotEmpty();
    deck.ShowTutorialMessage("NeedDragToFreeSlot");
    co_await deck.WaitForCardAddToSlot();
    deck.HideTutorialMessage();
    // Without a card that can be upgraded the lesson would never end.
    if (CanUpgrade(_playerCardsService)) co_await TeachUpgrade();
    // TeachUpgrade may have set it already; this covers the player who had nothing to upgrade. It
    // comes before the last message, so that quitting there does not repeat the lesson.
    _tutorialService.Set(TutorialFlag::DeckTutorialPassed);

    co_await ShowMessage("ContinueImproveYourDeck", ct);
}

Task<> MetaTutorials::LeadToDeck(CancellationToken ct) {
    CompletionSource<> switched;
    const auto onSwitched = _lobby.ScreenSwitched.Subscribe([&] {
        // Other tabs raise the event too, and the deck may raise it more than once, hence the
        // check and TrySetResult.
        if (_ui.Current() == MetaScreenType::Deck) switched.TrySetResult();   // the news may have led into the shop
    });
    const OpenMessage message(_ui.ShowTutorialMessage("DeckTutorialEntry", ct));
    auto& tabs = _ui.ButtonNavigation();
    // ShowScreens left the bar without input. It is opened for this one step and closed again once
    // the deck is reached.
    tabs.EnableInput();
    _ui.DeckTutorialButtonMarker();
    co_await switched.WaitAsync(ct);
    tabs.DisableInput();
    tabs.HideMarker();
}

Task<> MetaTutorials::TeachUpgrade() {
    auto& deck = _ui.DeckScreen();
    co_await deck.ShowTutorialMessageWithWaitClick("YouCanUpgradeCard");
    deck.ShowTutorialMessage("CardUpgradeMarker");
    const Ref<IUpgradeCardPopup> popup = co_await deck.WaitOpenUpgradePopup();
    deck.HideDeckHint();
    deck.HideTutorialMessage();
    co_await popup->WaitUntilUpgrade();
    _tutorialService.Set(TutorialFlag::DeckTutorialPassed);   // now already, in case the game ends here
    popup->ShowCloseHint();
    // The lesson goes on only when the popup is closed, so the next message does not appear over
    // it.
    co_await engine::WaitExitAsync(popup);
}

// The tower

Task<> MetaTutorials::TeachEndlessDungeon(CancellationToken ct) {
    co_await ShowMessage("DemonicBook", ct);
    {
        const OpenMessage message(_ui.ShowTutorialMessage("EndlessDungeon", ct));
        co_await message.WaitShown();
        // The message stands until the player has opened the tower himself.
        co_await _ui.WaitForOpenEndlessDungeon();
    }
    const auto tower = _ui.EndlessDungeonScreen();
    tower->ShowVictoriesHint();
    co_await ShowMessage("EndlessDungeonGoal", ct);
    tower->HideVictoriesHint();
    {
        const OpenMessage message(_ui.ShowTutorialMessage("EndlessDungeonRaid", ct));
        co_await message.WaitShown();
        co_await tower->WaitForPlay();
    }
    // Play takes the player out of the lobby. The exception unwinds the callers, so that no
    // further lesson starts over the battle.
    throw LeftCurrentGameplayException();
}

Task<> MetaTutorials::ShowEndlessReward(CancellationToken ct) {
    {
        const OpenMessage message(_ui.ShowTutorialMessage("EndlessDungeonReward", ct));   // it would cover the reward
        co_await message.WaitShown();
        // Does nothing if the tower is open already.
        co_await _ui.TryShowEndlessDungeonScreen();
        co_await _ui.EndlessDungeonScreen()->WaitForRewardTouch();
    }
    co_await _ui.EndlessDungeonScreen()->WaitForReceiveReward();
}

}   // namespace meta
