/*
 * Makes the guardroom known to the host in two halves: the scene and button views go to the
 * component table, and the presenters that drive them go to the registry.
 */
#include "app/guardroom/Register.h"

#include "app/guardroom/Guardroom.h"
#include "engine/Host.h"
#include "platform/animator/FigureAnimator.h"
#include "platform/audio/Audio.h"
#include "platform/input/BoxCollider.h"
#include "platform/input/PointerStreams.h"
#include "platform/scene/SceneCamera.h"
#include "platform/templates/Bind.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Button.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"

namespace app {

void RegisterGuardroom(engine::Host& host) {
    host.Components.Add<Guardroom>();
    host.Components.Add<GuardroomScreen>();
    host.Registry.Add<GuardroomPresenter>();
    host.Registry.Add<GuardroomScreenPresenter>();
}

}   // namespace app
