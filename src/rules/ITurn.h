#pragma once
#include <string>

#include "base/Event.h"
#include "base/Object.h"
#include "base/tasks/Task.h"
#include "rules/Enums.h"
#include "rules/Fwd.h"

namespace battle {

/// The turn of one side. The side starts to act on `StartOfTurnEvent` of its own turn and calls `EndTurn` when it has
/// finished; the next turn starts inside that call, so handlers start a routine and return.
class ITurn : public virtual Object {
public:
    virtual const std::string& TurnId() const = 0;   // "Hero", "Enemy", "Obstacle"
    virtual int RoundNumber() const = 0;             // from 0; the hero opens each round
    virtual Event<ITurn&>& StartOfTurnEvent() = 0;   // not raised for the first hero turn of a battle
    virtual Event<ITurn&>& EndOfTurnEvent() = 0;
    virtual void EndTurn() = 0;   // of a turn that is not the current one: nothing follows
};

/// The three turns, which follow each other in this order until the battle ends.
class ITurnController : public virtual Object {
public:
    virtual ITurn& HeroTurn() = 0;
    virtual ITurn& EnemyTurn() = 0;
    virtual ITurn& ObstacleTurn() = 0;
    /// No turn starts any more.
    virtual void OnGameEnded() = 0;
};

/// The battle's pace. Movements multiply their speed by it and waits are divided by it.
class ITimeModel : public virtual Object {
public:
    virtual float TimeScale() const = 0;   // 0 while paused
    virtual void SetTimeScale(float scale) = 0;
    virtual float DeltaTime() const = 0;   // scaled seconds of this frame
    virtual Event<float>& EventTimeScaleChange() = 0;
    void Pause() { SetTimeScale(0); }
    void Resume(float timeScale) { SetTimeScale(timeScale); }
    /// The time scale, as soon as the battle is not paused. Whoever starts a movement takes its speed from here: a
    /// speed of 0 would never arrive.
    Task<float> RunningTimeScaleAsync(CancellationToken ct);

private:
    Task<float> TimeScaleAfterPauseAsync(CancellationToken ct);
};

}   // namespace battle
