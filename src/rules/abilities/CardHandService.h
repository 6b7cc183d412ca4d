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
class CardHandService final : public virtual ICardHandService {
public:
    /// One slot for each entry of the start hand; `None` draws any card.
    CardHandService(ICardDeckService& deck, std::span<const CardType> startHand, const IActionPointsRead& points);

    std::span<const Ref<IHandSlot>> CardsInHand() const override { return _cardsInHand; }
    Event<IHandSlot&>& EventSlotChange() override { return _slotChange; }
    Event<IHandSlot&>& EventSlotAdded() override { return _slotAdded; }

    using ICardHandService::DropAndTakeCard;
    void DropAndTakeCard(IHandSlot& slot, CardType type) override;
    IHandSlot& AddSlot(CardType type) override;

    void DropHand();      // every slot, from the first to the last
    void UpdateSlots();   // every slot says that its card may have changed

private:
    ICardDeckService& _deck;
    const IActionPointsRead& _points;
    std::vector<Ref<IHandSlot>> _cardsInHand;   // all made here
    Event<IHandSlot&> _slotChange, _slotAdded;
};

}   // namespace battle
