#include "base/tasks/Task.h"

#include "base/log/EngineLog.h"

namespace base {

void Outcome::Succeed() { End(TaskStatus::Succeeded); }

void Outcome::Fail(std::exception_ptr error) {
    if (IsCancellation(error)) return End(TaskStatus::Cancelled);
    _error = std::move(error);
    End(TaskStatus::Failed);
}

void Outcome::BeCancelled() { End(TaskStatus::Cancelled); }

void Outcome::End(TaskStatus status) {
    _status = status;
    while (Wait* wait = _waiters.First()) wait->Finish();
    if (_forgottenAs) Forget(_forgottenAs);
}

void Outcome::Forget(const char* what) noexcept {
    _forgottenAs = what;
    if (_status != TaskStatus::Failed || _seen) return;
    _seen = true;
    ReportUnhandled(_error, what);
}

Outcome::~Outcome() {
    if (_status == TaskStatus::Failed && !_seen) ReportUnhandled(_error, "a task that nobody awaited");
}

}   // namespace base
