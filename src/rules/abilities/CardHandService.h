#pragma once
#include <vector>

#include "rules/abilities/IAbilityCard.h"
#include "rules/map/Health.h"

namespace battle {

class HandSlot final : public IHandSlot {
public:
    HandSlot(Ref<IAbilityCard> card, const IActionPointsRead& points) noexcept
        : _abilityCard(std::move(card)), _points(points) {}

    IAbilityCard* AbilityCard() const override { return _abilityCard.Get(); }
    bool EnoughAp() const override { return _abilityCard && _points.Point() >= _abilityCard->Cost(); }
    Event<CardChange>& EventCardChange() override { return _cardChange; }

    const Ref<IAbilityCard>& Card() const noexcept { return _abilityCard; }
    void SetAbilityCard(Ref<IAbilityCard> card);
    void Refresh() { _cardChange.Raise({AbilityCard(), AbilityCard()}); }

private:
    Ref<IAbilityCard> _abilityCard;   // the deck knows it too
    const IActionPointsRead& _points;
    Event<CardChange> _cardChange;
};

/// The cards that the hero holds. Slots are only ever added.
class CardHandService final : public virtual ICardHandReadOnly {
public:
    /// One slot for each entry of the start hand; `None` draws any card.
    CardHandService(CardDeckService& deck, std::span<const CardType> startHand, const IActionPointsRead& points);

    std::span<const Ref<IHandSlot>> CardsInHand() const override { return _cardsInHand; }
    Event<IHandSlot&>& EventSlotChange() override { return _slotChange; }
    Event<IHandSlot&>& EventSlotAdded() override { return _slotAdded; }

    /// The slot's card goes to the drop pile and a card is drawn in its place, of that kind if the draw pile has one.
    void DropAndTakeCard(IHandSlot& slot, CardType type);
    void DropAndTakeCard(CardType type) { DropAndTakeCard(*CardsInHand().front(), type); }   // in the first slot
    void CardPlayed(IHandSlot& slot) { DropAndTakeCard(slot, kAnyCard); }
    IHandSlot& AddSlot(CardType type);

    void DropHand();      // every slot, from the first to the last
    void UpdateSlots();   // every slot says that its card may have changed

private:
    CardDeckService& _deck;
    const IActionPointsRead& _points;
    std::vector<Ref<IHandSlot>> _cardsInHand;   // all made here
    Event<IHandSlot&> _slotChange, _slotAdded;
};

}   // namespace battle
