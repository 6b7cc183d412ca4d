#pragma once
#include <vector>

#include "rules/CardStats.h"

namespace battle {

/// The deck and hand that a battle begins with: the hero's cards as his statuses change them, or a tutorial's.
class BattleStartCardSet final : public virtual Object {
public:
    BattleStartCardSet(const ICardsService& cards, const HeroModel& hero, ITutorialController& tutorial);

    std::vector<CardStatsModel> Deck;
    std::vector<CardType> Hand;   // one for each slot; `None` draws any card
};

}   // namespace battle
