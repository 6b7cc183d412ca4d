/*
 * Both scripts correct their object's rotation anew on each tick. The first aims it at the camera
 * without turning it sideways, the second carries it around its parent until its forward direction
 * matches a set one.
 */
#include "stage/view/scene/LookAt.h"

#include <stdexcept>

#include <fmt/format.h>

#include "platform/scene/SceneObject.h"
#include "platform/world/World.h"

namespace battle {

void LookAtCameraScript::OnCreate() { _mainCamera = platform::Handle<platform::SceneCamera>(_world.GetCamera()); }

void LookAtCameraScript::OnTick() {
    if (!_mainCamera) return;
    platform::Transform& place = Owner().Place();
    const glm::vec3 way = _mainCamera->Owner().Place().Position() - place.Position();
    place.LookAlong({0, way.y, way.z});
}

void LookAtDirectionScript::OnTick() {
    const platform::SceneObject* parent = Owner().Parent();
    if (!parent) throw std::logic_error(fmt::format("\"{}\" needs a parent to turn around.", Owner().Name()));
    platform::Transform& place = Owner().Place();
    const glm::vec3 facing = place.Forward();
    const float from = std::atan2(facing.x, facing.z), to = std::atan2(_direction.x, _direction.z);
    // Both angles come from atan2, so their difference may pass half a turn: from 170 to -170
    // gives -340, which remainder turns into 20.
    const float degrees = std::remainder(glm::degrees(to - from), 360.f);   // the short way
    constexpr float kThere = 0.01f;
    if (std::abs(degrees) > kThere) place.RotateAround(parent->Place().Position(), {0, 1, 0}, degrees);
}

}   // namespace battle
