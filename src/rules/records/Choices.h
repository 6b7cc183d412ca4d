#pragma once
// Statuses of cards, and what the player chose between two floors.
#include <optional>

#include "rules/CardKey.h"
#include "rules/Enums.h"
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
    virtual bool DropAfterUse() const { return false; }
};

class ChangeCardLevelStatus : public StatusRecord<ChangeCardLevelStatus, IChangeCardLevelStatus> {
public:
    ChangeCardLevelStatus() = default;
    ChangeCardLevelStatus(int deltaLevel, EffectAttribute attribute) noexcept
        : DeltaLevel(deltaLevel), Attribute(attribute) {}
    ChangeCardLevelStatus(int deltaLevel, std::optional<battle::CardType> cardType) noexcept
        : DeltaLevel(deltaLevel), CardType(cardType) {}
    int GetDeltaLevel() const override { return DeltaLevel; }
    std::optional<battle::CardType> GetCardType() const override { return CardType; }
    int DeltaLevel = 0;
    EffectAttribute Attribute = EffectAttribute::Physic;
    std::optional<battle::CardType> CardType;
    BOOST_DESCRIBE_CLASS(ChangeCardLevelStatus, (), (DeltaLevel, Attribute, CardType), (), ())
};

template <class Self, ChoiceType Choice, class... Interfaces>
class ChoiceStatus : public StatusRecord<Self, IChoiceStatus, Interfaces...> {
public:
    ChoiceType GetType() const override { return Choice; }
};
class HealingStatus : public ChoiceStatus<HealingStatus, ChoiceType::Healing> {
public:
    explicit HealingStatus(float percent = 0) noexcept : Percent(percent) {}
    bool DropAfterUse() const override { return true; }
    float Percent = 0;
    BOOST_DESCRIBE_CLASS(HealingStatus, (), (Percent), (), ())
};
class FastStartStatus : public ChoiceStatus<FastStartStatus, ChoiceType::FastStart, ITunableStatus> {
public:
    explicit FastStartStatus(int deltaAp = 0) noexcept : DeltaAp(deltaAp) {}
    int GetDuration() const override { return 1; }
    int DeltaAp = 0;
    BOOST_DESCRIBE_CLASS(FastStartStatus, (), (DeltaAp), (), ())
};
class RandomCardStatus : public ChoiceStatus<RandomCardStatus, ChoiceType::RandomCardInDeck, ICardAddonStatus> {
public:
    explicit RandomCardStatus(std::optional<battle::CardKey> cardKey = {}) noexcept : CardKey(cardKey) {}
    std::optional<battle::CardKey> GetCardKey() const override { return CardKey; }
    std::optional<battle::CardKey> CardKey;
    BOOST_DESCRIBE_CLASS(RandomCardStatus, (), (CardKey), (), ())
};
class RandomUpgradeStatus
    : public ChoiceStatus<RandomUpgradeStatus, ChoiceType::RandomUpgrade, IChangeCardLevelStatus> {
public:
    RandomUpgradeStatus() = default;
    RandomUpgradeStatus(int deltaLevel, std::optional<battle::CardType> cardType) noexcept
        : DeltaLevel(deltaLevel), CardType(cardType) {}
    int GetDeltaLevel() const override { return DeltaLevel; }
    std::optional<battle::CardType> GetCardType() const override { return CardType; }
    int DeltaLevel = 0;
    std::optional<battle::CardType> CardType;
    BOOST_DESCRIBE_CLASS(RandomUpgradeStatus, (), (DeltaLevel, CardType), (), ())
};
class DecompositionStatus : public ChoiceStatus<DecompositionStatus, ChoiceType::Decomposition> {
public:
    DecompositionStatus() = default;
    DecompositionStatus(float healthDecreasePercent, float healPercent) noexcept
        : HealthDecreasePercent(healthDecreasePercent), HealPercent(healPercent) {}
    float HealthDecreasePercent = 0, HealPercent = 0;
    BOOST_DESCRIBE_CLASS(DecompositionStatus, (), (HealthDecreasePercent, HealPercent), (), ())
};
class StiffeningStatus : public ChoiceStatus<StiffeningStatus, ChoiceType::Stiffening> {
public:
    StiffeningStatus() = default;
    StiffeningStatus(int numberOfAp, float healPercent) noexcept : NumberOfAp(numberOfAp), HealPercent(healPercent) {}
    int NumberOfAp = 0;
    float HealPercent = 0;
    BOOST_DESCRIBE_CLASS(StiffeningStatus, (), (NumberOfAp, HealPercent), (), ())
};

}   // namespace battle
