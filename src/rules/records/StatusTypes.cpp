/*
 * Builds the table that pairs each listed record class with its name in saves. TableOf registers
 * the classes under names made by NameInSaves, and HasRecord forms a name the same way to look it
 * up, so both sides must go on sharing that function.
 */
#include "base/Json.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/records/ActionPoints.h"
#include "rules/records/Attack.h"
#include "rules/records/Choices.h"
#include "rules/records/Defence.h"
#include "rules/records/StatusDef.h"
#include "rules/records/Stun.h"
#include "rules/records/Units.h"

namespace battle {
namespace {

std::string NameInSaves(std::string_view className) {
    return "Varnhold.Battle." + std::string(className) + ", Varnhold";
}

template <class... Records>
TypeTable<IStatus> TableOf() {
    // The fold below calls Add once for each class, from left to right, on this same table.
    TypeTable<IStatus> table;
    (std::move(table).Add<Records>(NameInSaves(WithoutNamespace(TypeName<Records>()))), ...);
    return table;
}

}   // namespace

// The pointer only selects the overload and is never read, so null will do. The table is built at
// the first call and then shared; a record class left out of the list has no entry.
const TypeTable<IStatus>& TypesOf(const IStatus*) {
    static const auto types =
        TableOf<StunStatus, StunResistanceStatus, IgnoreStunStatus, SkipTurnStatus, ChangeApStatus, AltarApBuffStatus,
                ConcentrationStatus, RollbackStatus, ChangeMaxApStatus, UltimateMagicStatus, ShieldStatus,
                BlockFrontDamageStatus, BlockPhysicsDamageStatus, FireEffectWeaknessStatus, DamageResistanceStatus,
                IgnoreAbilityMovingStatus, RageStatus, BuffDamageAbilityStatus, BuffChargeAbilityStatus,
                StunningStrongAttackStatus, MovingStrongAttackStatus, AllMapMagicArrowAbilityStatus, ElementalistStatus,
                FlyStatus, ChangeStartHpStatus, KingOfUndeadAuraStatus, SummonMobStatus, ChestSelfDeathStatus,
                ChangeCardLevelStatus, HealingStatus, FastStartStatus, RandomCardStatus, RandomUpgradeStatus,
                DecompositionStatus, StiffeningStatus>();
    return types;
}

// Expects the bare class name, without a namespace.
bool StatusUtils::HasRecord(std::string_view className) {
    return TypesOf(static_cast<const IStatus*>(nullptr)).Find(NameInSaves(className)) != nullptr;
}

}   // namespace battle
