#pragma once
#include <optional>

#include "base/UsingSyncGate.h"
#include "engine/ui/Screen.h"
#include "meta/cards/Screens.h"
#include "meta/lobby/IMetaGameplay.h"
#include "screens/cards/CardLibraryController.h"
#include "screens/cards/SortsAndFilters.h"

namespace battle {
class DragArrowController;
class MessageController;
}   // namespace battle
namespace meta {
class IScreenInfoService;
}

namespace screens {

class CardDeckScreen final : public engine::ScreenView<CardDeckScreenPresenter> {
public:
    std::vector<platform::Handle<DeckSlotController>> Slots;   // ten
    platform::Handle<CardLibraryController> Library;
    platform::Handle<DeckAreas> Areas;
    platform::Handle<SortsView> Sorts;
    platform::Handle<FiltersView> Filters;
    CardsSortMode DefaultCardsSortMode = CardsSortMode::NewCardFirst;
    platform::Handle<platform::Text> CurrentDeckName, CardCountText;
    platform::Handle<platform::Button> InfoButton, DecksButton;

    // Leaving with an empty slot
    platform::Handle<platform::SceneObject> NotEnoughCardMessage;
    platform::Handle<platform::SceneObject> CanLeaveMessage, NotFullDeckMessage;   // one of them stands in it
    platform::Handle<platform::Button> CancelChangesButton, ContinueChangesButton;

    // The lesson
    platform::Handle<battle::MessageController> MessageController;
    platform::Handle<battle::DragArrowController> DragCardArrow;
    platform::Handle<platform::SceneObject> Viewport;   // in whose space the arrow goes
    platform::Handle<platform::SceneObject> Back;       // dims what is not spoken of
    platform::Handle<platform::Canvas> TopCanvas, BottomCanvas;
    platform::Handle<platform::SceneObject> TopArrow, BottomArrow, LibraryRect;
    BOOST_DESCRIBE_CLASS(CardDeckScreen, (),
                         (Slots, Library, Areas, Sorts, Filters, DefaultCardsSortMode, CurrentDeckName, CardCountText,
                          InfoButton, DecksButton, NotEnoughCardMessage, CanLeaveMessage, NotFullDeckMessage,
                          CancelChangesButton, ContinueChangesButton, MessageController, DragCardArrow, Viewport, Back,
                          TopCanvas, BottomCanvas, TopArrow, BottomArrow, LibraryRect),
                         (), ())
};

/// The tab where the player builds his deck: ten slots above, all cards below. What he changes is stored as soon as no
/// slot is empty.
class CardDeckScreenPresenter final : public engine::Screen<CardDeckScreen>, public virtual meta::IDeckScreenPresenter {
public:
    CardDeckScreenPresenter(CardDeckScreenInteractor& interactor, meta::IPlayerCardsService& playerCards,
                            const meta::IScreenInfoService& screenInfo, meta::IMetaGameplay& gameplay,
                            meta::ICurrencyService& currency, platform::Localization& texts,
                            platform::IAnalytics& analytics, platform::Audio& audio, platform::UserInterface& ui);

    void Show();
    void Hide() { UnFocus(); }   // the lobby may end while the tab is open

    // The tab
    platform::SceneObject& UiRect() override { return View().Transform(); }
    Task<> Focus(meta::TabFocus focus) override;
    void UnFocus() override;
    Task<bool> TryUnFocus() override;

    /// What the tab is for. `checkOpening`: only for who has not read it yet.
    void ShowInfoScreen(bool checkOpening);
    /// What a drag to the deck does, for a card of the open page.
    void AddCardToSlot(const CardController& card);

    // The lesson
    engine::IUsingSyncGate& FilterGate() override { return *_filterGate; }
    engine::IUsingSyncGate& SortGate() override { return *_sortGate; }
    void ShowDeckHint() override;
    void HideDeckHint() override;
    void ShowCardsHint() override;
    void HideCardsHint() override;
    void ShowNewCardHint() override;
    void HideNewCardHint() override;
    void ShowTutorialMessage(std::string id) override;
    Task<> ShowTutorialMessageWithWaitClick(std::string id) override;
    void HideTutorialMessage() override;
    Task<> WaitForSlotEmpty() override;
    Task<> WaitForCardAddToSlot() override;
    Task<Ref<meta::IUpgradeCardPopup>> WaitOpenUpgradePopup() override;
    void SetActiveTierButtons(bool active) override;
    void FinishTutorial() override;

private:
    template <class T>
    Ref<engine::UsingSyncGate> GateOf(platform::Handle<T> CardDeckScreen::*panel);
    void BindSlot(int index);
    void BindCard(CardController& card);
    void AddCard(const Ref<CardInLibrary>& card);
    void ShowUnopened();
    void ShowLibrary(bool resetTier);
    void UpdateSlots();
    Task<> ShowInfo(Ref<CardInLibrary> card);
    Task<> OpenInfo(Ref<CardInLibrary> card);
    void SetInputBlocked(bool blocked);
    CardController& NewCard();
    glm::vec2 PointOf(const platform::SceneObject& object) const;
    Subscription ShowDragArrow(const platform::SceneObject& from, const platform::SceneObject& to);

    CardDeckScreenInteractor& _interactor;
    meta::IPlayerCardsService& _playerCards;
    const meta::IScreenInfoService& _screenInfo;
    meta::IMetaGameplay& _gameplay;
    meta::ICurrencyService& _currency;
    platform::Localization& _texts;
    platform::IAnalytics& _analytics;
    platform::Audio& _audio;
    platform::UserInterface& _ui;
    Ref<engine::UsingSyncGate> _filterGate, _sortGate;

    bool _isFocused = false, _isInfoShown = false;
    std::vector<Subscription> _whileFocused, _whileShown;
    // Only while the lesson waits for it
    std::optional<base::CompletionSource<>> _cardRemoved, _cardAdded;
    std::optional<base::CompletionSource<Ref<meta::IUpgradeCardPopup>>> _popupOpened;
};

}   // namespace screens
