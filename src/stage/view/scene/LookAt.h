#pragma once
#include <boost/describe/class.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneCamera.h"

namespace platform {
class World;
}

namespace battle {

/// Tilts its object towards the camera that was there when it was made, and never turns it aside: a card on the floor
/// shows its face.
class LookAtCameraScript final : public platform::Component {
public:
    explicit LookAtCameraScript(platform::World& world) : _world(world) {}

protected:
    void OnCreate() override;
    void OnTick() override;
    bool WantsTick() const override { return true; }

private:
    platform::World& _world;
    platform::Handle<platform::SceneCamera> _mainCamera;
    BOOST_DESCRIBE_CLASS(LookAtCameraScript, (), (), (), ())
};

/// Swings its object around its parent until it faces a direction of the world, whichever way the parent turns.
class LookAtDirectionScript final : public platform::Component {
protected:
    void OnTick() override;
    bool WantsTick() const override { return true; }

private:
    glm::vec3 _direction{0, 0, -1};
    BOOST_DESCRIBE_CLASS(LookAtDirectionScript, (), (), (), (_direction))
};

}   // namespace battle
