#pragma once
#include <optional>
#include <vector>

#include "base/tasks/Frames.h"
#include "engine/save/SaveStorage.h"

namespace engine {

class DelaySaver;

/// The writes that wait for the next frame. Call `WriteNow` when the program is suspended, which may be its end;
/// disposing the container does it too.
class PendingSaves final : public virtual Object {
public:
    void WriteNow();
    void Dispose() { WriteNow(); }

private:
    friend class DelaySaver;
    std::vector<Ref<DelaySaver>> _pending;
};

/// Turns all requests of one frame into one write on the next.
class DelaySaver final : public virtual Object {
public:
    DelaySaver(ISavable& savable, Frames& frames, PendingSaves& pending)
        : _savable(savable), _frames(frames), _pending(pending) {}

    void Save();
    /// Drops what was requested.
    void Dispose();

private:
    friend class PendingSaves;
    Task<> SaveLaterAsync(CancellationToken ct);

    ISavable& _savable;
    Frames& _frames;
    PendingSaves& _pending;
    std::optional<CancellationSource> _cancellationTokenSource;   // exactly while a write is pending
};

/// What a service takes to keep one record of the saved game: change `State` in place, then call `Save`.
template <class T>
class SaveProvider final : public virtual Object {
public:
    SaveProvider(ISavable& storage, T& state, Frames& frames, PendingSaves& pending)
        : State(state), _delaySaver(New<DelaySaver>(storage, frames, pending)) {}

    void Save() { _delaySaver->Save(); }

    T& State;

private:
    Ref<DelaySaver> _delaySaver;
};

}   // namespace engine
