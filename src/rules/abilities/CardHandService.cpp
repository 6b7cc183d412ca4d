/*
 * Holds the hero's slots, refills them from the deck and tells listeners about each change.
 */
#include "rules/abilities/CardHandService.h"

#include <algorithm>
#include <stdexcept>

#include "rules/abilities/CardDeckService.h"

namespace battle {

void HandSlot::SetAbilityCard(Ref<IAbilityCard> card) {
    // `old` keeps the previous card alive until the listeners have returned, as the event carries
    // only bare pointers.
    const Ref<IAbilityCard> old = std::exchange(_abilityCard, std::move(card));
    _cardChange.Raise({old.Get(), AbilityCard()});
}

CardHandService::CardHandService(CardDeckService& deck, std::span<const CardType> startHand,
                                 const IActionPointsRead& points)
    : _deck(deck), _points(points) {
    // Nobody can have subscribed yet, so these first slots have to be read from `CardsInHand`.
    for (const CardType type : startHand) AddSlot(type);
}

IHandSlot& CardHandService::AddSlot(CardType type) {
    IHandSlot& slot = *_cardsInHand.emplace_back(New<HandSlot>(_deck.TakeCard(type), _points));
    _slotAdded.Raise(slot);
    return slot;
}

void CardHandService::DropAndTakeCard(IHandSlot& slot, CardType type) {
    if (std::ranges::find(_cardsInHand, &slot, &Ref<IHandSlot>::Get) == _cardsInHand.end())
        throw std::invalid_argument("The slot belongs to another hand; take one of CardsInHand()");
    // The cast holds because every slot in the list was made by `AddSlot` as a `HandSlot`, which
    // the check above relies on.
    auto& own = static_cast<HandSlot&>(slot);
    // The old card goes first, so that a deck that has run empty can give it back.
    _deck.DropCard(own.Card());
    // With both piles empty before the drop, the card just dropped is drawn again.
    own.SetAbilityCard(_deck.TakeCard(type));
    _slotChange.Raise(slot);
}

void CardHandService::DropHand() {
    // Goes by index, since a listener that adds a slot may reallocate the vector and invalidate
    // iterators.
    for (std::size_t i = 0; i < _cardsInHand.size(); ++i) CardPlayed(*_cardsInHand[i]);
}

void CardHandService::UpdateSlots() {
    for (std::size_t i = 0; i < _cardsInHand.size(); ++i) static_cast<HandSlot&>(*_cardsInHand[i]).Refresh();
}

}   // namespace battle
