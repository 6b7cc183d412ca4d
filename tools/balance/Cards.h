#pragma once
// What each card is worth in a dungeon.
#include <string>
#include <vector>

namespace balance {

/// Prints how often a careful player wins the dungeon with two copies of a card in place of two plain blows, for each
/// of these cards, or for all.
void MeasureCards(const std::string& dungeon, int tries, const std::vector<std::string>& cards);

}   // namespace balance
