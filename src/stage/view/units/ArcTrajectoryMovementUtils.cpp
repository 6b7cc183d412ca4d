/*
 * Moves a thrown object to its target in two straight legs, rising to the middle and then falling,
 * with a flight time that follows from distance, speed and battle pace.
 */
#include "stage/view/units/ArcTrajectoryMovementUtils.h"

#include <cmath>

#include "engine/runtime/AsyncUpdate.h"
#include "platform/scene/Scene.h"
#include "rules/ITimeModel.h"

namespace battle {

WorldPoint ArcTrajectoryMovementUtils::PointAt(float progress, const WorldPoint& from, const WorldPoint& to,
                                               float height) noexcept {
    WorldPoint point = glm::mix(from, to, progress);
    // From 0 over a height of 4 to 1, progress 0.25 gives 2 and 0.75 gives 2.5.
    point.y = progress <= 0.5f ? glm::mix(from.y, height, 2 * progress) : glm::mix(height, to.y, 2 * progress - 1);
    return point;
}

Task<> ArcTrajectoryMovementUtils::ThrowAsync(platform::Handle<platform::SceneObject> object, WorldPoint target,
                                              float speed, float angle, CancellationToken ct, ITimeModel& battleTime) {
    const float pace = co_await battleTime.RunningTimeScaleAsync(ct);
    // It may have been destroyed during the wait for the pace.
    if (!object) co_return;
    const WorldPoint from = object->Place().Position();
    const float distance = std::hypot(target.x - from.x, target.z - from.z);
    // Over a distance of 10 at 45 degrees the middle lies 5 above the start.
    const float height = from.y + distance * 0.5f * std::tan(glm::radians(angle));
    const auto fly = [object, from, target, height](float progress) {
        if (!object) return;
        const WorldPoint next = PointAt(progress, from, target, height);
        // Turned before it is moved, as the direction is measured from the old position.
        object->Place().LookAlong(next - object->Place().Position());
        object->Place().SetPosition(next);
    };
    object->Place().LookAlong(PointAt(0.5f, from, target, height) - from);   // it is seen before its first step
    co_await engine::AsyncUpdate::ProgressUpdateAsync(object->GetScene().GetFrames(), fly, distance / speed / pace, ct);
}

}   // namespace battle
