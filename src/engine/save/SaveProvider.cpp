#include "engine/save/SaveProvider.h"

#include <utility>

#include "base/log/EngineLog.h"
#include "engine/runtime/Cancel.h"

namespace engine {

void DelaySaver::Save() {
    if (_cancellationTokenSource) return;
    _cancellationTokenSource.emplace();
    _pending._pending.emplace_back(this);
    Forget(SaveLaterAsync(_cancellationTokenSource->Token()), "a save");
}

Task<> DelaySaver::SaveLaterAsync(CancellationToken ct) {
    co_await _frames.NextAsync(ct);
    Dispose();   // first, so that a write that fails does not keep later ones from being made
    _savable.Save();
}

void DelaySaver::Dispose() {
    if (TryCancelDisposeNull(_cancellationTokenSource)) std::erase(_pending._pending, this);
}

void PendingSaves::WriteNow() {
    for (const Ref<DelaySaver>& saver : std::exchange(_pending, {})) {
        if (!TryCancelDisposeNull(saver->_cancellationTokenSource)) continue;
        try {
            saver->_savable.Save();
        } catch (...) {
            ReportUnhandled(std::current_exception(), "the last save");
        }
    }
}

}   // namespace engine
