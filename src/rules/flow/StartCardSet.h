/*
 * Keeps the deck and the hand with which a battle starts, and hands both out as const references
 * that live as long as this object.
 */
#pragma once
#include "rules/BattleRun.h"
#include "rules/flow/ITutorialController.h"

namespace battle {

class BattleStartCardSet final : public virtual IBattleStartCardSet {
public:
    BattleStartCardSet(const ICardsService& cards, const HeroModel& hero, ITutorialController& tutorial);
    const std::vector<CardStats>& Deck() const override { return _deck; }
    const std::vector<CardType>& Hand() const override { return _hand; }

private:
    std::vector<CardStats> _deck;
    std::vector<CardType> _hand;
};

}   // namespace battle
