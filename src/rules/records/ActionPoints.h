/*
 * Defines status records that change action points or the cost of cards. Kinds with the same data
 * are still separate types, each passing itself to the shared template, so code can tell them
 * apart by type or treat them alike through GetAp. Each lists its fields for reflection.
 */
#pragma once
#include "rules/records/Tunable.h"

namespace battle {

// Lets a reader take the points from a status without knowing its concrete kind.
class IChangeApStatus : public virtual ITunableStatus {
public:
    virtual int GetAp() const = 0;
};

/// `Ap` below 0 takes points.
template <class Self>
class ChangeApRecord : public TunableRecord<Self, IChangeApStatus> {
public:
    ChangeApRecord() = default;
    // Duration comes first and both are int, so a swap compiles: (2, -1) takes one point with a
    // duration of 2.
    ChangeApRecord(int duration, int ap) noexcept : TunableRecord<Self, IChangeApStatus>(duration), Ap(ap) {}
    int GetAp() const override { return Ap; }
    int Ap = 0;
};
class ChangeApStatus : public ChangeApRecord<ChangeApStatus> {
public:
    using ChangeApRecord::ChangeApRecord;
    // The list of bases is empty, so inherited fields must be named here too, or code that walks
    // the description misses them.
    BOOST_DESCRIBE_CLASS(ChangeApStatus, (), (Duration, Ap), (), ())
};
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
    // The duration is fixed at 2; callers choose only the points.
    explicit RollbackStatus(int ap = 0) noexcept : ChangeApRecord(2, ap) {}
    BOOST_DESCRIBE_CLASS(RollbackStatus, (), (Duration, Ap), (), ())
};
class ChangeMaxApStatus : public TunableRecord<ChangeMaxApStatus> {
public:
    ChangeMaxApStatus() = default;
    ChangeMaxApStatus(int duration, int deltaAp) noexcept : TunableRecord(duration), DeltaAp(deltaAp) {}
    // Kept apart from Ap: this record has no GetAp and is not built on ChangeApRecord.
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

}   // namespace battle
