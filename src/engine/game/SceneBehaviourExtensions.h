#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/TypeName.h"
#include "engine/Fwd.h"
#include "platform/scene/SceneObject.h"

namespace engine {

/// Where things stand in the scene, for messages, and components by their place.
struct SceneBehaviourExtensions {
    /// "/Root/Panel/Buy (platform::Button)", also after the end, when it says so.
    static std::string GetPath(const platform::Component& component);
    static std::string GetPath(const platform::SceneObject& object);

    /// An object without such a component is an error that names both.
    template <class T>
    static T& GetComponentSafe(platform::SceneObject& object) {
        T* component = object.Get<T>();
        if (!component) FailWithout(object, TypeName<T>());
        return *component;
    }
    /// Those below the object, in hierarchy order, but none of its own.
    template <class T>
    static std::vector<T*> GetComponentsInChildrenOnly(const platform::SceneObject& object,
                                                       bool includeInactive = false) {
        std::vector<T*> found;
        for (const auto& child : object.Children()) child->CollectInChildren(found, includeInactive);
        return found;
    }

private:
    [[noreturn]] static void FailWithout(const platform::SceneObject& object, std::string_view typeName);
};

}   // namespace engine
