#pragma once
#include <glm/vec3.hpp>

#include "base/tasks/Frames.h"
#include "engine/Fwd.h"

namespace platform {
class RectTransform;
class UserInterface;
}   // namespace platform

namespace engine {

/// For a horizontal row inside a window, both with their pivot in the middle. The row stands at the height and depth of
/// its window; from another place it would go to the opposite one.
struct ScrollUtils {
    /// Where the content must stand so that `target` comes to the middle, as far as the content's ends allow.
    static glm::vec3 GetContainerPosition(const platform::RectTransform& target, const platform::RectTransform& content,
                                          const platform::RectTransform& viewport);
    /// Moves it there, at once if the duration is 0.
    static Task<> Scroll(Frames& frames, platform::UserInterface& ui, platform::RectTransform& target,
                         platform::RectTransform& content, platform::RectTransform& viewport, float duration,
                         CancellationToken token);
};

}   // namespace engine
