#include "screens/Register.h"

namespace screens {

void AddPlayer(engine::Host&) {}

}   // namespace screens
