#pragma once
#include "base/Event.h"

union SDL_Event;

namespace platform {

/// Keys for those who sit at a computer; nothing that a player needs may depend on one. It hears what no text field has
/// taken.
class Keyboard final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    struct Key {
        char Letter;   // 'd', as the key is marked
        bool IsLeftAltDown;
    };
    /// Once for each press, however long the key is held.
    base::Event<const Key&> Pressed;

    /// False: the event is none of a letter.
    bool Take(const SDL_Event& event);
};

}   // namespace platform
