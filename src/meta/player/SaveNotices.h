#pragma once
#include "base/tasks/Frames.h"
#include "meta/Fwd.h"

namespace engine {
class IPrecedentNavigation;
class SaveSlot;
}   // namespace engine
namespace platform {
class Preferences;
}

namespace meta {

/// Tells the player what he has to know of his saved game: that it could not be read, and that nothing can be saved. It
/// waits to be asked, in moments in which nothing else goes on, so it never disturbs a fight.
class SaveNotices final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    SaveNotices(const engine::SaveSlot& saved, platform::Preferences& preferences, Frames& frames)
        : _saved(saved), _preferences(preferences), _frames(frames) {}

    /// Each thing once, and that nothing can be saved only after a save has worked in between.
    Task<> TellAsync(engine::IPrecedentNavigation& navigation, CancellationToken ct);
    /// The same as long as `ct` lasts. What could not be saved is tried again now and then.
    Task<> WatchAsync(engine::IPrecedentNavigation& navigation, CancellationToken ct);

private:
    const engine::SaveSlot& _saved;
    platform::Preferences& _preferences;
    Frames& _frames;
    bool _isStartTold = false;
    int _toldTrouble = 0;
};

}   // namespace meta
