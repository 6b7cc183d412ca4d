#include "screens/Register.h"

namespace screens {

void AddRun(engine::Host&) {}

}   // namespace screens
