/*
 * Enters the platform's shared services, from the scene to the audio, into the caller's container
 * by type alone, with no instance or argument handed over here.
 */
#include "platform/Register.h"

#include "base/Container.h"
#include "platform/animator/AnimationLibrary.h"
#include "platform/audio/Audio.h"
#include "platform/input/BoxCollider.h"
#include "platform/input/Keyboard.h"
#include "platform/input/PointerInput.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/TextField.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"

namespace platform {

// The header only forward-declares Container, so the template calls below need its full definition
// from base/Container.h.
void RegisterPlatform(base::Container& services) {
    services.Single<Scene>();
    services.Single<SceneSurface>();
    services.Single<World>();
    services.Single<AnimationLibrary>();
    services.Single<Tweens>();
    services.Single<Fonts>();
    services.Single<StyleSheet>();
    services.Single<UserInterface>();
    services.Single<PointerInput>();
    services.Single<Keyboard>();
    services.Single<TextFocus>();
    services.Single<Audio>();
}

}   // namespace platform
