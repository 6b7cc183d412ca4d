/*
 * Hands the battle from turn to turn: when the current turn ends, a running count goes up, its
 * remainder picks the next turn and its quotient is the round.
 */
#include "rules/turns/TurnController.h"

namespace battle {

void Turn::StartTurn(int roundNumber) {
    _roundNumber = roundNumber;
    _start.Raise(*this);
}

Ref<Turn> TurnController::CreateTurn(std::string turnId) {
    const auto turn = New<Turn>(std::move(turnId));
    _endsOfTurns.push_back(turn->EndOfTurnEvent().Subscribe([this](Turn& ended) { OnEndOfTurn(ended); }));
    _turnOrder.push_back(turn);
    return turn;
}

void TurnController::ClearTurns() noexcept {
    _endsOfTurns.clear();
    _turnOrder.clear();
}

void TurnController::OnEndOfTurn(const Turn& turn) {
    const int count = static_cast<int>(_turnOrder.size());
    const auto at = [&](int number) { return _turnOrder[static_cast<std::size_t>(number % count)]; };
    if (_gameEnded || at(_totalTurnCount).Get() != &turn) return;
    // Counted before the start, because the new turn may end inside StartTurn and come back here.
    ++_totalTurnCount;
    // With three turns, count 3 gives turn 0 in round 1.
    at(_totalTurnCount)->StartTurn(_totalTurnCount / count);
}

}   // namespace battle
