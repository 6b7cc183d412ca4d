#include "screens/Register.h"

namespace screens {

void AddWorlds(engine::Host&) {}

}   // namespace screens
