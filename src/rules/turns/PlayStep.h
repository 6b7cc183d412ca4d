#pragma once
#include <concepts>
#include <string>
#include <utility>

#include "base/tasks/Task.h"
#include "rules/Fwd.h"

namespace battle {

/// One step of a turn, such as an enemy's action. What goes wrong in it is logged under the name `what` and ends this
/// step only: a side that never ends its turn would lock the battle. A unit that died in its own action is no failure.
/// Raises only when `ct` is cancelled. True when the step was played to its end.
Task<bool> PlayStep(Task<> step, CancellationToken ct, std::string what);
/// The same for a call that may fail before it has returned its task.
template <std::invocable Start>
Task<bool> PlayStep(Start start, CancellationToken ct, std::string what) {
    return PlayStep(Async(std::move(start)), std::move(ct), std::move(what));
}

}   // namespace battle
