#include "meta/Register.h"

namespace meta {

void AddShop(engine::Host&) {}

}   // namespace meta
