#pragma once
#include <span>
#include <vector>

#include "rules/Disposable.h"
#include "rules/abilities/AbilityModel.h"

namespace battle {

/// The cards of one battle: draw pile, drop pile and the cards in hand. Each card is in exactly one of them.
class CardDeckService final : public virtual IDisposable {
public:
    /// The calculators are the hero's and outlive the deck.
    CardDeckService(const ICardsService& cards, std::span<const CardStatsModel> startDeck,
                    const CardCostCalculator& cost, const AbilityDamageCalculator& damage, Random& random);

    void AddCard(CardKey key);   // at the bottom of the draw pile
    /// The first card of that kind from the top, else the top card; none when both piles are empty.
    Ref<IAbilityCard> TakeCard(CardType type);
    void DropCard(const Ref<IAbilityCard>& card);
    void ReturnDropToDeck();   // and shuffles
    void RemoveCardFromDeck(const Ref<IAbilityCard>& card);

    void OnStartOfTurn() { ReturnDropToDeck(); }
    void Dispose() override;

    // Debug switches, for the cards that the battle began with
    void SetSuperDamageCard(bool on);
    void SetFreeCard(bool on);

private:
    using Pile = std::vector<Ref<IAbilityCard>>;
    Ref<IAbilityCard> MakeCard(const CardStatsModel& stats) const;
    void Move(Ref<IAbilityCard> card, Pile& pile);

    const ICardsService& _cards;
    const CardCostCalculator& _cost;
    const AbilityDamageCalculator& _damage;
    Random& _random;
    Pile _abilityCards;   // those that the battle began with, wherever they lie now
    Pile _mainDeck, _dropDeck, _takenCards;
};

}   // namespace battle
