#include "screens/Register.h"

namespace screens {

void AddCards(engine::Host&) {}

}   // namespace screens
