#include "engine/runtime/SceneSingletons.h"

#include <stdexcept>

#include "platform/scene/Scene.h"
#include "platform/templates/Templates.h"
#include "platform/ui/UserInterface.h"

namespace engine {

platform::SceneObject& SceneSingletons::Make(std::string_view typeName) {
    if (!_holder) _holder = _scene.CreateRectangle("SceneSingletons", &_ui.Root());
    return _templates.Instantiate("scripts/" + std::string(WithoutNamespace(typeName)), _holder.Get());
}

void SceneSingletons::Fail(platform::SceneObject& object, std::string_view typeName) {
    const std::string name = object.Name();
    object.Destroy();
    throw std::runtime_error("Component '" + std::string(typeName) + "' is not found in template '" + name + "'!");
}

}   // namespace engine
