#include "kit/tasks/TaskAggregator.h"

#include "base/tasks/Combine.h"

namespace base {

void TaskAggregator::OnMemberWasInvokedDebug(std::string_view memberName) const {
    _core->Disposing.OnMemberWasInvokedDebug(memberName);
    _core->Running.OnMemberWasInvokedDebug(memberName);
}

Task<> TaskAggregator::RunAsync() {
    _core->Disposing.OnMemberWasInvokedDebug("RunAsync");
    _core->Running.Set("RunAsync");
    return _core->Run.GetTask();
}

Task<> TaskAggregator::WhenAll() {
    OnMemberWasInvokedDebug("WhenAll");
    co_await _core->Tasks.WhenCompleted();
}

Task<> TaskAggregator::WhenAllSucceeded() {
    OnMemberWasInvokedDebug("WhenAllSucceeded");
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
