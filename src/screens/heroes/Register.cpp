#include "screens/Register.h"

namespace screens {

void AddHeroes(engine::Host&) {}

}   // namespace screens
