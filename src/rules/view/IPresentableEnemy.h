#pragma once
#include "base/tasks/Sources.h"
#include "rules/Fwd.h"

namespace battle {

/// What the view reads of its enemy.
class IPresentableEnemy : public virtual Object {
public:
    virtual const IEnemyModel& Model() const = 0;
    virtual ITimeModel& BattleTime() const = 0;
    virtual IHealthServiceReadOnly& HealthModel() const = 0;
    virtual const ReactiveProperty<int>& Damage() const = 0;   // what it hits with
};

}   // namespace battle
