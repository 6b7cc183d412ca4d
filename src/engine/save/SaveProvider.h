#pragma once
#include <optional>
#include <vector>

#include "base/tasks/Frames.h"
#include "engine/save/SaveStorage.h"

namespace engine {

/// Turns all requests for one storage in one frame into one write on the next, whichever records they were for.
class DelaySaver final : public virtual Object {
public:
    DelaySaver(ISavable& savable, Frames& frames) : _savable(savable), _frames(frames) {}

    void Save();
    /// Writes at once if a write is pending.
    void WriteNow();
    /// Drops what was requested.
    void Dispose();

private:
    friend class PendingSaves;
    Task<> SaveLaterAsync(CancellationToken ct);

    ISavable& _savable;
    Frames& _frames;
    std::optional<CancellationSource> _cancellationTokenSource;   // exactly while a write is pending
};

/// The writes that wait for the next frame. Call `WriteNow` when the program is suspended, which may be its end;
/// disposing the container does it too.
class PendingSaves final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    explicit PendingSaves(Frames& frames) : _frames(frames) {}

    /// The one that all who save to this storage share. It belongs to the whole program, whoever asks first.
    Ref<DelaySaver> SaverOf(ISavable& storage);
    void WriteNow();
    void Dispose() { WriteNow(); }

private:
    Frames& _frames;
    std::vector<Ref<DelaySaver>> _savers;
};

/// What a service takes to keep one record of the saved game: change `State` in place, then call `Save`.
template <class T>
class SaveProvider final : public virtual Object {
public:
    SaveProvider(ISavable& storage, T& state, PendingSaves& pending)
        : State(state), _delaySaver(pending.SaverOf(storage)) {}

    void Save() { _delaySaver->Save(); }

    T& State;

private:
    Ref<DelaySaver> _delaySaver;
};

}   // namespace engine
