#include "engine/runtime/SceneSingletons.h"

#include <stdexcept>

#include "platform/scene/Scene.h"
#include "platform/templates/Templates.h"

namespace engine {
namespace {

constexpr const char* kHolder = "SceneSingletons";

}   // namespace

platform::SceneObject& SceneSingletons::Make(std::string_view typeName) {
    platform::SceneObject* holder = _scene.FindRoot(kHolder);
    if (!holder) holder = &_scene.Create(kHolder);
    return _templates.Instantiate("scripts/" + std::string(WithoutNamespace(typeName)), holder);
}

void SceneSingletons::Fail(platform::SceneObject& object, std::string_view typeName) {
    const std::string name = object.Name();
    object.Destroy();
    throw std::runtime_error("Component '" + std::string(typeName) + "' is not found in template '" + name + "'!");
}

}   // namespace engine
