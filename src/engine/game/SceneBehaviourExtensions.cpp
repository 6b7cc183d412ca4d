#include "engine/game/SceneBehaviourExtensions.h"

#include <fmt/format.h>

#include <typeinfo>

#include "base/Text.h"
#include "base/checks/Guards.h"

namespace engine {

std::string SceneBehaviourExtensions::GetPath(const platform::SceneObject& object) {
    return (object.Parent() ? GetPath(*object.Parent()) : "") + "/" + object.Name();
}

std::string SceneBehaviourExtensions::GetPath(const platform::Component& component) {
    const std::string type = TypeNameOf(typeid(component));
    if (component.IsDestroyed()) return fmt::format("Destroyed Behaviour!({})", type);
    return fmt::format("{} ({})", GetPath(component.Owner()), type);
}

void SceneBehaviourExtensions::FailWithout(const platform::SceneObject& object, std::string_view typeName) {
    Guard::Fail(fmt::format("Component on {} should not be null", GetPath(object)),
                fmt::format("game object should have components of type {}", typeName));
}

}   // namespace engine
