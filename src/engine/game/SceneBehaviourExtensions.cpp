/*
 * Turns scene objects and components into text for log lines and errors. The path of an object is
 * the base; the component texts wrap it, and the two reporting functions at the end put the result
 * into the log or a failed guard. The guard must not return, because the header's template
 * dereferences a null pointer after it otherwise.
 */
#include "engine/game/SceneBehaviourExtensions.h"

#include <fmt/format.h>

#include <typeinfo>

#include "base/Text.h"
#include "base/checks/Guards.h"
#include "base/log/EngineLog.h"

namespace engine {

std::string SceneBehaviourExtensions::GetPath(const platform::SceneObject& object) {
    // Recursion ends at the object without a parent: "Root" gives "/Root", its child "Panel" gives
    // "/Root/Panel".
    return (object.Parent() ? GetPath(*object.Parent()) : "") + "/" + object.Name();
}

std::string SceneBehaviourExtensions::GetPath(const platform::Component& component) {
    const std::string type = TypeNameOf(typeid(component));
    // Checked before the owner is asked, so a destroyed component is described by its type alone.
    if (component.IsDestroyed()) return fmt::format("Destroyed Behaviour!({})", type);
    return fmt::format("{} ({})", GetPath(component.Owner()), type);
}

std::string SceneBehaviourExtensions::GetFullName(const platform::Component& component) {
    if (component.IsDestroyed()) return GetPath(component);
    const platform::SceneObject* root = &component.Owner();
    while (root->Parent()) root = root->Parent();
    return fmt::format("{} ({}) ( scene = {})  ( HashCode = {})", GetPath(component), TypeNameOf(typeid(component)),
                       root->Name(), component.Owner().Id());
}

void SceneBehaviourExtensions::TellMissing(const platform::Component& component, std::string_view fieldName) {
    EngineLog::Error(fmt::format("<color=#FF0000><b>Field {} is missed on the object {}</b></color>", fieldName,
                                 GetFullName(component)));
}

void SceneBehaviourExtensions::FailWithout(const platform::SceneObject& object, std::string_view typeName) {
    Guard::Fail(fmt::format("Component on {} should not be null", GetPath(object)),
                fmt::format("game object should have components of type {}", typeName));
}

}   // namespace engine
