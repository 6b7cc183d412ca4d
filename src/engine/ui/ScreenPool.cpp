/*
 * Lends screen views from a shared object pool and takes them back. Rent and Return work on one
 * table keyed by object id, which remembers the template each view came from and the container
 * that last injected it.
 */
#include "engine/ui/ScreenPool.h"

#include <stdexcept>

#include "platform/scene/SceneObject.h"
#include "platform/templates/Templates.h"

namespace engine {

IScreenView& ScreenPool::Rent(const std::string& viewName, platform::SceneObject& parent, Container& services) {
    const std::string name = _folder + viewName;
    platform::SceneObject& object = _sceneObjectPool.Rent(name, &parent);
    auto* view = object.Get<IScreenView>();
    if (!view) throw std::runtime_error("The root of the template " + name + " needs the component " + viewName);
    ScreenInfo& info = _screenInfos[object.Id()];
    info.Template = name;
    // A view that comes back to the same container keeps its services; only a different container
    // injects again.
    if (info.InjectedFrom.Get() != &services) {
        info.InjectedFrom = &services;
        _templates.Inject(object, services);
    }
    return *view;
}

void ScreenPool::Return(IScreenView& view) {
    view.SetPresenter(nullptr);
    platform::SceneObject& object = view.Transform();
    const auto info = _screenInfos.find(object.Id());
    if (info == _screenInfos.end()) throw std::invalid_argument("This view was not rented here: " + object.Name());
    // Keeps the object alive through the pool's Return, so that IsDestroyed can still be asked.
    // The entry of a surviving object stays, or its next Rent would inject again needlessly.
    const Ref<platform::SceneObject> keep(&object);
    _sceneObjectPool.Return(info->second.Template, object);
    if (object.IsDestroyed()) _screenInfos.erase(info);
}

}   // namespace engine
