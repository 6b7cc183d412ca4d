/*
 * Answers what a battle asks of its screen: requests to show something do nothing or return a
 * finished task, and questions get a fixed or supplied answer. Its only state is the resurrection
 * callback and four gates. The gates are real objects, made with the screen and handed out by
 * reference, so the code that uses them runs its normal course.
 */
#pragma once
#include <functional>

#include "base/UsingSyncGate.h"
#include "rules/view/IBattleScreen.h"
#include "rules/view/INotificationView.h"

namespace battle {

/// The HUD of a battle without a picture, its toasts and its popups. Nobody looks, so everything has been shown at
/// once.
class StillScreen : public virtual IBattleScreen,
                    public virtual IBattleScreenHints,
                    public virtual INotificationView,
                    public virtual IBattleUiNavigation,
                    public virtual IAbilityConfirmPresenter {
public:
    /// What the player answers when the hero has died. He declines unless a test says otherwise.
    std::function<ResurrectionAnswer()> Resurrection = [] { return ResurrectionAnswer{}; };

    // The four accessors return four separate objects, so using one gate leaves the others as they
    // are.
    IUsingSyncGate& TurnGate() override { return *_turn; }
    IUsingSyncGate& HandGate() override { return *_hand; }
    IUsingSyncGate& DescriptionGate() override { return *_description; }
    IUsingSyncGate& ShowingTurnEffectGate() override { return *_turnEffect; }
    void SetButtonEnable(bool) override {}
    Task<> TurnStartAsync() override { return Task<>::Done(); }
    Task<> FirstTurnStartAsync() override { return Task<>::Done(); }
    Task<> TurnEndAsync() override { return Task<>::Done(); }
    Task<> ShowDeckAnimationAsync(CancellationToken) override { return Task<>::Done(); }
    Task<> TakeHandAsync(CancellationToken) override { return Task<>::Done(); }
    Task<> DropHandAsync(CancellationToken) override { return Task<>::Done(); }
    // The slot is not touched: this call does not take the card out of it.
    Task<> DropCardAsync(Ref<IHandSlot>, CancellationToken) override { return Task<>::Done(); }
    Task<> TakeNewCardAsync(Ref<IHandSlot>, CancellationToken) override { return Task<>::Done(); }
    void OnSelectedSlotChange(IHandSlot*) override {}
    // False whatever slot was selected last, since OnSelectedSlotChange keeps nothing.
    bool CurrentCardInDeck() const override { return false; }
    void UpdatePossibleAp(int) override {}
    void UpdatePossibleHp(int) override {}
    Task<> ShowDescriptionAsync(Ref<ITileMapObject>, CancellationToken) override { return Task<>::Done(); }
    void ActivateInfoButton() override {}
    void ShowHealthHint() override {}
    void HideHealthHint() override {}
    void Dispose() override {}

    void ShowArenaHighlight() override {}
    void HideArenaHighlight() override {}
    void ShowSquareArea(TilePosition, TilePosition) override {}
    void HideSquareArea() override {}
    // Completes without a click, so a script that awaits it goes straight on.
    Task<> WaitClickAreaHint() override { return Task<>::Done(); }
    void ShowCardUseHint() override {}
    void HideCardUseHint() override {}
    void ShowTileMarker(TilePosition) override {}
    void HideTileMarker() override {}
    void ShowTapHint(TilePosition) override {}
    void HideTapHint() override {}
    Ref<IDragArrowHandler> ShowCardDragHint(TilePosition tile) override;
    void HideCardDragHint() override {}
    void ShowEndTurnTutorialMarker() override {}
    void HideEndTurnTutorialMarker() override {}
    void ShowEndTurnMask() override {}
    void HideEndTurnMask() override {}
    void ShowApHint() override {}
    void HideApHint() override {}
    void ShowStatsMask() override {}
    void HideStatsMask() override {}
    void ShowHoldCardHint(CardType) override {}
    void HideHoldCardHint(CardType) override {}
    void ShowCardHighlight(CardType, bool) override {}
    void HideCardHighlight(CardType) override {}
    void ShowArcherAimArea(TilePosition) override {}
    void HideArcherAimArea() override {}
    void SetSlotHold(bool) override {}
    void ShowTurnCountMask() override {}
    void HideTurnCountMask() override {}

    Task<> ShowNotification(NotificationType, Message) override { return Task<>::Done(); }
    void TryHideNotification() override {}
    Task<> ShowActionPointChanges(int) override { return Task<>::Done(); }

    Ref<ITutorialMessage> ShowTutorialMessage(std::string_view id, CancellationToken ct) override;
    Ref<IBattleCardInfoPopup> ShowCardPopupAsync(IAbilityCard& card, CancellationToken ct) override;
    // Agrees at once, wherever the point is; false would turn down each ability that asks first.
    Task<bool> AbilityConfirmedAsync(glm::vec2, CancellationToken) override { return Task<bool>::FromResult(true); }
    // The callback runs inside this call, before there is a task, so an exception from it reaches
    // the caller directly. It is asked anew for each offer and must not be empty, or
    // std::bad_function_call is raised.
    Task<ResurrectionAnswer> OfferResurrectionAsync() override {
        return Task<ResurrectionAnswer>::FromResult(Resurrection());
    }

private:
    // Const, so a gate is never exchanged and the references handed out hold as long as the screen
    // lives.
    const Ref<UsingSyncGate> _turn = New<UsingSyncGate>(), _hand = New<UsingSyncGate>(),
                             _description = New<UsingSyncGate>(), _turnEffect = New<UsingSyncGate>();
};

}   // namespace battle
