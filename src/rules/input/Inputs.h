#pragma once
// The ways of playing with the finger, and the one that is current.
#include <optional>

#include "rules/input/PlayerInput.h"

namespace battle {

// A mode plays one gesture out and ends. It closes the gate (`PlayerInputSyncToken`) while its action plays and
// opens it again. Its token is cancelled when another mode takes its place; it then ends at once. All marks and
// previews are off when it begins. Whether the battle is over is asked by who started it.

/// One way of playing with the finger (tap to walk, drag the hero, drag or tap a card). Made anew for each gesture; one
/// is current, and its token is cancelled when another takes its place.
class IInput : public virtual Object {};

/// Walks by a tap or by dragging the hero.
class IMoveInput : public virtual IInput {
public:
    virtual Task<> StartAsync(CancellationToken ct) = 0;
};

/// Aims and plays the card of one slot, by dragging or by taps.
class ICardInput : public virtual IInput {
public:
    virtual Task<> StartAsync(Ref<IHandSlot> slot, AbilityController& ability, CancellationToken ct) = 0;
};

/// Plays the hero's turn in place of the player.
class IAutoBattle : public virtual Object {
public:
    /// Closes the gate at once. When nothing is left to do, it opens the gate and ends the turn (`OnEndTurn`).
    /// Cancelled, it finishes its present action, opens the gate and leaves the turn to the player.
    virtual Task<> PlayTurnAsync(CancellationToken ct) = 0;
};

/// Holds the mode that listens to the player. Taking another one cancels it.
class InputsController {
public:
    explicit InputsController(CancellationToken battle) : _battle(std::move(battle)) {}

    /// The answer is the new mode's token.
    CancellationToken SetInput(Ref<IInput> input);
    CancellationToken Ct() const { return _cts->Token(); }   // only while there is a mode
    void Reset();

private:
    CancellationToken _battle;
    Ref<IInput> _input;
    std::optional<CancellationSource> _cts;
};

}   // namespace battle
