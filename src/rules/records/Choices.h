/*
 * Plain parameter records for the choices between floors and for card changes; none of them
 * carries out its own effect. ChoiceStatus fixes the kind of choice and the drop flag as template
 * arguments, so a concrete record adds only its own numbers. Each record passes itself up to
 * StatusRecord as Self, which gives it its own exact kind, while the interfaces it names let
 * callers find it by ability through dynamic_cast. The describe lists tell reflection which fields
 * a record has, so a new field must be added there too.
 */
#pragma once
// Statuses of cards, and what the player chose between two floors.
#include <optional>

#include "rules/CardKey.h"
#include "rules/Enums.h"
#include "rules/records/Always.h"
#include "rules/records/Status.h"

namespace battle {

/// Adds a card to the hero's deck and hand.
class ICardAddonStatus : public virtual IStatus {
public:
    virtual std::optional<battle::CardKey> GetCardKey() const = 0;
};
class IChangeCardLevelStatus : public virtual IStatus {
public:
    virtual int GetDeltaLevel() const = 0;
    /// None: every card whose first element is `Physic`.
    virtual std::optional<battle::CardType> GetCardType() const = 0;
};
/// A choice that the player took between two floors.
class IChoiceStatus : public virtual IStatus {
public:
    virtual ChoiceType GetType() const = 0;
    virtual bool GetDropAfterUse() const = 0;   // it acts at once, and is not kept
};
/// Changes the level of cards, or what the deck holds. No record does so yet.
class ICardLevelModifierStatus : public virtual IStatus {
public:
    virtual int GetDeltaLevel() const = 0;
};
class IDeckAddonStatus : public virtual IStatus {};

class ChangeCardLevelStatus : public StatusRecord<ChangeCardLevelStatus, IChangeCardLevelStatus> {
public:
    ChangeCardLevelStatus() = default;
    // CardType stays empty, so GetCardType returns none; the element can be read only from the
    // record itself, not through the interface.
    ChangeCardLevelStatus(int deltaLevel, EffectAttribute attribute) noexcept
        : DeltaLevel(deltaLevel), Attribute(attribute) {}
    // The type of the second argument picks the constructor: std::nullopt or a card type leads
    // here. Attribute then keeps its default, Physic.
    ChangeCardLevelStatus(int deltaLevel, std::optional<battle::CardType> cardType) noexcept
        : DeltaLevel(deltaLevel), CardType(cardType) {}
    int GetDeltaLevel() const override { return DeltaLevel; }
    std::optional<battle::CardType> GetCardType() const override { return CardType; }
    int DeltaLevel = 0;
    EffectAttribute Attribute = EffectAttribute::Physic;
    // The field hides the type of the same name inside the class, which is why the type is written
    // with battle:: throughout.
    std::optional<battle::CardType> CardType;
    BOOST_DESCRIBE_CLASS(ChangeCardLevelStatus, (), (DeltaLevel, Attribute, CardType), (), ())
};

// Interfaces become further virtual bases beside IChoiceStatus. They share one IStatus, so a cast
// from a held IStatus to any of them is unambiguous.
template <class Self, ChoiceType Choice, bool Drops, class... Interfaces>
class ChoiceStatus : public StatusRecord<Self, IChoiceStatus, Interfaces...> {
public:
    ChoiceType GetType() const override { return Type; }
    bool GetDropAfterUse() const override { return DropAfterUse; }
    // The two constants live here, but each record lists them again in its own describe macro: the
    // base list there is empty, so reflection would not find inherited fields by itself.
    Always<Choice> Type;
    Always<Drops> DropAfterUse;
};
// The only choice here with Drops set to true.
class HealingStatus : public ChoiceStatus<HealingStatus, ChoiceType::Healing, true> {
public:
    explicit HealingStatus(float percent = 0) noexcept : Percent(percent) {}
    float Percent = 0;
    BOOST_DESCRIBE_CLASS(HealingStatus, (), (Percent, Type, DropAfterUse), (), ())
};
class FastStartStatus : public ChoiceStatus<FastStartStatus, ChoiceType::FastStart, false, ITunableStatus> {
public:
    explicit FastStartStatus(int deltaAp = 0) noexcept : DeltaAp(deltaAp) {}
    // With a duration of 1, a controller that counts turns as those in Status.h do ends at the
    // first turn it counts, since 1 >= 1. ITunableStatus has no IncreaseDuration, so a second
    // record of this kind is not merged into the first.
    int GetDuration() const override { return Duration; }
    int DeltaAp = 0;
    Always<1> Duration;
    BOOST_DESCRIBE_CLASS(FastStartStatus, (), (DeltaAp, Duration, Type, DropAfterUse), (), ())
};
class RandomCardStatus : public ChoiceStatus<RandomCardStatus, ChoiceType::RandomCardInDeck, false, ICardAddonStatus> {
public:
    // Without an argument the record holds no key, and callers of GetCardKey must be ready for
    // none.
    explicit RandomCardStatus(std::optional<battle::CardKey> cardKey = {}) noexcept : CardKey(cardKey) {}
    std::optional<battle::CardKey> GetCardKey() const override { return CardKey; }
    std::optional<battle::CardKey> CardKey;
    BOOST_DESCRIBE_CLASS(RandomCardStatus, (), (CardKey, Type, DropAfterUse), (), ())
};
// Shares IChangeCardLevelStatus with ChangeCardLevelStatus, so a search by that interface finds
// both, while a search by exact kind tells them apart.
class RandomUpgradeStatus
    : public ChoiceStatus<RandomUpgradeStatus, ChoiceType::RandomUpgrade, false, IChangeCardLevelStatus> {
public:
    RandomUpgradeStatus() = default;
    RandomUpgradeStatus(int deltaLevel, std::optional<battle::CardType> cardType) noexcept
        : DeltaLevel(deltaLevel), CardType(cardType) {}
    int GetDeltaLevel() const override { return DeltaLevel; }
    std::optional<battle::CardType> GetCardType() const override { return CardType; }
    int DeltaLevel = 0;
    std::optional<battle::CardType> CardType;
    BOOST_DESCRIBE_CLASS(RandomUpgradeStatus, (), (DeltaLevel, CardType, Type, DropAfterUse), (), ())
};
// No interface exposes the two percentages, so a reader needs the concrete class.
class DecompositionStatus : public ChoiceStatus<DecompositionStatus, ChoiceType::Decomposition, false> {
public:
    DecompositionStatus() = default;
    DecompositionStatus(float healthDecreasePercent, float healPercent) noexcept
        : HealthDecreasePercent(healthDecreasePercent), HealPercent(healPercent) {}
    float HealthDecreasePercent = 0, HealPercent = 0;
    BOOST_DESCRIBE_CLASS(DecompositionStatus, (), (HealthDecreasePercent, HealPercent, Type, DropAfterUse), (), ())
};
class StiffeningStatus : public ChoiceStatus<StiffeningStatus, ChoiceType::Stiffening, false> {
public:
    StiffeningStatus() = default;
    StiffeningStatus(int numberOfAp, float healPercent) noexcept : NumberOfAp(numberOfAp), HealPercent(healPercent) {}
    int NumberOfAp = 0;
    float HealPercent = 0;
    BOOST_DESCRIBE_CLASS(StiffeningStatus, (), (NumberOfAp, HealPercent, Type, DropAfterUse), (), ())
};

}   // namespace battle
