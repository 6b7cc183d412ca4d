#include "rules/turns/TurnController.h"

namespace battle {

void Turn::StartTurn(int roundNumber) {
    _roundNumber = roundNumber;
    _start.Raise(*this);
}

TurnController::TurnController() {
    for (Turn& turn : _turnOrder) turn.EndOfTurnEvent().SubscribeForever([this](Turn& ended) { OnEndOfTurn(ended); });
}

void TurnController::OnEndOfTurn(const Turn& turn) {
    const int count = static_cast<int>(_turnOrder.size());
    const auto at = [&](int number) -> Turn& { return _turnOrder[static_cast<std::size_t>(number % count)]; };
    if (_gameEnded || &turn != &at(_totalTurnCount)) return;
    ++_totalTurnCount;
    at(_totalTurnCount).StartTurn(_totalTurnCount / count);
}

}   // namespace battle
