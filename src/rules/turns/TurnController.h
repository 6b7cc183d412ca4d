#pragma once
#include <array>
#include <string>

#include "base/Event.h"
#include "base/Object.h"
#include "rules/Fwd.h"

namespace battle {

/// The turn of one side. The side starts to act on `StartOfTurnEvent` of its own turn and calls `EndTurn` when it has
/// finished; the next turn starts inside that call, so handlers start a routine and return.
class Turn final : public virtual Object {
public:
    explicit Turn(std::string turnId) : _turnId(std::move(turnId)) {}

    const std::string& TurnId() const noexcept { return _turnId; }   // "Hero", "Enemy", "Obstacle"
    int RoundNumber() const noexcept { return _roundNumber; }        // from 0; the hero opens each round
    Event<Turn&>& StartOfTurnEvent() noexcept { return _start; }     // not raised for the first hero turn of a battle
    Event<Turn&>& EndOfTurnEvent() noexcept { return _end; }
    void EndTurn() { _end.Raise(*this); }   // of a turn that is not the current one: nothing follows

private:
    friend class TurnController;
    void StartTurn(int roundNumber);

    std::string _turnId;
    int _roundNumber = 0;
    Event<Turn&> _start, _end;
};

/// The three turns, which follow each other in this order until the battle ends.
class TurnController final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    TurnController();

    Turn& HeroTurn() { return _turnOrder[0]; }
    Turn& EnemyTurn() { return _turnOrder[1]; }
    Turn& ObstacleTurn() { return _turnOrder[2]; }
    void OnGameEnded() noexcept { _gameEnded = true; }   // no turn starts any more
    void Dispose() noexcept { _gameEnded = true; }

private:
    void OnEndOfTurn(const Turn& turn);

    std::array<Turn, 3> _turnOrder{Turn("Hero"), Turn("Enemy"), Turn("Obstacle")};
    int _totalTurnCount = 0;   // turns started since the first one
    bool _gameEnded = false;
};

}   // namespace battle
