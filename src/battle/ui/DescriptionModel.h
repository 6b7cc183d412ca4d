#pragma once
#include <optional>
#include <string>
#include <utility>

#include "rules/Fwd.h"

namespace battle {

/// What the player may read about something on the map.
struct DescriptionModel {
    std::string Title, Description;            // terms
    std::optional<std::pair<int, int>> Hp;     // current and highest
    std::optional<int> Speed, Damage, Timer;   // of a chest: the turns until it leaves
};

/// None for what has nothing to tell: the hero, walls, bombs and what only lies there.
std::optional<DescriptionModel> GetDescriptionModel(ITileMapObject& object);

}   // namespace battle
