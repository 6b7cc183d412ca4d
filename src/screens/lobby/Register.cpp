#include "screens/Register.h"

namespace screens {

void AddLobby(engine::Host&) {}

}   // namespace screens
