#include "meta/Register.h"

namespace meta {

void AddLobby(engine::Host&) {}

}   // namespace meta
