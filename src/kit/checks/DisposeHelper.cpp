/*
 * Raises an `AssertionException` when an object is disposed twice or used after its disposal has
 * begun.
 */
#include "kit/checks/DisposeHelper.h"

#include "base/checks/AssertBuild.h"
#include "base/checks/AssertionException.h"

namespace base {

void DisposeHelper::Set(std::string_view disposeMethodName) {
    // The mark is swapped in one atomic step, so of several threads disposing at once one passes
    // and the others raise.
    if (!TrySet()) throw AssertionException(AssertBuild::MemberAssertion(disposeMethodName, "not be invoked twice"));
}

void DisposeHelper::OnMemberWasInvoked(std::string_view memberName) const {
    if (IsSet())
        throw AssertionException(
            AssertBuild::MemberAssertion(memberName, "not be invoked after the disposing has already begun"));
}

}   // namespace base
