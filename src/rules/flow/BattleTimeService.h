/*
 * Multiplies the frame times by a scale that can change during the battle: at scale 3 a frame of
 * 0.02 s counts as 0.06 s, and at scale 0 both deltas are 0.
 */
#pragma once
#include "base/tasks/Frames.h"
#include "rules/ITimeModel.h"

namespace battle {

struct BattleModel;

class BattleTimeService final : public virtual ITimeModel {
public:
    /// Begins at the battle's default speed.
    BattleTimeService(Frames& frames, BattleModel& battle);

    float TimeScale() const override { return _timeScale; }
    void SetTimeScale(float scale) override;
    float DeltaTime() const override { return _timeScale * _frames.DeltaTime(); }
    float FixedDeltaTime() const override { return _timeScale * _frames.FixedDeltaTime(); }
    Event<float>& EventTimeScaleChange() override { return _timeScaleChange; }

private:
    Frames& _frames;
    float _timeScale;
    Event<float> _timeScaleChange;
};

}   // namespace battle
