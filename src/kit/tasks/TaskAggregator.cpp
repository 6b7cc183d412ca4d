#include "kit/tasks/TaskAggregator.h"

#include "base/tasks/Combine.h"

namespace base {

void TaskAggregator::OnMemberWasInvoked(std::string_view memberName) const {
    _core->Disposing.OnMemberWasInvoked(memberName);
    _core->Running.OnMemberWasInvoked(memberName);
}

Task<> TaskAggregator::RunAsync() {
    _core->Disposing.OnMemberWasInvoked("RunAsync");
    _core->Running.Set("RunAsync");
    return _core->Run.GetTask();
}

Task<> TaskAggregator::WhenAll() {
    OnMemberWasInvoked("WhenAll");
    co_await _core->Tasks.WhenCompleted();
}

Task<> TaskAggregator::WhenAllSucceeded() {
    OnMemberWasInvoked("WhenAllSucceeded");
    const Task<> run = _core->Run.GetTask();
    const auto first = co_await FirstOf(run.EndAsync(), _core->Tasks.WhenCompleted());
    if (first.Is<0>()) co_await run;
}

Task<> TaskAggregator::DisposeAsync() {
    const auto core = _core;
    core->Disposing.Set("DisposeAsync");
    co_await core->Tasks.WhenCompleted();
    core->Run.TrySetResult();
}

}   // namespace base
