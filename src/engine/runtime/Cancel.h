#pragma once
#include <optional>
#include <utility>

#include "base/tasks/Cancellation.h"
#include "engine/Fwd.h"

namespace engine {

/// Stops the work that a source guards and throws the source away. The variable is empty before the first callback
/// runs, so a callback may start the next piece of work in it. False: there was none.
inline bool TryCancelDisposeNull(std::optional<CancellationSource>& source) {
    if (!source) return false;
    CancellationSource taken = std::move(*source);
    source.reset();
    taken.Cancel();
    taken.Dispose();
    return true;
}

/// The same for a source that is held elsewhere; none is fine.
inline bool TryCancelDispose(CancellationSource* source) {
    if (!source) return false;
    source->Cancel();
    source->Dispose();
    return true;
}

}   // namespace engine
