#pragma once
#include <string>
#include <vector>

#include "base/ContentName.h"
#include "base/tasks/Sources.h"
#include "rules/Enums.h"
#include "rules/records/StatusDef.h"

namespace battle {

/// A row of the table `EnemyDef`. The `Up` values are added for each level above 1.
struct EnemyDef {
    EnemyType Type{};
    battle::CombatType CombatType{};
    float Hp = 0, HpUp = 0, Damage = 0, DamageUp = 0;
    int Range = 0, AttackPoints = 0, Speed = 0;
    std::string Status;   // a JSON list of StatusDef
    TextName Title, Description;
    float AdditionSpellValue = 0, AdditionSpellValueUp = 0;
    BOOST_DESCRIBE_CLASS(EnemyDef, (),
                         (Type, CombatType, Hp, HpUp, Damage, DamageUp, Range, AttackPoints, Speed, Status, Title,
                          Description, AdditionSpellValue, AdditionSpellValueUp),
                         (), ())
};

class IEnemyBalanceService : public virtual Object {
public:
    virtual const EnemyDef& GetDef(EnemyType type) const = 0;   // raises "Unknown enemy type {0}"
    virtual const std::vector<StatusDef>& GetStatuses(EnemyType type) const = 0;
};

/// Replaces the numbers of the row, whatever the level, for one unit.
struct EnemyDefOverride {
    int Damage = 0, Hp = 0, AdditionSpellValue = 0;
    std::vector<Ref<IStatus>> AdditionalStatuses;
};

/// Barrel, bomb and wall: things that can be destroyed but need not be to win.
bool IsSpecialObject(EnemyType type) noexcept;

/// One unit's identity and numbers at its level.
class IEnemyModel : public virtual Object {
public:
    virtual EnemyType Type() const = 0;
    virtual battle::EnemyMode EnemyMode() const = 0;
    virtual EnemyCreationMethod CreationMethod() const = 0;
    virtual battle::CombatType CombatType() const = 0;
    virtual int Level() const = 0;
    virtual const std::string& Title() const = 0;
    virtual const std::string& Description() const = 0;

    virtual int Health() const = 0;
    virtual int AttackDamage() const = 0;   // before statuses; the unit's `Damage` is what it hits with
    virtual int AdditionSpellValue() const = 0;
    virtual int Range() const = 0;
    virtual int AttackPoints() const = 0;
    virtual int Speed() const = 0;   // movement points per turn
    virtual ReactiveProperty<int>& SpeedBonus() = 0;
    virtual const std::vector<Ref<IStatus>>& Statuses() const = 0;

    bool IsSpecialObject() const { return battle::IsSpecialObject(Type()); }
    bool UnAffectedByMockeryObject() const;
    bool Healable() const;
};

}   // namespace battle
