#pragma once
#include <string>
#include <vector>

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

/// The turns of a battle: hero, enemies, obstacles, and the hero again, until the battle ends.
class TurnController final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    Turn& HeroTurn() noexcept { return *_heroTurn; }
    Turn& EnemyTurn() noexcept { return *_enemyTurn; }
    Turn& ObstacleTurn() noexcept { return *_obstacleTurn; }

    Ref<Turn> CreateTurn(std::string turnId);            // comes behind all others
    void ClearTurns() noexcept;                          // none follows another any more
    void OnGameEnded() noexcept { _gameEnded = true; }   // no turn starts any more
    void Dispose() noexcept { ClearTurns(); }

private:
    void OnEndOfTurn(const Turn& turn);

    std::vector<Ref<Turn>> _turnOrder;
    std::vector<Subscription> _endsOfTurns;
    Ref<Turn> _heroTurn = CreateTurn("Hero"), _enemyTurn = CreateTurn("Enemy"), _obstacleTurn = CreateTurn("Obstacle");
    int _totalTurnCount = 0;   // turns started since the first one
    bool _gameEnded = false;
};

}   // namespace battle
