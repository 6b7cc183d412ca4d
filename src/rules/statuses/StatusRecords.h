/*
 * Defines plain data records that rules query through small interfaces and that generic code can
 * read and write through their described members. `TunableRecord`, `ChangeApRecord` and
 * `ChoiceStatus` supply shared members and answers, and take the concrete class as `Self`. The
 * records here can be built without arguments, so a reader can create one first and fill its
 * members afterwards. Behaviour lives in the controllers, which read these members while a status
 * acts. Percentages don't share one scale, so check the record before using its number.
 */
#pragma once
// The records of all kinds of status. Class and member names stand in saved runs: don't rename them.
#include <optional>
#include <span>
#include <string>

#include "rules/CardKey.h"
#include "rules/Enums.h"
#include "rules/map/Damage.h"
#include "rules/statuses/Status.h"

namespace battle {

// How rules find a record without knowing its kind

class IChangeApStatus : public virtual ITunableStatus {
public:
    virtual int GetAp() const = 0;
};
/// A dungeon's status that is meant for its enemies and never given to the hero.
class IDungeonEnemyStatus : public virtual IStatus {};
// Combines both interfaces, so one lookup finds a status that is meant for enemies and also has a
// duration.
class IKingOfUndeadAuraStatus : public virtual IDungeonEnemyStatus, public virtual ITunableStatus {
public:
    virtual int GetHpPercent() const = 0;
};
// `IStatus` is a virtual base, so a record with two such interfaces, as `RandomUpgradeStatus` has,
// still holds one `IStatus` and converts to it without ambiguity.
class IDamageModificatorStatus : public virtual IStatus {
public:
    virtual Ref<IDamageModificator> GetModificator() const = 0;   // a new one for each call
};
/// Its modificator acts on the damage that the holder takes.
class IDamageResistanceStatus : public virtual IDamageModificatorStatus {};
/// Adds a card to the hero's deck and hand.
class ICardAddonStatus : public virtual IStatus {
public:
    // Can be empty: a `RandomCardStatus` built without arguments has no card, so callers must
    // check before they use the key.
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
    // Of the choices below, `HealingStatus` alone overrides this with true.
    virtual bool DropAfterUse() const { return false; }
};

/// A record that lasts `Duration` turns.
template <class Self, class... Interfaces>
class TunableRecord : public StatusRecord<Self, ITunableStatus, Interfaces...> {
public:
    TunableRecord() = default;
    // Explicit, so a bare number doesn't turn into a status by accident.
    explicit TunableRecord(int duration) noexcept : Duration(duration) {}
    // Reads the member at each call, so a later change of `Duration` shows at once. It also
    // answers for interfaces that bring in `ITunableStatus` again, as `IChangeApStatus` does.
    int GetDuration() const override { return Duration; }
    int Duration = 0;
};

// Stuns and skipped turns

class StunStatus : public TunableRecord<StunStatus> {
public:
    using TunableRecord::TunableRecord;
    // The list of bases is empty, so the inherited `Duration` has to be named here. This holds for
    // the other records too: a member left out of the list is invisible to code that works from
    // the description.
    BOOST_DESCRIBE_CLASS(StunStatus, (), (Duration), (), ())
};
// Has no members and no duration; that the holder has it is all it says.
class StunResistanceStatus : public StatusRecord<StunResistanceStatus, IStatus> {
public:
    BOOST_DESCRIBE_CLASS(StunResistanceStatus, (), (), (), ())
};
class IgnoreStunStatus : public StatusRecord<IgnoreStunStatus, IStatus> {
public:
    BOOST_DESCRIBE_CLASS(IgnoreStunStatus, (), (), (), ())
};
// Has the same data as `StunStatus` but is no subclass of it, so a lookup for `StunStatus` doesn't
// find it.
class SkipTurnStatus : public TunableRecord<SkipTurnStatus> {
public:
    using TunableRecord::TunableRecord;
    BOOST_DESCRIBE_CLASS(SkipTurnStatus, (), (Duration), (), ())
};

// Action points

/// `Ap` below 0 takes points.
template <class Self>
class ChangeApRecord : public TunableRecord<Self, IChangeApStatus> {
public:
    ChangeApRecord() = default;
    // The base depends on `Self`, so it must be written with its template arguments here; the
    // concrete records can use the short name.
    ChangeApRecord(int duration, int ap) noexcept : TunableRecord<Self, IChangeApStatus>(duration), Ap(ap) {}
    // Gives the records built on this template one answer, so a rule that asks through
    // `IChangeApStatus` needs no case for each class.
    int GetAp() const override { return Ap; }
    int Ap = 0;
};
class ChangeApStatus : public ChangeApRecord<ChangeApStatus> {
public:
    using ChangeApRecord::ChangeApRecord;
    BOOST_DESCRIBE_CLASS(ChangeApStatus, (), (Duration, Ap), (), ())
};
// Differs from `ChangeApStatus` by its type alone, which is what lets rules and saved runs tell
// the two apart.
class AltarApBuffStatus : public ChangeApRecord<AltarApBuffStatus> {
public:
    using ChangeApRecord::ChangeApRecord;
    BOOST_DESCRIBE_CLASS(AltarApBuffStatus, (), (Duration, Ap), (), ())
};
class ConcentrationStatus : public ChangeApRecord<ConcentrationStatus> {
public:
    using ChangeApRecord::ChangeApRecord;
    BOOST_DESCRIBE_CLASS(ConcentrationStatus, (), (Duration, Ap), (), ())
};
/// Acts at the next turn start only.
class RollbackStatus : public ChangeApRecord<RollbackStatus> {
public:
    // Takes the points only, since the duration is fixed: `RollbackStatus(3)` has an `Ap` of 3 and
    // a `Duration` of 2.
    explicit RollbackStatus(int ap = 0) noexcept : ChangeApRecord(2, ap) {}
    BOOST_DESCRIBE_CLASS(RollbackStatus, (), (Duration, Ap), (), ())
};
// Changes the maximum and is therefore no `IChangeApStatus`; rules that collect `GetAp` don't meet
// it.
class ChangeMaxApStatus : public TunableRecord<ChangeMaxApStatus> {
public:
    ChangeMaxApStatus() = default;
    // Both parameters are ints, so swapped arguments would compile: the duration comes first.
    ChangeMaxApStatus(int duration, int deltaAp) noexcept : TunableRecord(duration), DeltaAp(deltaAp) {}
    int DeltaAp = 0;
    BOOST_DESCRIBE_CLASS(ChangeMaxApStatus, (), (Duration, DeltaAp), (), ())
};
/// Takes `ApDiscount` points off the cost of magic cards.
class UltimateMagicStatus : public TunableRecord<UltimateMagicStatus, IModifiableTunableStatus> {
public:
    UltimateMagicStatus() = default;
    UltimateMagicStatus(int duration, int apDiscount) noexcept : TunableRecord(duration), ApDiscount(apDiscount) {}
    void IncreaseDuration(const IModifiableTunableStatus& newStatus) override;   // never beyond the largest int
    int ApDiscount = 0;
    BOOST_DESCRIBE_CLASS(UltimateMagicStatus, (), (Duration, ApDiscount), (), ())
};

// Defence

class ShieldStatus : public TunableRecord<ShieldStatus> {
public:
    ShieldStatus() = default;
    // Here the count comes before the duration, unlike in most records: `ShieldStatus(5, 2,
    // sound)` is five points for two turns.
    ShieldStatus(int count, int duration, std::string soundEvent)
        : TunableRecord(duration), Count(count), SoundEvent(std::move(soundEvent)) {}
    // `ShieldStatusController` adds this number at the start and removes the same member's value
    // at the end, so it must not change while the status acts.
    int Count = 0;
    std::string SoundEvent;   // plays while the shield holds
    BOOST_DESCRIBE_CLASS(ShieldStatus, (), (Duration, Count, SoundEvent), (), ())
};
/// Blocks `Percent` (0 to 100) of the hits that come from ahead.
class BlockFrontDamageStatus : public TunableRecord<BlockFrontDamageStatus> {
public:
    BlockFrontDamageStatus() = default;
    BlockFrontDamageStatus(int duration, float percent) noexcept : TunableRecord(duration), Percent(percent) {}
    float Percent = 0;
    BOOST_DESCRIBE_CLASS(BlockFrontDamageStatus, (), (Duration, Percent), (), ())
};
/// No rule reads `Chance` and `BlockValue`.
class BlockPhysicsDamageStatus : public TunableRecord<BlockPhysicsDamageStatus> {
public:
    BlockPhysicsDamageStatus() = default;
    BlockPhysicsDamageStatus(int duration, float chance, float blockValue) noexcept
        : TunableRecord(duration), Chance(chance), BlockValue(blockValue) {}
    float Chance = 0, BlockValue = 0;
    BOOST_DESCRIBE_CLASS(BlockPhysicsDamageStatus, (), (Duration, Chance, BlockValue), (), ())
};
class FireEffectWeaknessStatus : public TunableRecord<FireEffectWeaknessStatus> {
public:
    FireEffectWeaknessStatus() = default;
    FireEffectWeaknessStatus(int duration, float weaknessValue, battle::ModifierType type) noexcept
        : TunableRecord(duration), WeaknessValue(weaknessValue), ModifierType(type) {}
    float WeaknessValue = 0;
    // The member has the name of its type and hides it inside the class, so the type is written
    // with its namespace. The braces give a record built without arguments a defined value.
    battle::ModifierType ModifierType{};
    BOOST_DESCRIBE_CLASS(FireEffectWeaknessStatus, (), (Duration, WeaknessValue, ModifierType), (), ())
};
/// `Percent` is a share, 0.3 for 30 %.
class DamageResistanceStatus : public StatusRecord<DamageResistanceStatus, IDamageResistanceStatus> {
public:
    DamageResistanceStatus() = default;
    // A share, unlike the percentage in `BlockFrontDamageStatus`: passing 30 instead of 0.3 would
    // mean 3000 %.
    DamageResistanceStatus(battle::EffectAttribute attribute, float percent) noexcept
        : EffectAttribute(attribute), Percent(percent) {}
    Ref<IDamageModificator> GetModificator() const override;
    battle::EffectAttribute EffectAttribute{};
    float Percent = 0;
    BOOST_DESCRIBE_CLASS(DamageResistanceStatus, (), (EffectAttribute, Percent), (), ())
};
class IgnoreAbilityMovingStatus : public StatusRecord<IgnoreAbilityMovingStatus, IStatus> {
public:
    BOOST_DESCRIBE_CLASS(IgnoreAbilityMovingStatus, (), (), (), ())
};

// Attack

/// Shares: rage begins at or below `HpPercent` of the health and adds `DamagePercent` to the damage.
class RageStatus : public StatusRecord<RageStatus, IStatus> {
public:
    RageStatus() = default;
    // With 0.3 and 0.5, a holder with a maximum of 100 rages from 30 health down, and a hit of 10
    // becomes 15.
    RageStatus(float hpPercent, float damagePercent, int speedBoostValue) noexcept
        : HpPercent(hpPercent), DamagePercent(damagePercent), SpeedBoostValue(speedBoostValue) {}
    float HpPercent = 0, DamagePercent = 0;
    int SpeedBoostValue = 0;
    BOOST_DESCRIBE_CLASS(RageStatus, (), (HpPercent, DamagePercent, SpeedBoostValue), (), ())
};
class BuffDamageAbilityStatus : public TunableRecord<BuffDamageAbilityStatus> {
public:
    BuffDamageAbilityStatus() = default;
    // The added value comes before the duration, and both are ints, so the compiler won't notice a
    // swap.
    BuffDamageAbilityStatus(int additionalValue, int duration, battle::EffectType effectType) noexcept
        : TunableRecord(duration), AdditionalValue(additionalValue), EffectType(effectType) {}
    int AdditionalValue = 0;
    battle::EffectType EffectType{};   // the cards it helps
    BOOST_DESCRIBE_CLASS(BuffDamageAbilityStatus, (), (Duration, AdditionalValue, EffectType), (), ())
};
/// `Percent` is the whole: 150 is half as much again.
class BuffChargeAbilityStatus : public TunableRecord<BuffChargeAbilityStatus> {
public:
    BuffChargeAbilityStatus() = default;
    BuffChargeAbilityStatus(int duration, float percent) noexcept : TunableRecord(duration), Percent(percent) {}
    // 100 is the neutral value, not 0: 150 makes 15 of 10, while the default 0 would leave
    // nothing.
    float Percent = 0;
    BOOST_DESCRIBE_CLASS(BuffChargeAbilityStatus, (), (Duration, Percent), (), ())
};
class StunningStrongAttackStatus : public TunableRecord<StunningStrongAttackStatus> {
public:
    StunningStrongAttackStatus() = default;
    StunningStrongAttackStatus(int duration, float chance, int stunDuration) noexcept
        : TunableRecord(duration), Chance(chance), StunDuration(stunDuration) {}
    float Chance = 0;   // 0 to 100
    // The length of the stun it causes, apart from `Duration`, which tells how long this record
    // itself lasts.
    int StunDuration = 0;
    BOOST_DESCRIBE_CLASS(StunningStrongAttackStatus, (), (Duration, Chance, StunDuration), (), ())
};
class MovingStrongAttackStatus : public TunableRecord<MovingStrongAttackStatus> {
public:
    MovingStrongAttackStatus() = default;
    MovingStrongAttackStatus(int duration, int movingDistance) noexcept
        : TunableRecord(duration), MovingDistance(movingDistance) {}
    int MovingDistance = 0;
    BOOST_DESCRIBE_CLASS(MovingStrongAttackStatus, (), (Duration, MovingDistance), (), ())
};
class AllMapMagicArrowAbilityStatus : public TunableRecord<AllMapMagicArrowAbilityStatus> {
public:
    using TunableRecord::TunableRecord;
    BOOST_DESCRIBE_CLASS(AllMapMagicArrowAbilityStatus, (), (Duration), (), ())
};
/// Card hits take the single element that hurts their targets most.
class ElementalistStatus : public TunableRecord<ElementalistStatus> {
public:
    using TunableRecord::TunableRecord;
    BOOST_DESCRIBE_CLASS(ElementalistStatus, (), (Duration), (), ())
};

// Units

/// What lies on the tiles of a walk acts only at its end.
class FlyStatus : public TunableRecord<FlyStatus> {
public:
    using TunableRecord::TunableRecord;
    BOOST_DESCRIBE_CLASS(FlyStatus, (), (Duration), (), ())
};
class ChangeStartHpStatus : public TunableRecord<ChangeStartHpStatus> {
public:
    ChangeStartHpStatus() = default;
    ChangeStartHpStatus(int duration, float percent) noexcept : TunableRecord(duration), Percent(percent) {}
    float Percent = 0;   // added to the run's first health, 0 to 100
    BOOST_DESCRIBE_CLASS(ChangeStartHpStatus, (), (Duration, Percent), (), ())
};
class KingOfUndeadAuraStatus : public TunableRecord<KingOfUndeadAuraStatus, IKingOfUndeadAuraStatus> {
public:
    KingOfUndeadAuraStatus() = default;
    KingOfUndeadAuraStatus(int duration, int hpPercent) noexcept : TunableRecord(duration), HpPercent(hpPercent) {}
    // `KingOfUndeadAuraStatusController` reads this at each turn start and heals at least 1 point,
    // so 0 doesn't switch the healing off.
    int GetHpPercent() const override { return HpPercent; }
    int HpPercent = 0;   // healed each turn, 0 to 100
    BOOST_DESCRIBE_CLASS(KingOfUndeadAuraStatus, (), (Duration, HpPercent), (), ())
};
// Has no `ITunableStatus`: the number of turns is the interval between two enemies, not the life
// of the record.
class SummonMobStatus : public StatusRecord<SummonMobStatus, IStatus> {
public:
    SummonMobStatus() = default;
    SummonMobStatus(battle::EnemyType type, int numberOfTurns, EnemyCreationMethod method) noexcept
        : EnemyType(type), NumberOfTurns(numberOfTurns), CreationMethod(method) {}
    battle::EnemyType EnemyType{};
    int NumberOfTurns = 0;   // one enemy every so many turns
    EnemyCreationMethod CreationMethod{};
    BOOST_DESCRIBE_CLASS(SummonMobStatus, (), (EnemyType, NumberOfTurns, CreationMethod), (), ())
};
class ChestSelfDeathStatus : public StatusRecord<ChestSelfDeathStatus, IStatus> {
public:
    explicit ChestSelfDeathStatus(int numberOfTurns = 0) noexcept : NumberOfTurns(numberOfTurns) {}
    // Isn't offered as `GetDuration`, so code that counts down tunable statuses doesn't see it.
    int NumberOfTurns = 0;
    BOOST_DESCRIBE_CLASS(ChestSelfDeathStatus, (), (NumberOfTurns), (), ())
};

// Cards and choices

class ChangeCardLevelStatus : public StatusRecord<ChangeCardLevelStatus, IChangeCardLevelStatus> {
public:
    ChangeCardLevelStatus() = default;
    // Leaves `CardType` empty, so `GetCardType` returns none.
    ChangeCardLevelStatus(int deltaLevel, EffectAttribute attribute) noexcept
        : DeltaLevel(deltaLevel), Attribute(attribute) {}
    // Leaves `Attribute` at `Physic`. A plain `{}` as second argument selects the constructor
    // above, as it fits an enum more directly than an optional; write `std::nullopt` to get this
    // one.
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
    // The kind is a template argument, not a member, so it can't change at run time and isn't part
    // of the described data.
    ChoiceType GetType() const override { return Choice; }
};
class HealingStatus : public ChoiceStatus<HealingStatus, ChoiceType::Healing> {
public:
    explicit HealingStatus(float percent = 0) noexcept : Percent(percent) {}
    // `HealingStatusController` heals whenever the status starts, so a record kept for a later
    // battle would heal again.
    bool DropAfterUse() const override { return true; }
    float Percent = 0;
    BOOST_DESCRIBE_CLASS(HealingStatus, (), (Percent), (), ())
};
class FastStartStatus : public ChoiceStatus<FastStartStatus, ChoiceType::FastStart, ITunableStatus> {
public:
    explicit FastStartStatus(int deltaAp = 0) noexcept : DeltaAp(deltaAp) {}
    // Fixed at one turn and not stored, so the description holds `DeltaAp` alone.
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
// Rules find it in two ways: as a choice through `IChoiceStatus`, and as a level change through
// the same interface as `ChangeCardLevelStatus`.
class RandomUpgradeStatus
    : public ChoiceStatus<RandomUpgradeStatus, ChoiceType::RandomUpgrade, IChangeCardLevelStatus> {
public:
    RandomUpgradeStatus() = default;
    RandomUpgradeStatus(int deltaLevel, std::optional<battle::CardType> cardType) noexcept
        : DeltaLevel(deltaLevel), CardType(cardType) {}
    int GetDeltaLevel() const override { return DeltaLevel; }
    std::optional<battle::CardType> GetCardType() const override { return CardType; }
    int DeltaLevel = 0;
    // If empty, the rule at `IChangeCardLevelStatus::GetCardType` applies, so none doesn't mean
    // every card.
    std::optional<battle::CardType> CardType;
    BOOST_DESCRIBE_CLASS(RandomUpgradeStatus, (), (DeltaLevel, CardType), (), ())
};
class DecompositionStatus : public ChoiceStatus<DecompositionStatus, ChoiceType::Decomposition> {
public:
    DecompositionStatus() = default;
    DecompositionStatus(float healthDecreasePercent, float healPercent) noexcept
        : HealthDecreasePercent(healthDecreasePercent), HealPercent(healPercent) {}
    // Both count to 100 and refer to the hero's maximum health. `DecompositionStatusController`
    // raises the results to at least 1 point of damage and 2 of healing, so 0 switches neither
    // off.
    float HealthDecreasePercent = 0, HealPercent = 0;
    BOOST_DESCRIBE_CLASS(DecompositionStatus, (), (HealthDecreasePercent, HealPercent), (), ())
};
class StiffeningStatus : public ChoiceStatus<StiffeningStatus, ChoiceType::Stiffening> {
public:
    StiffeningStatus() = default;
    StiffeningStatus(int numberOfAp, float healPercent) noexcept : NumberOfAp(numberOfAp), HealPercent(healPercent) {}
    // Written as a loss: the controller negates it, so 1 lowers the maximum by one point.
    // `DeltaAp` in `FastStartStatus` is added as it stands.
    int NumberOfAp = 0;
    float HealPercent = 0;
    BOOST_DESCRIBE_CLASS(StiffeningStatus, (), (NumberOfAp, HealPercent), (), ())
};

/// A status as tables write it.
struct StatusDef {
    battle::StatusType StatusType{};
    // Raw text whose number and meaning depend on `StatusType`; a wrong entry shows up only when
    // `GetStatus` builds the record.
    std::vector<std::string> Params;
    BOOST_DESCRIBE_CLASS(StatusDef, (), (StatusType, Params), (), ())
};

namespace StatusUtils {
/// A new record. Raises `std::invalid_argument` for a kind that tables cannot give, or for parameters that don't fit.
Ref<IStatus> GetStatus(StatusType type, std::span<const std::string> params);
// Passes a view of the vector without copying it, and raises the same exceptions as the other
// overload.
inline Ref<IStatus> GetStatus(const StatusDef& def) { return GetStatus(def.StatusType, def.Params); }
}   // namespace StatusUtils

}   // namespace battle
