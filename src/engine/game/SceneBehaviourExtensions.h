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
    /// With the root below which it stands, and the number of its object, which no other one ever has.
    static std::string GetFullName(const platform::Component& component);

    /// Logs that a part is missing that the template should have named. True: it is there.
    template <class T>
    static bool CheckRef(const platform::Component& component, const platform::Handle<T>& part,
                         std::string_view fieldName) {
        if (!part) TellMissing(component, fieldName);
        return static_cast<bool>(part);
    }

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
    /// All but the component itself; others on its own object count.
    template <class T>
    static std::vector<T*> GetComponentsInChildrenOnly(const platform::Component& component,
                                                       bool includeInactive = false) {
        std::vector<T*> found;
        component.Owner().CollectInChildren(found, includeInactive);
        std::erase_if(found, [&](const T* one) { return dynamic_cast<const platform::Component*>(one) == &component; });
        return found;
    }

private:
    static void TellMissing(const platform::Component& component, std::string_view fieldName);
    [[noreturn]] static void FailWithout(const platform::SceneObject& object, std::string_view typeName);
};

struct SceneObjectExtensions {
    /// The object's own one, or with `includeChildren` all in the order of the hierarchy, but for inactive objects.
    template <class T>
    static std::vector<T*> GetComponentList(const platform::SceneObject& object, bool includeChildren) {
        std::vector<T*> found;
        if (includeChildren) object.CollectInChildren(found);
        else if (T* own = object.Get<T>()) found.push_back(own);
        return found;
    }
};

}   // namespace engine
