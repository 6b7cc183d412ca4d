#pragma once
// The endless mode, climbed by players whose decks grow with the campaign meanwhile.
#include "Runs.h"

namespace balance {

/// One hundred points of rating.
struct TowerStage {
    int Battles = 0, Won = 0, Turns = 0, Health = 0;   // the last two add up over victories; health in percent
    int Day = 0;                                       // when it was passed
    int Soft = 0, Hard = 0, Cards = 0;                 // what the tower has given until then
};

/// Fights until the rating is 1,000, or until it has become clear that it never will be.
std::vector<TowerStage> ClimbTower(const std::vector<DeckDef>& decks, PlayerKind player, std::uint32_t seed);

}   // namespace balance
