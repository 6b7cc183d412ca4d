#pragma once
#include "meta/lobby/IMetaGameplay.h"

namespace platform {
class Tweens;
}

namespace meta {

/// Slides a page through a window, from side to side: 0 is just outside at its left, 0.5 its middle, 1 just outside at
/// its right. Both have their pivot in the middle.
struct ScrollUtils {
    static void Place(platform::SceneObject& target, const platform::SceneObject& viewport, float at);
    /// Takes half a second. Cancelled, the page is at its end at once.
    static Task<> ScrollAsync(platform::Tweens& tweens, platform::SceneObject& target,
                              const platform::SceneObject& viewport, float from, float to, CancellationToken ct);
};

/// The same for a whole tab of the lobby.
struct IMetaFocusableScreenUtils {
    static Task<> ScrollAsync(platform::Tweens& tweens, IMetaFocusableScreen& target,
                              const platform::SceneObject& viewport, float from, float to, CancellationToken ct) {
        return ScrollUtils::ScrollAsync(tweens, target.UiRect(), viewport, from, to, std::move(ct));
    }
};

}   // namespace meta
