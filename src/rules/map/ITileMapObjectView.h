#pragma once
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

#include "base/tasks/Task.h"
#include "rules/map/TileMapRectTransform.h"

namespace battle {

/// How something on the map is seen. It refers back to its object weakly: the object holds the view.
class ITileMapObjectView : public virtual Object {
public:
    /// Where the body stands and what it faces. The front block and effects that point ahead read this.
    virtual WorldPoint Position() const = 0;
    virtual WorldRotation Rotation() const = 0;
    virtual WorldPoint Forward() const = 0;

    virtual void SetIndexPosition(GridPoint position) = 0;   // at once
    /// Turns at once, in the horizontal plane. Looking at its own place keeps the facing.
    virtual void LookAt(const TileMapRectTransform& target) = 0;
    /// With `towardsZAxis` only the part along Z counts.
    virtual void LookAt(TilePosition target, bool towardsZAxis) = 0;
    virtual void AlignToClosestSide() = 0;   // each angle to the nearest right angle
};

/// The view of a unit. One move or jump at a time.
class ITileMapMovableView : public virtual ITileMapObjectView {
public:
    /// Straight, at `speed` world units per second. What begins while the battle is paused (a speed or time scale of 0)
    /// waits until it goes on; nothing divides by 0.
    virtual Task<> MoveAsync(GridPoint target, float speed, CancellationToken ct) = 0;
    virtual Task<> JumpAsync(GridPoint target, ITimeModel& time, CancellationToken ct) = 0;
};

/// The tile as the scene shows it.
class ITileView : public virtual Object {
public:
    virtual WorldPoint StayPoint() const = 0;   // where a unit stands on it
    virtual WorldPoint WorldPosition() const = 0;
    virtual battle::TilePosition TilePosition() const = 0;
};

/// From the grid to the scene.
class ITileMapView : public virtual Object {
public:
    virtual ITileMap* TileMap() const = 0;                                   // of the arena, or none
    virtual WorldPoint IndexToWorldPosition(GridPoint position) const = 0;   // where units and effects stand
    virtual WorldPoint IndexToTileCenter(GridPoint position) const = 0;      // the same on the ground
};

}   // namespace battle
