/*
 * Takes the keys a to z on their way down and raises `Pressed`; repeats of a held key are taken
 * silently.
 */
#include "platform/input/Keyboard.h"

#include <SDL.h>

namespace platform {

bool Keyboard::Take(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN) return false;
    const SDL_Keysym& key = event.key.keysym;
    if (key.sym < SDLK_a || key.sym > SDLK_z) return false;
    if (event.key.repeat == 0) Pressed.Raise({static_cast<char>(key.sym), (key.mod & KMOD_LALT) != 0});
    return true;
}

}   // namespace platform
