/*
 * Works out where a horizontal row must stand to bring one of its items to the middle of a window,
 * and moves it there at once or over time.
 */
#include "engine/ui/ScrollUtils.h"

#include <algorithm>

#include "engine/runtime/AsyncUpdate.h"
#include "platform/scene/Transform.h"
#include "platform/ui/UserInterface.h"

namespace engine {

glm::vec3 ScrollUtils::GetContainerPosition(const platform::RectTransform& target,
                                            const platform::RectTransform& content,
                                            const platform::RectTransform& viewport) {
    // With content 1000 wide in a viewport of 400 the range is 600, so a target at x 450 is
    // clamped to 300 and the content goes to -300. Content narrower than its viewport has range 0
    // and stays centred.
    const float range = std::max(content.Size().x - viewport.Size().x, 0.0f);
    const glm::vec3 now = content.LocalPosition();
    return {-std::clamp(target.LocalPosition().x, -range / 2, range / 2), -now.y, -now.z};
}

Task<> ScrollUtils::Scroll(Frames& frames, platform::UserInterface& ui, platform::RectTransform& target,
                           platform::RectTransform& content, platform::RectTransform& viewport, float duration,
                           CancellationToken token) {
    ui.Arrange();   // the sizes must be those of now
    const glm::vec3 from = content.LocalPosition(), to = GetContainerPosition(target, content, viewport);
    if (duration <= 0) {
        content.SetLocalPosition(to);
        return Task<>::Done();
    }
    // The step holds `content` by reference, so the content must outlive the returned task.
    return AsyncUpdate::ProgressUpdateAsync(
        frames, [&content, from, to](float progress) { content.SetLocalPosition(from + (to - from) * progress); },
        duration, std::move(token));
}

}   // namespace engine
