/*
 * Keeps the latest routine for each id together with the source that stops it. A new start
 * replaces the entry, the tick drops finished ones, and destruction cancels the rest.
 */
#include "engine/runtime/RoutineRunner.h"

namespace engine {

Task<> RoutineRunner::StartRoutine(const Routine& routine, int id) {
    const OwnerGuard owner(*this);   // not the caller's, who may end sooner
    CancellationSource stop;
    const Task<> work = routine(stop.Token());
    Forget(work, "a routine");
    // Looked up only after the routine was called, since its first step may itself have changed
    // the map.
    if (const auto before = _routines.find(id); before != _routines.end()) {
        CancellationSource older = std::exchange(before->second.Stop, std::move(stop));
        before->second.Work = work;
        older.Cancel();   // may start another one
    } else {
        _routines.emplace(id, Running{work, std::move(stop)});
    }
    return work;
}

void RoutineRunner::OnTick() {
    std::erase_if(_routines, [](const auto& routine) { return routine.second.Work.IsDone(); });
}

void RoutineRunner::OnDestroy() {
    // The map is emptied first, so a callback that runs on cancelling can't disturb this loop.
    for (auto& [id, running] : std::exchange(_routines, {})) running.Stop.Cancel();
}

}   // namespace engine
