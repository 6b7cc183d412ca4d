/*
 * Adds the camera, the collider, both animators and the views of figure, room and lamp to the
 * component table by type alone, so another scene component needs its own line here.
 */
#include "platform/animator/Register.h"

#include "platform/animator/ClipAnimator.h"
#include "platform/animator/FigureAnimator.h"
#include "platform/input/BoxCollider.h"
#include "platform/scene/SceneCamera.h"
#include "platform/templates/Bind.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/FigureView.h"
#include "platform/world/World.h"

namespace platform {

void RegisterSceneComponents(ComponentTable& table) {
    table.Add<SceneCamera>();
    table.Add<BoxCollider>();
    table.Add<FigureAnimator>();
    table.Add<ClipAnimator>();
    table.Add<FigureView>();
    table.Add<RoomView>();
    table.Add<LampView>();
}

}   // namespace platform
