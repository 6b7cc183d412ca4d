/*
 * Holds what one enemy starts with, worked out in the constructor and only read afterwards. The
 * speed bonus is the exception: it is handed out for writing, so that a status can change it
 * during the battle while the base speed stays as it was.
 */
#pragma once
#include "rules/enemies/IEnemyModel.h"

namespace battle {

class EnemyModel final : public virtual IEnemyModel {
public:
    /// `statuses` are those of the row; an override adds its own after them.
    EnemyModel(const EnemyDef& def, std::span<const StatusDef> statuses, int level, EnemyCreationMethod creationMethod,
               battle::EnemyMode enemyMode, const std::optional<EnemyDefOverride>& defOverride);

    EnemyType Type() const override { return _type; }
    battle::EnemyMode EnemyMode() const override { return _enemyMode; }
    EnemyCreationMethod CreationMethod() const override { return _creationMethod; }
    battle::CombatType CombatType() const override { return _combatType; }
    int Level() const override { return _level; }
    const std::string& Title() const override { return _title; }
    const std::string& Description() const override { return _description; }

    // The health it begins with. No method here lowers it, so what is left after a hit has to be
    // read from the unit's health model.
    int Health() const override { return _health; }
    int AttackDamage() const override { return _attackDamage; }
    int AdditionSpellValue() const override { return _additionSpellValue; }
    int Range() const override { return _range; }
    int AttackPoints() const override { return _attackPoints; }
    int Speed() const override { return _speed; }
    // Not added into Speed: whoever needs the real speed has to combine both. The rage status gets
    // this property through the status presenter.
    ReactiveProperty<int>& SpeedBonus() override { return _speedBonus; }
    const std::vector<Ref<IStatus>>& Statuses() const override { return _statuses; }

private:
    EnemyType _type;
    battle::EnemyMode _enemyMode;
    EnemyCreationMethod _creationMethod;
    battle::CombatType _combatType;
    int _level;
    std::string _title, _description;
    int _health, _attackDamage, _additionSpellValue;
    int _range, _attackPoints, _speed;
    ReactiveProperty<int> _speedBonus{0};
    std::vector<Ref<IStatus>> _statuses;
};

}   // namespace battle
