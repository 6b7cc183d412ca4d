#pragma once
#include "Situation.h"
#include "rules/map/TileMapArea.h"

namespace battle {

/// One way to use a card: from there, aimed so.
struct Choice {
    const AbilityController& Ability;
    Situation::Stand Stand;
    TilePosition Aim;
    TileMapArea Area;   // what it hits
};

/// What comes of it, in points of health: theirs, or his own that he keeps.
struct Outcome {
    float Value = 0;
    Gone Rid;            // of whom it rids him for the turn to come
    TilePosition Rest;   // where he stands afterwards
    int PointsLeft = 0;
    int Refund = 0;   // points that come back
};

/// None when nothing would come of it. Raises for a kind of card that has no row in the table: without one the tool
/// would tell a number that means nothing.
std::optional<Outcome> WorthOf(const Situation& now, const Choice& choice);

}   // namespace battle
