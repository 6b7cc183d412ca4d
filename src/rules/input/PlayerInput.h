#pragma once
#include "rules/input/IPlayerInput.h"

namespace battle {

class PlayerInput final : public virtual IPlayerInput {
public:
    bool InputWork() const override { return _inputWork; }
    void SetInputWork(bool open) override {
        if (std::exchange(_inputWork, open) != open) _inputWorkChange.Raise(open);
    }
    Event<bool>& EventInputWorkChange() override { return _inputWorkChange; }

    PlayerInputController* InputController() const override { return _controller; }
    void SetInputController(PlayerInputController* controller) override;

    void OnEndTurn() override;
    Task<bool> TryDropHand() override;
    bool OnShowPopupInfo(IAbilityCard& card) override;
    Task<> ShowDescription(Ref<ITileMapObject> object) override;
    void ToggleAutoBattle() override;
    Event<bool>& EventAutoBattleStateChange() override { return _autoBattleStateChange; }

private:
    bool _inputWork = false;   // until the hero's turn opens
    PlayerInputController* _controller = nullptr;
    Subscription _relay;
    Event<bool> _autoBattleStateChange, _inputWorkChange;
};

}   // namespace battle
