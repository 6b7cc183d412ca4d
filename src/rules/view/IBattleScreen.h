#pragma once
#include <functional>
#include <string_view>

#include <glm/vec2.hpp>

#include "base/UsingSyncGate.h"
#include "rules/Disposable.h"
#include "rules/Enums.h"
#include "rules/map/TilePosition.h"

namespace battle {

/// The HUD. Tasks end when the thing has been shown.
class IBattleScreen : public virtual IDisposable {
public:
    // Gates: what the player cannot do while somebody uses them
    virtual IUsingSyncGate& TurnGate() = 0;                // pause, new hand, end turn, info
    virtual IUsingSyncGate& HandGate() = 0;                // hold, drag and click cards, start and stop the auto battle
    virtual IUsingSyncGate& DescriptionGate() = 0;         // open descriptions
    virtual IUsingSyncGate& ShowingTurnEffectGate() = 0;   // see the enemy turn's effect

    virtual void SetButtonEnable(bool enable) = 0;   // what the first gate closes

    // The turn
    virtual Task<> TurnStartAsync() = 0;
    virtual Task<> FirstTurnStartAsync() = 0;   // is only heard and seen: no card becomes usable
    virtual Task<> TurnEndAsync() = 0;

    // The hand. A drawn card stays hidden until it is taken here.
    virtual Task<> ShowDeckAnimationAsync(CancellationToken ct) = 0;
    virtual Task<> TakeHandAsync(CancellationToken ct) = 0;
    virtual Task<> DropHandAsync(CancellationToken ct) = 0;
    virtual Task<> DropCardAsync(Ref<IHandSlot> slot, CancellationToken ct) = 0;
    virtual Task<> TakeNewCardAsync(Ref<IHandSlot> slot, CancellationToken ct) = 0;
    virtual void OnSelectedSlotChange(IHandSlot* slot) = 0;   // or none
    virtual bool CurrentCardInDeck() const = 0;               // a dragged card is still over the hand

    // Previews; 0 ends one. Health may be won or lost.
    virtual void UpdatePossibleAp(int value) = 0;
    virtual void UpdatePossibleHp(int value) = 0;

    /// Points won or lost by something other than a card.
    virtual Task<> ShowActionPointChanges(int value) = 0;

    virtual Task<> ShowDescriptionAsync(Ref<ITileMapObject> object, CancellationToken ct) = 0;
    virtual void ActivateInfoButton() = 0;
    virtual void ShowHealthHint() = 0;
    virtual void HideHealthHint() = 0;
};

/// The arrow that shows how a card is dragged. It goes its way again and again, until it is hidden.
class IDragArrowHandler : public virtual IDisposable {
public:
    /// From when the condition holds, asked in each frame, the arrow waits at its target. Disposing lets it go on.
    virtual void EnableOn(std::function<bool()> condition) = 0;
};

/// The hints of the scripted tutorials: arrows and masks over the HUD. Each `Hide` takes back its `Show`.
class IBattleScreenHints : public virtual Object {
public:
    virtual void ShowArenaHighlight() = 0;
    virtual void HideArenaHighlight() = 0;
    virtual void ShowSquareArea(TilePosition oneTile, TilePosition secondTile) = 0;
    virtual void HideSquareArea() = 0;
    virtual Task<> WaitClickAreaHint() = 0;   // the next tap on the mask
    virtual void ShowCardUseHint() = 0;
    virtual void HideCardUseHint() = 0;
    virtual void ShowTileMarker(TilePosition tile) = 0;
    virtual void HideTileMarker() = 0;
    virtual void ShowTapHint(TilePosition tile) = 0;
    virtual void HideTapHint() = 0;
    virtual Ref<IDragArrowHandler> ShowCardDragHint(TilePosition tile) = 0;
    virtual void HideCardDragHint() = 0;
    virtual void ShowEndTurnTutorialMarker() = 0;
    virtual void HideEndTurnTutorialMarker() = 0;
    virtual void ShowEndTurnMask() = 0;
    virtual void HideEndTurnMask() = 0;
    virtual void ShowApHint() = 0;
    virtual void HideApHint() = 0;
    virtual void ShowStatsMask() = 0;
    virtual void HideStatsMask() = 0;
    virtual void ShowHoldCardHint(CardType type) = 0;
    virtual void HideHoldCardHint(CardType type) = 0;
    virtual void ShowCardHighlight(CardType type, bool withBackdrop) = 0;
    virtual void HideCardHighlight(CardType type) = 0;
    virtual void ShowArcherAimArea(TilePosition tile) = 0;
    virtual void HideArcherAimArea() = 0;
    virtual void SetSlotHold(bool canBeHeld) = 0;
    virtual void ShowTurnCountMask() = 0;
    virtual void HideTurnCountMask() = 0;
};

/// The open card popup, as tutorials steer it.
class IBattleCardInfoPopup : public virtual Object {
public:
    virtual void EnableCloseButton() = 0;
    virtual void DisableCloseButton() = 0;
    virtual void ShowApHint() = 0;
    virtual void HideApHint() = 0;
    virtual void ShowDamageHint() = 0;
    virtual void HideDamageHint() = 0;
    virtual void HideSelf() = 0;
    virtual Task<> Closed() = 0;
};

struct ResurrectionAnswer {
    bool Success = false;
    bool ForHard = false;   // paid with hard currency, not by an ad
};

class ITutorialMessage : public virtual Object {
public:
    virtual Task<> Closed() = 0;
    virtual void Close() = 0;   // for messages that only their script may close
};

/// Opens what covers the battle.
class IBattleUiNavigation : public virtual Object {
public:
    virtual Ref<ITutorialMessage> ShowTutorialMessage(std::string_view id, CancellationToken ct) = 0;
    /// One that is closed from the beginning stands for none: the finger that held the card may go on with it.
    virtual Ref<IBattleCardInfoPopup> ShowCardPopupAsync(IAbilityCard& card, CancellationToken ct) = 0;
    virtual Task<ResurrectionAnswer> OfferResurrectionAsync() = 0;
};

/// Asks before a tapped card is used, if the player wants to be asked.
class IAbilityConfirmPresenter : public virtual Object {
public:
    /// `tile` is where its place is seen, in pixels. False: he has thought better of it.
    virtual Task<bool> AbilityConfirmedAsync(glm::vec2 tile, CancellationToken ct) = 0;
};

}   // namespace battle
