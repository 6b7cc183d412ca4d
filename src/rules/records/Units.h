#pragma once
#include "rules/Enums.h"
#include "rules/records/Tunable.h"

namespace battle {

/// A dungeon's status that is meant for its enemies and never given to the hero.
class IDungeonEnemyStatus : public virtual IStatus {};
class IKingOfUndeadAuraStatus : public virtual IDungeonEnemyStatus, public virtual ITunableStatus {
public:
    virtual int GetHpPercent() const = 0;
};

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
    int GetHpPercent() const override { return HpPercent; }
    int HpPercent = 0;   // healed each turn, 0 to 100
    BOOST_DESCRIBE_CLASS(KingOfUndeadAuraStatus, (), (Duration, HpPercent), (), ())
};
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
    int NumberOfTurns = 0;
    BOOST_DESCRIBE_CLASS(ChestSelfDeathStatus, (), (NumberOfTurns), (), ())
};

}   // namespace battle
