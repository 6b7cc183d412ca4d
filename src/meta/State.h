#pragma once
// What the saved records of all features are written with. Each feature keeps its own in its `State.h`, and
// `save/SaveDocument.h` puts them together. The names of the members are the names in the file, and their defaults are
// what an old file leaves open.
//
// Services keep references to these records. Change them in place, and keep what grows in a std::list.
#include <cstdint>
#include <list>
#include <optional>
#include <string>
#include <vector>

#include "base/Clock.h"
#include "engine/save/SaveStorage.h"
#include "meta/Enums.h"
#include "meta/Fwd.h"

namespace meta {

using engine::ISingletonState;

/// A moment as the number of 100 ns since year 1, on the player's own clock.
using Ticks = std::int64_t;

}   // namespace meta
