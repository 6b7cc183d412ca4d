#include "meta/Register.h"

namespace meta {

void AddEndless(engine::Host&) {}

}   // namespace meta
