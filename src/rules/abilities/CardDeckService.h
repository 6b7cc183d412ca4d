#pragma once
#include <span>
#include <vector>

#include "rules/Disposable.h"
#include "rules/abilities/AbilityModel.h"

namespace base {
class Random;
}

namespace battle {

/// The cards of one battle. Makes them, and remembers which pile each lies in.
class CardDeckService final : public virtual ICardDeckService, public virtual IDisposable {
public:
    /// The calculators are the hero's and outlive the deck.
    CardDeckService(const ICardsService& cards, std::span<const CardStats> startDeck, const CardCostCalculator& cost,
                    const IAbilityDamageCalculator& damage, Random& random);

    void AddCard(CardKey key) override;
    Ref<IAbilityCard> TakeCard(CardType type) override;
    void DropCard(const Ref<IAbilityCard>& card) override;
    void ReturnDropToDeck() override;
    void RemoveCardFromDeck(const Ref<IAbilityCard>& card) override;

    void OnStartOfTurn() { ReturnDropToDeck(); }
    void Dispose() override;

    // Debug switches, for the cards that the battle began with
    void SetSuperDamageCard(bool on);
    void SetFreeCard(bool on);

private:
    using Pile = std::vector<Ref<IAbilityCard>>;
    Ref<IAbilityCard> MakeCard(const CardStats& stats) const;
    void Move(Ref<IAbilityCard> card, Pile& pile);

    const ICardsService& _cards;
    const CardCostCalculator& _cost;
    const IAbilityDamageCalculator& _damage;
    Random& _random;
    Pile _abilityCards;   // those that the battle began with, wherever they lie now
    Pile _mainDeck, _dropDeck, _takenCards;
};

}   // namespace battle
