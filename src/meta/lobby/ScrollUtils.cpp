/*
 * Turns a fraction of the way across a window into a local position, and tweens a page between two
 * such positions. The immediate placing and the tween share one formula, so a slide starts and
 * ends exactly where a plain placing would put the page.
 */
#include "meta/lobby/ScrollUtils.h"

#include <algorithm>

#include "platform/tween/Tweens.h"

namespace meta {
namespace {

constexpr float kSeconds = 0.5f;

glm::vec3 PlaceOf(const platform::SceneObject& target, const platform::SceneObject& viewport, float at) {
    // The way from just outside one edge to just outside the other is both widths together. A page
    // 800 wide in a window of 1000 travels 1800, from -900 through 0 to 900.
    const float way = target.Rect()->Size().x + viewport.Rect()->Size().x;
    return {(std::clamp(at, 0.f, 1.f) - 0.5f) * way, 0, 0};
}

}   // namespace

void ScrollUtils::Place(platform::SceneObject& target, const platform::SceneObject& viewport, float at) {
    target.Place().SetLocalPosition(PlaceOf(target, viewport, at));
}

Task<> ScrollUtils::ScrollAsync(platform::Tweens& tweens, platform::SceneObject& target,
                                const platform::SceneObject& viewport, float from, float to, CancellationToken ct) {
    // The page may be gone by the time a cancelled tween comes back, so the catch block asks this
    // handle and does not touch the reference.
    const platform::Handle<platform::SceneObject> page(&target);
    const glm::vec3 end = PlaceOf(target, viewport, to);
    Place(target, viewport, from);
    try {
        co_await tweens.MoveLocal(target, end, kSeconds, ct);
    } catch (const OperationCancelled&) {
        if (page) page->Place().SetLocalPosition(end);
        throw;
    }
}

}   // namespace meta
