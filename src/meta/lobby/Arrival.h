#pragma once
#include <variant>

#include "meta/endless/Endless.h"
#include "meta/run/Run.h"

namespace meta {

struct UpdateParams {};   // the game was updated: its news come first

/// With what the player comes into the lobby.
using Arrival = std::variant<std::monostate, UpdateParams, DungeonResult, EndlessBattleResult>;

}   // namespace meta
