/*
 * Holds the battle's time scale and lets callers wait until it is above zero. SetTimeScale stores
 * the value before raising the event, so a listener already reads the new one.
 */
#include "rules/flow/BattleTimeService.h"

#include "base/tasks/Sources.h"
#include "rules/run/BattleRun.h"

namespace battle {

Task<float> ITimeModel::RunningTimeScaleAsync(CancellationToken ct) {
    return TimeScale() > 0 ? Task<float>::FromResult(TimeScale()) : TimeScaleAfterPauseAsync(std::move(ct));
}

Task<float> ITimeModel::TimeScaleAfterPauseAsync(CancellationToken ct) {
    // A change from 0 to 0 only subscribes anew; one from 0 to 2 returns 2.
    while (!(TimeScale() > 0)) {
        CompletionSource<> changed;
        const Subscription change =
            EventTimeScaleChange().Subscribe([changed](float) mutable { changed.TrySetResult(); });
        co_await changed.WaitAsync(ct);
    }
    co_return TimeScale();
}

BattleTimeService::BattleTimeService(Frames& frames, BattleModel& battle)
    : _frames(frames), _timeScale(battle.Settings.DefaultBattleSpeed) {}

void BattleTimeService::SetTimeScale(float scale) {
    _timeScale = scale;
    _timeScaleChange.Raise(scale);
}

}   // namespace battle
