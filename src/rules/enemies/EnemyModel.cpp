/*
 * Turns a row of the enemy table into the numbers of one unit. Health, damage and spell value grow
 * with the level; an override then replaces these three and appends its statuses to those of the
 * row.
 */
#include "rules/enemies/EnemyModel.h"

#include <cmath>

#include "rules/EnemyType.h"

namespace battle {

namespace {

/// Down to the next whole number, below 0 too.
int AtLevel(float base, float up, int level) {
    // Level 1 gives the base itself: base 10 and up 2.5 at level 4 make 17.5, so 17. The cast
    // alone would turn -2.5 into -2, not -3.
    return static_cast<int>(std::floor(base + up * static_cast<float>(level - 1)));
}

}   // namespace

bool IsSpecialObject(EnemyType type) noexcept {
    return type == EnemyType::Barrel || type == EnemyType::Bomb || type == EnemyType::Wall;
}
bool IEnemyModel::UnAffectedByMockeryObject() const { return IsSpecialObject() || Type() == EnemyType::Chest; }
// A bomb can be healed although it is a special object, so this is not the opposite of
// IsSpecialObject.
bool IEnemyModel::Healable() const { return Type() != EnemyType::Barrel && Type() != EnemyType::Wall; }

EnemyModel::EnemyModel(const EnemyDef& def, std::span<const StatusDef> statuses, int level,
                       EnemyCreationMethod creationMethod, battle::EnemyMode enemyMode,
                       const std::optional<EnemyDefOverride>& defOverride)
    : _type(def.Type),
      _enemyMode(enemyMode),
      _creationMethod(creationMethod),
      _combatType(def.CombatType),
      _level(level),
      _title(def.Title),
      _description(def.Description),
      _health(AtLevel(def.Hp, def.HpUp, level)),
      _attackDamage(AtLevel(def.Damage, def.DamageUp, level)),
      _additionSpellValue(AtLevel(def.AdditionSpellValue, def.AdditionSpellValueUp, level)),
      _range(def.Range),
      _attackPoints(def.AttackPoints),
      _speed(def.Speed) {
    for (const StatusDef& status : statuses) _statuses.push_back(StatusUtils::GetStatus(status));
    if (!defOverride) return;
    // All three numbers are taken, a default 0 included, so an override meant to change one has to
    // fill in the others. Range, attack points and speed stay those of the row.
    _health = defOverride->Hp;
    _attackDamage = defOverride->Damage;
    _additionSpellValue = defOverride->AdditionSpellValue;
    _statuses.insert(_statuses.end(), defOverride->AdditionalStatuses.begin(), defOverride->AdditionalStatuses.end());
}

}   // namespace battle
