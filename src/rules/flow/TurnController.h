/*
 * Holds the turns of hero, enemy and obstacles, each with an event for its start and its end.
 * EndTurn only raises the end event; what follows is up to the listeners. The accessors return
 * references into the controller's own array, so these must not outlive it.
 */
#pragma once
#include <array>
#include <utility>

#include "rules/ITurn.h"

namespace battle {

class Turn final : public virtual ITurn {
public:
    explicit Turn(std::string turnId) : _turnId(std::move(turnId)) {}

    const std::string& TurnId() const override { return _turnId; }
    int RoundNumber() const override { return _roundNumber; }
    Event<ITurn&>& StartOfTurnEvent() override { return _start; }
    Event<ITurn&>& EndOfTurnEvent() override { return _end; }
    void StartTurn(int roundNumber);
    void EndTurn() override { _end.Raise(*this); }

private:
    std::string _turnId;
    int _roundNumber = 0;
    Event<ITurn&> _start, _end;
};

class TurnController final : public virtual ITurnController {
public:
    TurnController();

    ITurn& HeroTurn() override { return _turnOrder[0]; }
    ITurn& EnemyTurn() override { return _turnOrder[1]; }
    ITurn& ObstacleTurn() override { return _turnOrder[2]; }
    void OnGameEnded() override { _gameEnded = true; }
    void Dispose() { _gameEnded = true; }

private:
    void OnEndOfTurn(const ITurn& turn);

    // HeroTurn, EnemyTurn and ObstacleTurn pick by position, 0, 1 and 2. Whoever reorders the
    // array has to change them too.
    std::array<Turn, 3> _turnOrder{Turn("Hero"), Turn("Enemy"), Turn("Obstacle")};
    int _totalTurnCount = 0;   // turns started since the first one
    bool _gameEnded = false;
};

}   // namespace battle
