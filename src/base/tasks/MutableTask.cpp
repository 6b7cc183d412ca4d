/*
 * Builds the error for a failed run, and raises when an object is run twice or used before its
 * run.
 */
#include "base/tasks/MutableTask.h"

#include "base/checks/Guards.h"
#include "base/log/EngineLog.h"

namespace base {

// The base is built before `_inner`, so the message is read while `inner` still holds the failure.
TaskRunException::TaskRunException(std::exception_ptr inner)
    : std::runtime_error("The task that was run has failed: " + MessageOf(inner)), _inner(std::move(inner)) {}

void RunHelper::Set(std::string_view runMethodName) {
    MemberGuard::Verify(TrySet(), runMethodName, "not be invoked twice");
}

void RunHelper::OnMemberWasInvoked(std::string_view memberName) const {
    MemberGuard::Verify(IsSet(), memberName, "not be invoked when a subject has not run yet");
}

}   // namespace base
