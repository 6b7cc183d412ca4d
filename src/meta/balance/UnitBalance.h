#pragma once
#include <unordered_map>

#include "engine/balance/SettingsService.h"
#include "meta/Fwd.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/hazards/Obstacles.h"

namespace meta {

/// The table `EnemyDef`. The statuses that a row names are read with it, so a wrong one is found at the start.
class EnemyBalanceService final : public engine::SettingsService<EnemyDef>, public virtual IEnemyBalanceService {
public:
    explicit EnemyBalanceService(engine::IJsonSettingLoader& loader);
    const EnemyDef& GetDef(EnemyType type) const override { return *Find(type).Def; }
    const std::vector<StatusDef>& GetStatuses(EnemyType type) const override { return Find(type).Statuses; }

private:
    struct Row {
        const EnemyDef* Def;
        std::vector<StatusDef> Statuses;
    };
    const Row& Find(EnemyType type) const;
    std::unordered_map<EnemyType, Row> _rows;
};

/// The table `ObstacleDef`.
class ObstacleBalanceService final : public engine::SettingsService<ObstacleDef>,
                                     public virtual IObstacleBalanceService {
public:
    explicit ObstacleBalanceService(engine::IJsonSettingLoader& loader);
    const ObstacleDef& GetDef(ObstacleType type) const override;

private:
    std::unordered_map<ObstacleType, const ObstacleDef*> _rows;
};

}   // namespace meta
