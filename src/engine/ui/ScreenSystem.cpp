/*
 * Builds what all screens share and registers it in the given container. One stretched rectangle
 * under the interface's root becomes the parent of the layers, and the gate works on that
 * rectangle's canvas group, so it reaches all of them at once.
 */
#include "engine/ui/ScreenSystem.h"

#include "engine/ui/InteractableGates.h"
#include "engine/ui/ScreenPool.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UserInterface.h"

namespace engine {

void ScreenSystem::Install(Container& container) {
    const Object::ScopeGuard scope(&container);
    platform::SceneObject& root = _ui.Root();
    platform::SceneObject& screens = root.GetScene().CreateRectangle("Screens", &root);
    screens.Rect()->Stretch();
    auto& group = screens.AddComponent<platform::CanvasGroup>(_ui);

    container.Instance<UiLayersFactory, IUiLayerService>(New<UiLayersFactory>(_ui, screens, _config.LayerConfigs));
    // ScreenPool keeps only a reference to this pool, so the pool must outlive it.
    const auto pool = New<UiPool>(_poolConfig, _templates, root);
    container.Instance<UiPool, IUiPool>(pool);
    container.Instance<ScreenPool, IScreenPool>(New<ScreenPool>(*pool, _templates, _config.TemplatePath));
    container.Instance<UiInteractableGate, IUiInteractableGate>(New<UiInteractableGate>(group, _frames));
}

}   // namespace engine
