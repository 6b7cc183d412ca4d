#pragma once
#include <optional>
#include <utility>

#include "base/tasks/Cancellation.h"
#include "engine/Fwd.h"

namespace engine {

/// Stops the work that a source guards and throws the source away, which must be there. The variable is empty before
/// the first callback runs, so a callback may start the next piece of work in it.
inline void CancelDisposeNull(std::optional<CancellationSource>& source) {
    CancellationSource taken = std::move(source.value());
    source.reset();
    taken.Cancel();
    taken.Dispose();
}

/// The same for a source that is held elsewhere.
inline void CancelDispose(CancellationSource& source) {
    source.Cancel();
    source.Dispose();
}

// The same where there may be none. The answer is whether there was one.

inline bool TryCancelDisposeNull(std::optional<CancellationSource>& source) {
    const bool wasThere = source.has_value();
    if (wasThere) CancelDisposeNull(source);
    return wasThere;
}

inline bool TryCancelDispose(CancellationSource* source) {
    if (source) CancelDispose(*source);
    return source != nullptr;
}

}   // namespace engine
