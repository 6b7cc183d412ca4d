#pragma once
#include "base/tasks/Sources.h"
#include "rules/input/IPlayerInput.h"

namespace battle {

/// Where every gesture of a battle arrives. It decides nothing: gestures are handed to whoever reads the channel at
/// that moment and are lost when nobody does; commands go to the attached controller, or nowhere.
class PlayerInput : public virtual IPlayerInput {
public:
    Bus<TileTouchData> ChannelTileClick, ChannelTilePointerDown, ChannelTilePointerUp, ChannelTileDrag;
    Bus<TileTouchData> ChannelHeroDragBegin, ChannelHeroDrag, ChannelHeroDragEnd;
    Bus<Ref<IHandSlot>> ChannelCardClick, ChannelCardDragBegin;
    Bus<Ref<IHandSlot>> ChannelCardHoldBegin, ChannelCardHold, ChannelCardHoldEnd;
    Bus<glm::vec2> ChannelCardDrag, ChannelCardDragEnd;
    Bus<bool> AutoBattleToggle;   // silent: the switch is a command, see below

    void OnTileClick(TileTouchData data) override { ChannelTileClick.Publish(data); }
    void OnTilePointerDown(TileTouchData data) override { ChannelTilePointerDown.Publish(data); }
    void OnTilePointerUp(TileTouchData data) override { ChannelTilePointerUp.Publish(data); }
    void OnTileDrag(TileTouchData data) override { ChannelTileDrag.Publish(data); }
    void OnCardClick(Ref<IHandSlot> slot) override;
    void BeginCardDragAsync(Ref<IHandSlot> slot) override;
    void OnCardDrag(glm::vec2 screenPoint) override { ChannelCardDrag.Publish(screenPoint); }
    void OnCardDragEnd(glm::vec2 screenPoint) override { ChannelCardDragEnd.Publish(screenPoint); }
    void OnCardHoldBegin(Ref<IHandSlot> slot) override;
    void OnCardHold(Ref<IHandSlot> slot) override;
    void OnCardHoldEnd(Ref<IHandSlot> slot) override;
    void OnHeroDragBegin(TileTouchData data) override { ChannelHeroDragBegin.Publish(data); }
    void OnHeroDrag(TileTouchData data) override { ChannelHeroDrag.Publish(data); }
    void OnHeroDragEnd(TileTouchData data) override { ChannelHeroDragEnd.Publish(data); }

    bool InputWork() const override { return _inputWork; }
    Event<bool>& EventInputWorkChange() override { return _inputWorkChange; }

    /// None when the battle is over.
    PlayerInputController* InputController() const noexcept { return _inputController; }
    void SetInputController(PlayerInputController* controller);

    // Forwarded to the controller
    void OnEndTurn() override;
    Task<bool> TryDropHand() override;
    bool OnShowPopupInfo(IAbilityCard& card) override;
    Task<> ShowDescription(Ref<ITileMapObject> object);
    void ToggleAutoBattle() override;
    Event<bool>& EventAutoBattleStateChange() override { return _autoBattleStateChange; }

private:
    friend class PlayerInputSyncToken;

    bool _inputWork = false;   // until the hero's turn opens
    PlayerInputController* _inputController = nullptr;
    Subscription _relay;
    Event<bool> _autoBattleStateChange, _inputWorkChange;
};

/// Opens and closes the battle's gate: closed by whoever starts an action, until the action is over. Every token means
/// the same gate.
class PlayerInputSyncToken {
public:
    explicit PlayerInputSyncToken(PlayerInput& playerInput) noexcept : _playerInput(playerInput) {}
    bool CanInterrupt() const noexcept { return _playerInput._inputWork; }
    void SetCanInterrupt(bool can) {
        if (std::exchange(_playerInput._inputWork, can) != can) _playerInput._inputWorkChange.Raise(can);
    }
    void Reset() { SetCanInterrupt(true); }

private:
    PlayerInput& _playerInput;
};

}   // namespace battle
