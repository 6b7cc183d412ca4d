#pragma once
#include "base/Event.h"
#include "base/Object.h"
#include "base/tasks/Task.h"

namespace battle {

using namespace base;

/// The battle's pace. Movements multiply their speed by it and waits are divided by it.
class ITimeModel : public virtual Object {
public:
    virtual float TimeScale() const = 0;   // 0 while paused
    virtual void SetTimeScale(float scale) = 0;
    virtual float DeltaTime() const = 0;        // scaled seconds of this frame
    virtual float FixedDeltaTime() const = 0;   // and of a fixed step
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
