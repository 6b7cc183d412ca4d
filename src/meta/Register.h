#pragma once
#include "meta/Fwd.h"

namespace base {
class Container;
}

namespace platform {
class ContentCheck;
}

namespace meta {

/// The services of the game outside the battle, each found by its interfaces.
void RegisterMeta(Container& services);
/// The tables, as the game reads them.
void AddMetaChecks(platform::ContentCheck& check, Container& services);

}   // namespace meta
