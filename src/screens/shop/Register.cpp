#include "screens/Register.h"

namespace screens {

void AddShop(engine::Host&) {}

}   // namespace screens
