/*
 * Keeps the cards of a battle in three piles and moves them between draw pile, drop pile and hand.
 * Draws, drops and removals all go through `Move`, which keeps a card from lying in two piles.
 */
#include "rules/abilities/CardDeckService.h"

#include <algorithm>

#include "base/Random.h"

namespace battle {

CardDeckService::CardDeckService(const ICardsService& cards, std::span<const CardStatsModel> startDeck,
                                 const CardCostCalculator& cost, const AbilityDamageCalculator& damage, Random& random)
    : _cards(cards), _cost(cost), _damage(damage), _random(random) {
    for (const CardStatsModel& stats : startDeck) _abilityCards.push_back(MakeCard(stats));
    // Both lists share the same card objects, so the debug switches reach a start card in whatever
    // pile it lies. Cards from `AddCard` are not in `_abilityCards`.
    _mainDeck = _abilityCards;
    _random.Shuffle(_mainDeck);
}

Ref<IAbilityCard> CardDeckService::MakeCard(const CardStatsModel& stats) const {
    return New<AbilityModel>(stats, _cost, _damage);
}

/// However a caller got hold of the card: it lies in one pile afterwards.
void CardDeckService::Move(Ref<IAbilityCard> card, Pile& to) {
    // An empty hand slot drops a null card, which must not enter a pile.
    if (!card) return;
    for (Pile* pile : {&_mainDeck, &_dropDeck, &_takenCards}) std::erase(*pile, card);
    to.push_back(std::move(card));
}

void CardDeckService::AddCard(CardKey key) { _mainDeck.push_back(MakeCard(_cards.GetStats(key))); }

Ref<IAbilityCard> CardDeckService::TakeCard(CardType type) {
    if (_mainDeck.empty()) ReturnDropToDeck();
    // Still empty after the drop pile came back: there is nothing left to draw.
    if (_mainDeck.empty()) return nullptr;
    const auto found = std::ranges::find(_mainDeck, type, [](const auto& card) { return card->Type(); });
    // Held by value, because `Move` erases the pile's own element.
    const Ref<IAbilityCard> card = found == _mainDeck.end() ? _mainDeck.front() : *found;
    Move(card, _takenCards);
    return card;
}

void CardDeckService::DropCard(const Ref<IAbilityCard>& card) { Move(card, _dropDeck); }
void CardDeckService::RemoveCardFromDeck(const Ref<IAbilityCard>& card) { Move(card, _takenCards); }

void CardDeckService::ReturnDropToDeck() {
    _mainDeck.insert(_mainDeck.end(), _dropDeck.begin(), _dropDeck.end());
    _dropDeck.clear();
    // Shuffles the whole draw pile, including cards that were already in it; those in hand stay
    // there.
    _random.Shuffle(_mainDeck);
}

void CardDeckService::Dispose() {
    for (Pile* pile : {&_mainDeck, &_dropDeck, &_takenCards}) pile->clear();
}

void CardDeckService::SetSuperDamageCard(bool on) {
    for (const auto& card : _abilityCards) card->SetSuperDamageCard(on);
}
void CardDeckService::SetFreeCard(bool on) {
    for (const auto& card : _abilityCards) card->SetFreeCard(on);
}

}   // namespace battle
