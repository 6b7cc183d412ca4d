/*
 * Awaits one step and turns its outcome into true or false, letting the caller's own cancellation
 * through.
 */
#include "rules/turns/PlayStep.h"

#include "base/log/EngineLog.h"
#include "rules/map/Damage.h"

namespace battle {

Task<bool> PlayStep(Task<> step, CancellationToken ct, std::string what) {
    bool played = false;
    try {
        co_await step;
        played = true;
    } catch (const EnemyDeadException&) {
    } catch (const OperationCancelled&) {
        if (!ct.IsCancelled()) EngineLog::Warning(what + " cancelled");
    } catch (const std::exception&) {
        EngineLog::Error(std::current_exception(), what);
    }
    // Stands behind the handlers so that they cannot swallow it. Even a step played to its end
    // raises here if the token was cancelled meanwhile.
    ct.ThrowIfCancelled();
    co_return played;
}

}   // namespace battle
