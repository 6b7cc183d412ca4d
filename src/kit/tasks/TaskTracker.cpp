#include "kit/tasks/TaskTracker.h"

#include "base/checks/Guards.h"

namespace base {

void TaskTrackScope::End() {
    if (auto* tracker = std::exchange(_tracker, nullptr)) tracker->EndTrack(_isSingle);
}

void TaskTrackScope::Dispose() {
    MemberGuard::Verify(_tracker, "Dispose", "not be invoked twice");
    End();
}

bool TaskTracker::IsTracking() const {
    const std::lock_guard lock(_lock);
    return _count > 0;
}

TaskTrackScope TaskTracker::Track() {
    const std::lock_guard lock(_lock);
    MemberGuard::Verify(!_isSingle, {}, "not be invoked when TaskTracker is already tracking singly");
    ++_count;
    return TaskTrackScope(*this, false);
}

std::optional<TaskTrackScope> TaskTracker::TryTrackSingly() {
    const std::lock_guard lock(_lock);
    if (_count > 0) return {};
    _isSingle = true;
    ++_count;
    return TaskTrackScope(*this, true);
}

TaskTrackScope TaskTracker::TrackSingly() {
    auto scope = TryTrackSingly();
    MemberGuard::Verify(scope.has_value(), {}, "not be invoked when TaskTracker is already tracking");
    return *std::move(scope);
}

Task<TaskTrackScope> TaskTracker::EnterSinglyAsync() {
    for (;;) {
        if (auto scope = TryTrackSingly()) co_return *std::move(scope);
        co_await WhenCompleted();
    }
}

Task<> TaskTracker::WhenCompleted() {
    const std::lock_guard lock(_lock);
    if (_count == 0) return Task<>::Done();
    return _waiting.emplace_back().GetTask();
}

void TaskTracker::WaitForCompletion() {
    std::unique_lock lock(_lock);
    _completed.wait(lock, [this] { return _count == 0; });
}

void TaskTracker::EndTrack(bool isSingle) {
    std::vector<HomeSource<>> waiting;
    {
        const std::lock_guard lock(_lock);
        if (isSingle) _isSingle = false;
        if (--_count == 0) {
            waiting.swap(_waiting);
            _completed.notify_all();   // under the lock: who waits may destroy the tracker
        }
    }
    for (const auto& source : waiting) source.SetResult();   // the first to go on may already end this tracker
}

TaskTrackScope CancellableTaskTracker::Track() {
    _disposing.OnMemberWasInvokedDebug("Track");
    return _tasks.Track();
}
TaskTrackScope CancellableTaskTracker::TrackSingly() {
    _disposing.OnMemberWasInvokedDebug("TrackSingly");
    return _tasks.TrackSingly();
}
Task<TaskTrackScope> CancellableTaskTracker::EnterSinglyAsync() {
    _disposing.OnMemberWasInvokedDebug("EnterSinglyAsync");
    return _tasks.EnterSinglyAsync();
}
Task<> CancellableTaskTracker::WhenCompleted() {
    _disposing.OnMemberWasInvokedDebug("WhenCompleted");
    return _tasks.WhenCompleted();
}

CancellationToken CancellableTaskTracker::Token() {
    if (!_cancellator.HasValue() && _disposing.IsSet()) return CancellationToken::Cancelled();
    return _cancellator.Value().Token();
}

Task<> CancellableTaskTracker::DisposeAsync() {
    _disposing.Set("DisposeAsync");
    auto completed = _tasks.WhenCompleted();
    if (_cancellator.HasValue() && !completed.IsDone()) _cancellator.Value().Cancel();
    return completed;
}

void CancellableTaskTracker::Dispose() {
    _disposing.Set("DisposeAsync");
    if (_cancellator.HasValue() && _tasks.IsTracking()) _cancellator.Value().Cancel();
    _tasks.WaitForCompletion();
}

}   // namespace base
