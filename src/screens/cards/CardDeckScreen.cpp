/*
 * Runs the deck tab: it links the library, the slots and the popup to an interactor that holds the
 * deck. Show draws a passive page, Focus binds gestures and subscriptions, TryUnFocus asks about
 * an unsaved deck, and UnFocus takes the bindings away. Gestures change the interactor, whose
 * SlotsChanged event then redraws the slots and the cards. The lesson methods block input, free
 * one card at a time and wait on an optional completion source that the ordinary gesture code
 * completes.
 */
#include "screens/cards/CardDeckScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"
#include "looks/DragArrowController.h"
#include "looks/MessageController.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "platform/localization/Localization.h"
#include "platform/services/Analytics.h"
#include "rules/CardType.h"
#include "screens/cards/CardDeckInfoPopup.h"

namespace screens {

namespace {

using meta::kTutorialCardAdd, meta::kTutorialCardRemove;

// Order given to the deck's or the library's canvas while a hint lifts it above the dark.
constexpr int kOverTheVeil = 201;

// Lets the gesture code report without knowing whether a lesson runs: an empty optional is passed
// over, and a second report of the same step has no effect.
void Complete(std::optional<base::CompletionSource<>>& wait) {
    if (wait) wait->TrySetResult();
}

}   // namespace

CardDeckScreenPresenter::CardDeckScreenPresenter(CardDeckScreenInteractor& interactor,
                                                 meta::IPlayerCardsService& playerCards,
                                                 const meta::IScreenInfoService& screenInfo,
                                                 meta::IMetaGameplay& gameplay, meta::ICurrencyService& currency,
                                                 platform::Localization& texts, platform::IAnalytics& analytics,
                                                 platform::Audio& audio, platform::UserInterface& ui)
    : _interactor(interactor),
      _playerCards(playerCards),
      _screenInfo(screenInfo),
      _gameplay(gameplay),
      _currency(currency),
      _texts(texts),
      _analytics(analytics),
      _audio(audio),
      _ui(ui),
      _filterGate(GateOf(&CardDeckScreen::Filters)),
      _sortGate(GateOf(&CardDeckScreen::Sorts)) {}

/// Takes a panel and its button away while it is used. The lesson may give it back after the lobby has ended.
template <class T>
Ref<engine::UsingSyncGate> CardDeckScreenPresenter::GateOf(platform::Handle<T> CardDeckScreen::*panel) {
    // The pointer to member is resolved when the gate is used, so the gates can be made in the
    // constructor, before there is a view. The weak reference and HasView make a late release do
    // nothing.
    const auto setActive = [self = WeakRef<CardDeckScreenPresenter>(this), panel](bool active) {
        return [self, panel, active] {
            if (self && self.Get()->HasView()) (self.Get()->View().*panel)->SetActive(active);
        };
    };
    // The first action runs when the gate is taken and hides the panel, the second when it is
    // given back and shows it.
    return New<engine::UsingSyncGate>(setActive(false), setActive(true));
}

void CardDeckScreenPresenter::Show() {
    ShowUnopened();
    // Emptied first, so that showing the page again does not leave two handlers for one choice.
    _whileShown.clear();
    _whileShown.push_back(View().Sorts->Chosen.Subscribe([this](CardsSortMode mode) {
        _interactor.Sort(mode);
        ShowLibrary(true);
    }));
    _whileShown.push_back(View().Filters->Toggled.Subscribe([this](CardsFilterMode filter) {
        _interactor.HandleFilterAndApply(filter);
        ShowLibrary(true);
    }));
    engine::OnClickForeach(
        *View().InfoButton, [this] { ShowInfoScreen(false); }, VisibilityCt());
    engine::OnClickForeach(
        *View().DecksButton, [this] { meta::DecksEditorScreen.Open(Context(), VisibilityCt()); }, VisibilityCt());
}

// With checkOpening the info opens only if this page has not been opened before; the info button
// passes false and gets it each time.
void CardDeckScreenPresenter::ShowInfoScreen(bool checkOpening) {
    constexpr auto kPage = meta::ScreenType::CardDeckScreen;
    if (!checkOpening || !_screenInfo.ScreenWasOpen(kPage)) meta::InfoScreen.Open(Context(), VisibilityCt(), kPage);
}

/// It slides past on the way to other tabs before it has been opened. New cards wait: they are greeted only once.
void CardDeckScreenPresenter::ShowUnopened() {
    _interactor.Read(View().DefaultCardsSortMode);
    // Works on a list of its own, so leaving out the new cards does not take them from the
    // interactor.
    auto cards = _interactor.CardsInLibrary();
    std::erase_if(cards, [](const auto& card) { return card->Model().IsNew(); });
    View().Library->Show(std::move(cards), true);
    View().Sorts->SetMode(_interactor.CurrentSortMode());
    View().Filters->SetFilters(_interactor.ActiveFilters());
    View().CurrentDeckName->SetText(_interactor.DeckName());
    UpdateSlots();
}

// ---- The tab

Task<> CardDeckScreenPresenter::Focus(meta::TabFocus) {
    // Comes before the bindings and the drawing, which all read the deck and the library from the
    // interactor.
    _interactor.Initialize(View().DefaultCardsSortMode);
    for (int i = 0; i < int(View().Slots.size()); ++i) BindSlot(i);
    // Binding once is enough: the answers ask the controller for its card at the moment of the
    // gesture, so sorting or filtering later needs no new binding.
    for (const auto& card : View().Library->Cards()) BindCard(*card);
    View().NotEnoughCardMessage->SetActive(false);

    const auto rebuild = [this] {   // the page stays
        _interactor.SortByCurrentMode();
        ShowLibrary(false);
    };
    // Subscriptions of an earlier focus go first, or one change would be handled twice.
    _whileFocused.clear();
    _whileFocused.push_back(_interactor.SlotsChanged.Subscribe([this] { UpdateSlots(); }));
    _whileFocused.push_back(
        _interactor.DeckChanged.Subscribe([this] { View().CurrentDeckName->SetText(_interactor.DeckName()); }));
    _whileFocused.push_back(_texts.Changed.Subscribe(rebuild));
    _whileFocused.push_back(_playerCards.UpgradeCardEvent().Subscribe(rebuild));
    // Torches can be bought here, too, and a special card tells its price while that is too high.
    _whileFocused.push_back(_currency.EventCurrencyChanged().Subscribe(
        [this](const meta::CurrencyChangeParams&) { View().Library->UpdateAllControllers(); }));

    View().CurrentDeckName->SetText(_interactor.DeckName());
    ShowLibrary(true);
    UpdateSlots();
    // Set once everything is bound, for UnFocus and TryUnFocus to tell whether there is something
    // to undo.
    _isFocused = true;
    return Task<>::Done();
}

void CardDeckScreenPresenter::UnFocus() {
    // Clears the flag and tests its old value in one step, so a second call, or one without Focus
    // before it, does nothing.
    if (!std::exchange(_isFocused, false)) return;
    // Goes before the rest is taken down, so that no event redraws a page that is half released.
    // The interactor is disposed last for the same reason.
    _whileFocused.clear();
    View().Sorts->Hide();
    View().Filters->Hide();
    View().Library->Release();
    for (const auto& card : View().Library->Cards()) card->Gestures().Dispose();
    for (const auto& slot : View().Slots) slot->Gestures().Dispose();
    _interactor.Dispose();
}

/// A deck that is not full cannot be stored. The player may leave without his changes if the stored one is.
Task<bool> CardDeckScreenPresenter::TryUnFocus() {
    // An unfocused page has nothing to save, and a deck that was saved needs no question. Only a
    // failed save goes on to the message.
    if (!_isFocused || _interactor.TrySaveDeck()) co_return true;
    const bool canLeave = _interactor.DeckFull();
    View().NotEnoughCardMessage->SetActive(true);
    View().CanLeaveMessage->SetActive(canLeave);
    View().NotFullDeckMessage->SetActive(!canLeave);
    View().CancelChangesButton->SetInteractable(canLeave);
    // Waits for whichever button comes first. Index 0 below is the cancel button, as it is the
    // first argument.
    const auto answer = co_await FirstOf(View().CancelChangesButton->Clicks().NextAsync(VisibilityCt()),
                                         View().ContinueChangesButton->Clicks().NextAsync(VisibilityCt()));
    View().NotEnoughCardMessage->SetActive(false);
    const bool isCancelled = answer.Index == 0;
    // Leaving needs both the cancel button and a deck that allowed it when the message opened; to
    // continue editing gives false.
    co_return isCancelled&& canLeave;
}

// True goes with a new order, a filter or a fresh focus; false keeps the player's place after an
// upgrade or a change of language.
void CardDeckScreenPresenter::ShowLibrary(bool resetTier) {
    View().Library->Show(_interactor.CardsInLibrary(), resetTier);
    View().Sorts->SetMode(_interactor.CurrentSortMode());
    View().Filters->SetFilters(_interactor.ActiveFilters());
}

void CardDeckScreenPresenter::UpdateSlots() {
    const auto& cards = _interactor.DeckSlots();
    // Runs over the interactor's slots, so the view must have at least as many.
    for (std::size_t i = 0; i < cards.size(); ++i) View().Slots[i]->SetCard(cards[i].Get());
    // With 7 of 8 slots filled it reads 7/8, the second part smaller and muted.
    View().CardCountText->SetText(std::to_string(_interactor.FillSlotsCount()) + "<color=mute><size=70%>/" +
                                  std::to_string(cards.size()) + "</size></color>");
    View().Areas->IsDeckFull = !_interactor.HasEmptySlot();
    // The library cards show their copies and the in-deck mark, which change with every slot, so
    // they are redrawn too.
    View().Library->UpdateAllControllers();
}

// ---- Cards under the finger

void CardDeckScreenPresenter::BindCard(CardController& card) {
    // Gives the gestures of one library card their meaning. The answers keep a reference to the
    // controller and are let go in UnFocus.
    CardDragController::Answers answers;
    answers.CanPickUp = [&card] {
        // A hidden controller has no card, so that is tested before the model is read. A card that
        // reached its limit in the deck stays where it is.
        return card.Card() && card.Card()->Model().IsInPlayerLibrary() && !card.Card()->CardLimitReach();
    };
    answers.PickUp = [this, &card](platform::SceneObject& copy) {
        _audio.Play(card.CardUpEvent);
        copy.Find("Face/Note")->SetActive(true);   // a new card hides it below words of its own
    };
    answers.Drop = [this, &card](DropPlace place) {
        _audio.Play(card.CardDownEvent);
        // Dropped anywhere else, nothing has to be undone: lifting a library card moves a copy and
        // leaves the deck alone.
        if (place == DropPlace::Deck) AddCard(card.Card());
    };
    // Takes its own copy of CanPickUp, since answers is moved away at the end of this method.
    answers.DoubleTap = [this, &card, canAdd = answers.CanPickUp] {
        if (!canAdd() || !_interactor.HasEmptySlot()) return;
        _audio.Play(card.CardDownEvent);
        AddCard(card.Card());
    };
    answers.Tap = [this, &card] {
        if (!card.Card()) return;
        // Comes before the popup, so the card's glow and shake have ended when it opens.
        card.SetSeen();
        ForgetCosmetic(ShowInfo(card.Card()), "a card's popup");
    };
    card.Gestures().Start(std::move(answers), *View().Areas);
}

/// A card leaves its slot as soon as it is lifted. Dropped on the deck it goes back among its like.
void CardDeckScreenPresenter::BindSlot(int index) {
    DeckSlotController& slot = *View().Slots[index];
    // Reads the slot at each call and returns a copy of the Ref, so the card can outlive the
    // clearing of its slot.
    const auto cardHere = [this, index] { return _interactor.DeckSlots()[index]; };
    // Shared by PickUp and Drop, which are separate closures: the slot is already empty when the
    // card is dropped, so the card has to wait here.
    const auto lifted = std::make_shared<Ref<CardInLibrary>>();

    CardDragController::Answers answers;
    answers.CanPickUp = [cardHere] { return bool(cardHere()); };
    answers.PickUp = [this, index, cardHere, lifted, &slot](platform::SceneObject&) {
        _audio.Play(slot.CardUpEvent);
        *lifted = cardHere();
        // The card is in lifted by now; after this line the slot can no longer tell which it was.
        _interactor.ClearSlot(index);
    };
    answers.Drop = [this, lifted, &slot](DropPlace place) {
        // Takes the card out and leaves lifted empty, so it is not held after the drop.
        const auto card = std::exchange(*lifted, {});
        // Outside the known places the card stays removed. Nothing is saved here; that is tried
        // when a card is added or the tab is left.
        if (place == DropPlace::Elsewhere) {
            _audio.Play(slot.CardRemoveEvent);
            Complete(_cardRemoved);
        } else {
            _audio.Play(slot.CardDownEvent);
            _interactor.TryAddCardToEmptySlot(card);
        }
    };
    // The same removal without a drag, so it reports to the lesson in the same way.
    answers.DoubleTap = [this, index, cardHere, &slot] {
        if (!cardHere()) return;
        _interactor.ClearSlot(index);
        _audio.Play(slot.CardRemoveEvent);
        Complete(_cardRemoved);
    };
    answers.Tap = [this, cardHere] {
        if (cardHere()) ForgetCosmetic(ShowInfo(cardHere()), "a card's popup");
    };
    slot.Gestures().Start(std::move(answers), *View().Areas);
}

void CardDeckScreenPresenter::AddCardToSlot(const CardController& card) {
    if (card.Card()) AddCard(card.Card());
}

// Library cards come into the deck through here, by drop, double tap or AddCardToSlot. A refused
// card changes nothing and does not complete the lesson's step.
void CardDeckScreenPresenter::AddCard(const Ref<CardInLibrary>& card) {
    if (!_interactor.TryAddCardToEmptySlot(card)) return;
    // The result is left aside: a deck that is still short cannot be stored yet, and TryUnFocus
    // tries again.
    _interactor.TrySaveDeck();
    Complete(_cardAdded);
}

/// The stats bar waits while the popup is open, and gets back whatever it was before, however the popup ends. Two cards
/// that were tapped at once are one popup.
Task<> CardDeckScreenPresenter::ShowInfo(Ref<CardInLibrary> card) {
    if (!View().Areas->DragParent().Children().empty()) co_return;   // he has taken up a card since he tapped
    // The flag is taken before the popup is built, so a second tap in the meantime finds it set
    // and leaves.
    if (std::exchange(_isInfoShown, true)) co_return;
    const bool wasInteractable = _gameplay.PlayerStatsInteractable();
    _gameplay.SetPlayerStatsInteractable(false);
    // Awaited twice: EndAsync waits for the end so that the flag and the stats bar are restored,
    // and the last await passes a failure or cancellation on to the caller.
    const Task<> popup = OpenInfo(std::move(card));
    co_await popup.EndAsync();
    _isInfoShown = false;
    _gameplay.SetPlayerStatsInteractable(wasInteractable);
    co_await popup;
}

Task<> CardDeckScreenPresenter::OpenInfo(Ref<CardInLibrary> card) {
    const auto popup =
        engine::Entry<meta::IUpgradeCardPopup>(*CardDeckInfoPopup.Build(Context(), VisibilityCt(), std::move(card)));
    // Hands the open popup to WaitOpenUpgradePopup before waiting for its exit, since the lesson
    // has to work with it while it is open.
    if (_popupOpened) _popupOpened->TrySetResult(popup);
    co_await engine::WaitExitAsync(popup);
}

// ---- The lesson

void CardDeckScreenPresenter::SetInputBlocked(bool blocked) {
    View().Library->SetBlocked(blocked);
    for (const auto& slot : View().Slots) slot->Gestures().SetBlockInput(blocked);
    View().InfoButton->Owner().SetActive(!blocked);
    View().DecksButton->SetInteractable(!blocked);   // another deck would not have the lesson's cards
}

void CardDeckScreenPresenter::ShowDeckHint() {
    // HideDeckHint does not undo this: input stays blocked through the following steps until
    // FinishTutorial.
    SetInputBlocked(true);
    View().Back->SetActive(true);
    View().TopCanvas->SetOrder(kOverTheVeil);
    View().TopArrow->SetActive(true);
}
void CardDeckScreenPresenter::HideDeckHint() {
    View().Back->SetActive(false);
    View().TopCanvas->DropOrder();
    View().TopArrow->SetActive(false);
}
// Lifts the library instead of the deck and relies on the input having been blocked already.
void CardDeckScreenPresenter::ShowCardsHint() {
    View().Back->SetActive(true);
    View().BottomCanvas->SetOrder(kOverTheVeil);
    View().BottomArrow->SetActive(true);
}
void CardDeckScreenPresenter::HideCardsHint() {
    View().Back->SetActive(false);
    View().BottomCanvas->DropOrder();
    View().BottomArrow->SetActive(false);
}

// Looks the card up at each call instead of keeping a pointer. A missing card throws, as the
// lesson would otherwise wait for a gesture that cannot come.
CardController& CardDeckScreenPresenter::NewCard() {
    CardController* card =
        View().Library->FindCard([](const CardInLibrary& one) { return one.Type() == kTutorialCardAdd; });
    if (!card) throw std::runtime_error("The library does not have the card that the lesson is about");
    return *card;
}
void CardDeckScreenPresenter::ShowNewCardHint() { NewCard().ShowFocusHint(true); }
void CardDeckScreenPresenter::HideNewCardHint() { NewCard().ShowFocusHint(false); }

void CardDeckScreenPresenter::ShowTutorialMessage(std::string id) {
    if (id == "NeedDragToFreeSlot") _analytics.LogEvent("tutorial_meta_deck_management_43");
    View().MessageController->Show(id);
}
// Not a coroutine: the library is blocked as soon as this is called, and the message's own task is
// returned. It does not lift the block afterwards.
Task<> CardDeckScreenPresenter::ShowTutorialMessageWithWaitClick(std::string id) {
    if (id == "AboutDeck") _analytics.LogEvent("tutorial_meta_deck_42");
    View().Library->SetBlocked(true);   // the message takes each tap, so no new card may ask for one
    return View().MessageController->ShowUntilClick(std::move(id), VisibilityCt());
}
void CardDeckScreenPresenter::HideTutorialMessage() { View().MessageController->Hide(); }

/// Its middle, in the space of the arrow.
glm::vec2 CardDeckScreenPresenter::PointOf(const platform::SceneObject& object) const {
    _ui.Arrange();   // the page may just have been turned
    const glm::vec3 middle(object.Rect()->Area().Middle(), 0);
    return View().Viewport->Place().PointToLocal(object.Place().PointToWorld(middle));
}

/// Keeps to them while the window changes its size.
Subscription CardDeckScreenPresenter::ShowDragArrow(const platform::SceneObject& from,
                                                    const platform::SceneObject& to) {
    // Keeps references to both objects, so the subscription has to be dropped before either of
    // them goes. Callers hold it in a local for as long as they wait.
    const auto show = [&from, &to, this] { View().DragCardArrow->Show(PointOf(from), PointOf(to)); };
    show();
    return _ui.Resized.Subscribe(show);
}

Task<> CardDeckScreenPresenter::WaitForSlotEmpty() {
    const auto& cards = _interactor.DeckSlots();
    std::vector<Ref<DeckSlotController>> fitting;   // any of them will do, not only the one with the arrow
    for (std::size_t i = 0; i < cards.size(); ++i)
        if (cards[i] && cards[i]->Type() == kTutorialCardRemove) fitting.emplace_back(View().Slots[i].Get());
    if (fitting.empty()) throw std::runtime_error("The deck does not have the card that the lesson is about");
    // Frees and marks the fitting slots, or blocks and unmarks them, so both states stay in step.
    const auto mark = [&fitting](bool on) {
        for (const auto& slot : fitting) {
            slot->Gestures().BlockDrag = !on;
            slot->ShowHint(on);
        }
    };
    // Made before the slots are freed, so a quick removal cannot slip by unseen.
    const base::CompletionSource<> removed = _cardRemoved.emplace();
    mark(true);
    // The arrow starts at the last fitting slot and, by this local, follows the window's size
    // until the wait is over.
    const Subscription arrow = ShowDragArrow(fitting.back()->Owner(), *View().LibraryRect);
    // Completed in BindSlot, when a slot's card is dropped elsewhere or double-tapped.
    co_await removed.WaitAsync(VisibilityCt());
    mark(false);
    View().DragCardArrow->Hide();
    _cardRemoved.reset();
}

// The counterpart of WaitForSlotEmpty: frees the lesson's card and waits until AddCard reports
// that the interactor took it.
Task<> CardDeckScreenPresenter::WaitForCardAddToSlot() {
    CardController& card = NewCard();
    const base::CompletionSource<> added = _cardAdded.emplace();
    card.Gestures().BlockDrag = false;
    card.ShowHint(true);
    // The arrow points at the last slot, but a drop anywhere on the deck will do, as the card asks
    // for any empty slot.
    const Subscription arrow = ShowDragArrow(card.Owner(), View().Slots.back()->Owner());
    co_await added.WaitAsync(VisibilityCt());
    card.Gestures().BlockDrag = true;
    card.ShowHint(false);
    View().DragCardArrow->Hide();
    _cardAdded.reset();
}

/// Better a card that he can pay for now: the lesson waits until it is upgraded.
Task<Ref<meta::IUpgradeCardPopup>> CardDeckScreenPresenter::WaitOpenUpgradePopup() {
    const auto canUpgrade = [](const CardInLibrary& card) {
        const auto& model = card.Model();   // special cards need no copies, not even the first one
        return model.IsInPlayerLibrary() && model.UpgradeInfo().CanUpgrade() && !model.LevelLimitReached();
    };
    // First looks for a card whose price is covered: with 100 in hand, one for 50 is preferred to
    // one for 200 that stands before it.
    CardController* card = View().Library->FindCard([&](const CardInLibrary& one) {
        const auto info = one.Model().UpgradeInfo();
        return canUpgrade(one) && _currency.CanPay(info.CurrencyType, info.Price);
    });
    // Second choice without regard to money; the popup then leads the player to the shop.
    if (!card) card = View().Library->FindCard(canUpgrade);
    if (!card) throw std::runtime_error("Not found upgradable cards");
    card->ShowHint(true);
    card->ShowUpgradeArrow(true);
    // Lets this one card be tapped; its Tap answer opens the popup through ShowInfo and OpenInfo.
    card->Gestures().BlockClick = false;
    const base::CompletionSource<Ref<meta::IUpgradeCardPopup>> opened = _popupOpened.emplace();
    // Returns while the popup is still open, so the caller can go on to wait for the upgrade in
    // it.
    const auto popup = co_await opened.WaitAsync(VisibilityCt());
    card->ShowHint(false);
    card->ShowUpgradeArrow(false);
    card->Gestures().BlockClick = true;
    _popupOpened.reset();
    co_return popup;
}

void CardDeckScreenPresenter::SetActiveTierButtons(bool active) { View().Library->SetActiveTierButtons(active); }
// Ends the block that ShowDeckHint began and brings the info and decks buttons back into use.
void CardDeckScreenPresenter::FinishTutorial() { SetInputBlocked(false); }

}   // namespace screens
