/*
 * Makes scene views from templates and destroys them again. For TemplatesPath "views" and the view
 * BattleScene it loads "views/BattleScene".
 */
#include "engine/precedents/ScenePrecedent.h"

#include <stdexcept>

#include "engine/assets/IAssetProvider.h"
#include "platform/templates/Templates.h"

namespace engine {

ISceneView& SceneViewLoader::Load(std::string_view viewName, Container& services) {
    const std::string name = _config.TemplatesPath + "/" + std::string(viewName);
    platform::SceneObject& object =
        *_assets.LoadSceneObject(name, LoadingParams::Default, SceneObjectLoadingParams::Default);
    if (auto* view = object.Get<ISceneView>()) {
        // Injected before the view is returned, so its components have their services when
        // ScenePrecedent sets the presenter.
        _templates.Inject(object, services);
        return *view;
    }
    // Nobody else knows of this instance yet, so it would stay in the scene after the throw.
    object.Destroy();
    throw std::runtime_error("The root of the template " + name + " needs the component " + std::string(viewName));
}

void SceneViewLoader::Free(ISceneView& view) { view.GetSceneObject().Destroy(); }

}   // namespace engine
