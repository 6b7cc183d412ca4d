/*
 * Loads components that exist once from their templates, puts them below one holder object and
 * sees them through to their end. `Install` is the common way in, for those made here and those
 * handed over: it records the component, has it ticked and calls its `Init`. The destroy token
 * leads to `Release`, which undoes this. `_isInstance` marks the time between the two, and
 * whichever of `Release` and `OnQuit` comes first clears it, so the end is handled once.
 */
#include "engine/runtime/SceneSingletons.h"

#include <fmt/format.h>

#include <stdexcept>

#include "base/checks/AssertBuild.h"
#include "base/log/EngineLog.h"
#include "engine/assets/IAssetProvider.h"
#include "engine/runtime/InitUtils.h"
#include "engine/runtime/TickableManager.h"
#include "platform/assets/TextLines.h"
#include "platform/scene/Scene.h"
#include "platform/ui/UserInterface.h"

namespace engine {

void SingletonSceneObject::OnStart() {
    // Set by `Install`; a component that starts without it came into the scene some other way.
    if (_isInstance) return;
    EngineLog::Error(
        fmt::format("You must remove the object '{}' from the scene. This object automatic loaded from "
                    "'{}'!",
                    Owner().Name(), SceneSingletons::TemplatePathOf(TypeNameOf(typeid(*this)))));
}

void SingletonSceneObject::OnQuit() {
    // With the flag cleared, a later `Release` returns at once and touches neither the ticks nor
    // `DeInit`.
    if (std::exchange(_isInstance, false)) InitUtils::ValidateDeInit(*this);   // the services go before it does
}

platform::SceneObject& SceneSingletons::Holder() {
    // Made on first use, and again if the handle has become empty.
    if (!_holder) _holder = _ui.Root().GetScene().CreateRectangle("SceneSingletons", &_ui.Root());
    return *_holder;
}

platform::SceneObject& SceneSingletons::MakeFrom(const std::string& path, std::string_view typeName) {
    Original(path, typeName);   // says what is wrong with it
    return *_assets.LoadSceneObject(path, LoadingParams::Default, {.Parent = &Holder(), .WorldPositionStays = false});
}

platform::SceneObject& SceneSingletons::Original(const std::string& path, std::string_view typeName) {
    platform::SceneObject* original = nullptr;
    try {
        original = _assets.LoadSceneObject(path, LoadingParams::DefaultUnimportant, SceneObjectLoadingParams::Template);
    } catch (const platform::ContentError& error) {
        throw std::runtime_error(fmt::format("Resource '{}' not a template! {}", path, error.what()));
    }
    // Two failures are told apart: content that can't serve as a template throws above, while a
    // null result means nothing was found at the path.
    if (original) return *original;
    throw std::runtime_error(
        fmt::format("Resource '{}' is not found! You must specify the path to the template in the "
                    "static constructor '{}'!",
                    path, typeName));
}

void SceneSingletons::Install(TypeKey type, SingletonSceneObject& component) {
    // One from `MakeFrom` was loaded below the holder already; one from `SetInstance` may stand
    // anywhere.
    if (component.Owner().Parent() != &Holder()) component.Owner().SetParent(&Holder());
    // Recorded before `Init` runs, so an `Init` that asks for its own class finds this component
    // instead of making a second one.
    _instances[type] = component;
    component._isInstance = true;
    component.DestroyToken().Register([this, &component] { Release(component); });
    _ticks.Register(component);
    InitUtils::ValidateInit(component);
    component.Init();
}

void SceneSingletons::Release(SingletonSceneObject& component) {
    if (!std::exchange(component._isInstance, false)) return;   // the program ends
    // Out of the ticks first, so that no tick reaches a component after its `DeInit`.
    _ticks.Deregister(component);
    component.DeInit();
    InitUtils::ValidateDeInit(component);
}

void SceneSingletons::FailWithout(std::string_view typeName, const std::string& path) {
    throw std::runtime_error(fmt::format("Component '{}' is not found in template '{}'!", typeName, path));
}

void SceneSingletons::FailTwice(std::string_view typeName) {
    throw std::logic_error(fmt::format("zk_instance is already inited! {}", typeName));
}

}   // namespace engine
