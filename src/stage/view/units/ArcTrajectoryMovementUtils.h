#pragma once
#include "base/tasks/Task.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "rules/Fwd.h"

namespace battle {

/// How thrown things fly: evenly over the ground, up to the middle of the way and down again, nose first.
struct ArcTrajectoryMovementUtils {
    /// `speed` is in world units per second at the usual pace, `angle` in degrees. Destroying the object on
    /// the way is no failure.
    static Task<> ThrowAsync(platform::Handle<platform::SceneObject> object, WorldPoint target, float speed,
                             float angle, CancellationToken ct, ITimeModel& battleTime);
    /// The point at that share of the way. `height` is that of the middle.
    static WorldPoint PointAt(float progress, const WorldPoint& from, const WorldPoint& to, float height) noexcept;
};

}   // namespace battle
