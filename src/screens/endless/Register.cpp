#include "screens/Register.h"

namespace screens {

void AddEndless(engine::Host&) {}

}   // namespace screens
