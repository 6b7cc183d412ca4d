/*
 * Turns points of the scene into positions in the user interface, through whichever camera was set
 * last, and keeps one stretched rectangle there as a parent, made at the first request.
 */
#include "stage/view/effects/WorldOverlay.h"

#include "platform/scene/Scene.h"
#include "platform/scene/SceneCamera.h"
#include "platform/ui/UserInterface.h"

namespace battle {

void WorldOverlay::SetCamera(platform::SceneCamera* camera) { _camera = camera; }

platform::SceneObject& WorldOverlay::Root() {
    if (!_root) {
        _root = _ui.Root().GetScene().CreateRectangle("WorldOverlay", &_ui.Root());
        _root->Rect()->Stretch();
        _root->SetSiblingIndex(0);
    }
    return *_root;
}

glm::vec2 WorldOverlay::PointOf(const WorldPoint& point) const {
    // Without a camera the pixel is half the screen size: 1920 by 1080 gives (960, 540).
    return _ui.ToWorld(_camera ? glm::vec2(_camera->ToPixel(point)) : glm::vec2(_ui.ScreenPixels()) * 0.5f);
}

void WorldOverlay::Place(platform::SceneObject& rectangle, const WorldPoint& point) const {
    rectangle.Place().SetPosition({PointOf(point), 0});
}

}   // namespace battle
