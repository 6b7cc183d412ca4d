#pragma once
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "rules/Fwd.h"

namespace platform {
class SceneCamera;
class UserInterface;
}   // namespace platform

namespace battle {

/// Where stands what belongs to a point of the scene but must be read: crisp letters, under the HUD and over every
/// figure.
class WorldOverlay final : public virtual Object {
public:
    explicit WorldOverlay(platform::UserInterface& ui) : _ui(ui) {}

    /// The one through which the battle is seen. Without one everything stands in the middle of the screen.
    void SetCamera(platform::SceneCamera* camera);
    /// The parent for such things; the first child of the user interface.
    platform::SceneObject& Root();
    /// Puts one of them where the player sees the point.
    void Place(platform::SceneObject& rectangle, const WorldPoint& point) const;
    glm::vec2 PointOf(const WorldPoint& point) const;   // in the user interface

private:
    platform::UserInterface& _ui;
    platform::Handle<platform::SceneCamera> _camera;
    platform::Handle<platform::SceneObject> _root;
};

}   // namespace battle
