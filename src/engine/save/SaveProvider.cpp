#include "engine/save/SaveProvider.h"

#include <algorithm>

#include "base/log/EngineLog.h"
#include "engine/runtime/Cancel.h"

namespace engine {

void DelaySaver::Save() {
    if (_cancellationTokenSource) return;
    _cancellationTokenSource.emplace();
    Forget(SaveLaterAsync(_cancellationTokenSource->Token()), "a save");
}

Task<> DelaySaver::SaveLaterAsync(CancellationToken ct) {
    try {
        co_await _frames.NextAsync(ct);
    } catch (const OperationCancelled&) {
        if (ct.IsCancelled()) throw;   // dropped, or written already. Else its container ends, and the write is due
    }
    Dispose();   // first, so that a write that fails does not keep later ones from being made
    _savable.Save();
}

void DelaySaver::WriteNow() {
    if (!TryCancelDisposeNull(_cancellationTokenSource)) return;
    try {
        _savable.Save();
    } catch (...) {
        MakeUnhandled(std::current_exception(), "the last save");
    }
}

void DelaySaver::Dispose() { TryCancelDisposeNull(_cancellationTokenSource); }

Ref<DelaySaver> PendingSaves::SaverOf(ISavable& storage) {
    const auto known = std::ranges::find_if(_savers, [&](const auto& saver) { return &saver->_savable == &storage; });
    if (known != _savers.end()) return *known;
    const ScopeGuard scope(OwningScope());
    return _savers.emplace_back(New<DelaySaver>(storage, _frames));
}

void PendingSaves::WriteNow() {
    for (const Ref<DelaySaver>& saver : _savers) saver->WriteNow();
}

}   // namespace engine
