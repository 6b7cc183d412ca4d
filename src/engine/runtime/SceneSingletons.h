#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/TypeName.h"
#include "engine/Fwd.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class UserInterface;
}   // namespace platform

namespace engine {

class IAssetProvider;
class TickableManager;

/// The base of a component of which there is one in the program, such as a tool for developers.
class SingletonSceneObject : public platform::Component {
protected:
    /// When it has become the one; its own parts are there already.
    virtual void Init() {}
    /// When it is destroyed, after its `OnDestroy`, but not when the whole program ends.
    virtual void DeInit() {}

    void OnStart() override;
    void OnQuit() override;

private:
    friend class SceneSingletons;
    bool _isInstance = false;
};

/// Makes those components. The first use takes the template scripts/NAME, named after the class, into the user
/// interface; one whose object was destroyed is made again. One that is an `ITickable` is ticked.
class SceneSingletons final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    SceneSingletons(IAssetProvider& assets, platform::UserInterface& ui, TickableManager& ticks)
        : _assets(assets), _ui(ui), _ticks(ticks) {}

    template <class T>
    T& Get() {
        if (T* live = TryGet<T>()) return *live;
        platform::SceneObject& object = MakeFrom(TemplatePath<T>(), TypeName<T>());
        T* made = object.Get<T>();
        if (!made) object.Destroy(), FailWithout(TypeName<T>(), TemplatePath<T>());
        Install(KeyOf<T>(), *made);
        return *made;
    }
    /// Never makes one.
    template <class T>
    T* TryGet() const {
        const auto found = _instances.find(KeyOf<T>());
        return found == _instances.end() ? nullptr : dynamic_cast<T*>(found->second.Get());
    }
    /// For one that was made elsewhere. It moves to the others. Refused while there is one.
    template <class T>
    void SetInstance(T& instance) {
        if (TryGet<T>()) FailTwice(TypeName<T>());
        Install(KeyOf<T>(), instance);
    }
    /// Only to read how it is authored: while there is none, the answer is the template's own component.
    template <class T>
    const T& GetComponentOnly() {
        if (const T* live = TryGet<T>()) return *live;
        const T* authored = Original(TemplatePath<T>(), TypeName<T>()).template Get<T>();
        if (!authored) FailWithout(TypeName<T>(), TemplatePath<T>());
        return *authored;
    }
    template <class T>
    void Free() {
        if (T* live = TryGet<T>()) live->Owner().Destroy();
    }

    template <class T>
    static std::string TemplatePath() {
        return TemplatePathOf(TypeName<T>());
    }
    static std::string TemplatePathOf(std::string_view typeName) {
        return "scripts/" + std::string(WithoutNamespace(typeName));
    }

    // For those that are made and ended by hand, of ManualSingletons.h
    IAssetProvider& Assets() const noexcept { return _assets; }
    TickableManager& Ticks() const noexcept { return _ticks; }
    /// Below which they all stand.
    platform::SceneObject& Holder();

private:
    platform::SceneObject& MakeFrom(const std::string& path, std::string_view typeName);
    platform::SceneObject& Original(const std::string& path, std::string_view typeName);
    void Install(TypeKey type, SingletonSceneObject& component);
    void Release(SingletonSceneObject& component);
    [[noreturn]] static void FailWithout(std::string_view typeName, const std::string& path);
    [[noreturn]] static void FailTwice(std::string_view typeName);

    IAssetProvider& _assets;
    platform::UserInterface& _ui;
    TickableManager& _ticks;
    platform::Handle<platform::SceneObject> _holder;
    std::unordered_map<TypeKey, platform::Handle<SingletonSceneObject>> _instances;
};

}   // namespace engine
