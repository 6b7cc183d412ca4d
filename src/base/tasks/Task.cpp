/*
 * Ends an outcome, resumes its waiters and sees to it that a failure nobody dealt with is reported
 * once. The `IsTaken` mark lies in the shared failure, so whichever outcome takes it first
 * silences the others.
 */
#include "base/tasks/Task.h"

#include "base/log/EngineLog.h"

namespace base {

void Outcome::Succeed() { End(TaskStatus::Succeeded); }

void Outcome::Fail(std::exception_ptr error, const std::source_location* place) {
    if (IsCancellation(error)) return End(TaskStatus::Cancelled);
    _failure = Failure::Of(std::move(error));
    _failure->IsTaken = _isGivenUp;
    if (place) _failure->Places.push_back(*place);
    End(TaskStatus::Failed);
}

void Outcome::BeCancelled() { End(TaskStatus::Cancelled); }

void Outcome::End(TaskStatus status) {
    // Set before anyone is resumed, so that a waiter which awaits this task again goes straight on
    // instead of joining the list being emptied.
    _status = status;
    while (Wait* wait = _waiters.First()) wait->Finish();
    // A `Forget` that came while the task was running found no failure yet, so it is repeated now.
    if (_forgottenAs) Forget(_forgottenAs, _isCosmetic);
}

void Outcome::Forget(const char* what, bool isCosmetic) noexcept {
    _forgottenAs = what;
    _isCosmetic = isCosmetic;
    if (!TakeFailure()) return;
    if (isCosmetic) EngineLog::Error(_failure->Error, what);
    else MakeUnhandled(_failure->Error, what);
}

void Outcome::GiveUp() noexcept {
    _isGivenUp = true;
    TakeFailure();
}

bool Outcome::TakeFailure() noexcept { return _failure && !std::exchange(_failure->IsTaken, true); }

Outcome::~Outcome() {
    // Where other tasks have the same failure, the last of them cares for it.
    if (_failure && _failure.use_count() == 1 && TakeFailure()) {
        MakeUnhandled(_failure->Error, "a task that nobody awaited");
    }
}

}   // namespace base
