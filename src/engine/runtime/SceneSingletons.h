#pragma once
#include <string_view>
#include <unordered_map>

#include "base/TypeName.h"
#include "engine/Fwd.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Scene;
class Templates;
class UserInterface;
}   // namespace platform

namespace engine {

/// Components of which there is one in the program, such as tools for developers. The first use makes it from the
/// template scripts/NAME, named after its class, in the user interface; one whose object was destroyed is made again.
class SceneSingletons final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    SceneSingletons(platform::Scene& scene, platform::Templates& templates, platform::UserInterface& ui)
        : _scene(scene), _templates(templates), _ui(ui) {}

    template <class T>
    T& Get() {
        if (T* live = TryGet<T>()) return *live;
        platform::SceneObject& object = Make(TypeName<T>());
        T* made = object.Get<T>();
        if (!made) Fail(object, TypeName<T>());
        _instances[KeyOf<T>()] = made;
        return *made;
    }
    /// Never makes one.
    template <class T>
    T* TryGet() const {
        const auto found = _instances.find(KeyOf<T>());
        return found == _instances.end() ? nullptr : dynamic_cast<T*>(found->second.Get());
    }
    template <class T>
    void Free() {
        if (T* live = TryGet<T>()) live->Owner().Destroy();
    }

private:
    platform::SceneObject& Make(std::string_view typeName);
    [[noreturn]] static void Fail(platform::SceneObject& object, std::string_view typeName);

    platform::Scene& _scene;
    platform::Templates& _templates;
    platform::UserInterface& _ui;
    platform::Handle<platform::SceneObject> _holder;
    std::unordered_map<TypeKey, platform::Handle<platform::Component>> _instances;
};

}   // namespace engine
