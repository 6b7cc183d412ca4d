#pragma once
#include <span>

#include "base/Event.h"
#include "rules/CardStats.h"

namespace battle {

/// A card as the hero holds it. Cost and damage are computed when they are read, so buffs and discounts show at once.
class IAbilityCard : public virtual Object {
public:
    virtual const CardStatsModel& Stats() const = 0;
    CardType Type() const { return Stats().Type; }
    int Level() const { return Stats().Level; }

    virtual int MainValue() const = 0;
    virtual int Damage() const = 0;   // after the hero's buffs
    virtual int Cost() const = 0;     // after discounts
    int RawCost() const { return Stats().Cost; }
    virtual bool HasDiscount() const = 0;
    virtual bool HasDamageBuff() const = 0;

    // Debug switches
    virtual void SetSuperDamageCard(bool on) = 0;
    virtual void SetFreeCard(bool on) = 0;
};

/// A buff of the hero's cards.
class IAbilityDamageModificator : public virtual Object {
public:
    virtual int Modify(const IAbilityCard& card, int damage) const = 0;
    /// Acts before all others; of several such only the first added one acts.
    virtual bool AppliesFirst() const { return false; }
};

/// One place of the hand.
class IHandSlot : public virtual Object {
public:
    struct CardChange {
        IAbilityCard* OldCard = nullptr;
        IAbilityCard* NewCard = nullptr;   // the same card when its numbers or usability may have changed
    };
    /// None when deck and drop pile had no card left.
    virtual IAbilityCard* AbilityCard() const = 0;
    virtual bool EnoughAp() const = 0;   // an empty slot never has
    virtual Event<CardChange>& EventCardChange() = 0;
};

class ICardHandReadOnly : public virtual Object {
public:
    virtual std::span<const Ref<IHandSlot>> CardsInHand() const = 0;
    const Ref<IHandSlot>& GetCardByIndex(std::size_t index) const { return CardsInHand()[index]; }
    virtual Event<IHandSlot&>& EventSlotChange() = 0;   // it has received a new card
    virtual Event<IHandSlot&>& EventSlotAdded() = 0;
};

}   // namespace battle
