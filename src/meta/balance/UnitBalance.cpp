/*
 * Indexes the enemy and obstacle tables by type, so that lookups need no search through the rows.
 * Both constructors refuse a type with two rows, and both lookups raise for a type with none.
 */
#include "meta/balance/UnitBalance.h"

#include "base/Json.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/StatusType.h"

namespace meta {

EnemyBalanceService::EnemyBalanceService(engine::IJsonSettingLoader& loader) : SettingsService(loader) {
    for (const EnemyDef& def : Definitions()) {
        const std::string name = "EnemyDef: " + EnumText(def.Type);
        // The row keeps the address of its definition, so what Definitions() returns must stay in
        // place as long as the service. The name goes along so that an error can tell which row
        // and column it came from.
        Row row{&def, ReadAuthoredJson<std::vector<StatusDef>>(def.Status, name + ": Status")};
        if (!_rows.emplace(def.Type, std::move(row)).second) throw std::invalid_argument(name + " has two rows");
    }
}

const EnemyBalanceService::Row& EnemyBalanceService::Find(EnemyType type) const {
    const auto found = _rows.find(type);
    if (found == _rows.end()) throw std::out_of_range("Unknown enemy type " + EnumText(type));
    return found->second;
}

ObstacleBalanceService::ObstacleBalanceService(engine::IJsonSettingLoader& loader) : SettingsService(loader) {
    for (const ObstacleDef& def : Definitions()) {
        if (!_rows.emplace(def.Type, &def).second) {
            throw std::invalid_argument("ObstacleDef: " + EnumText(def.Type) + " has two rows");
        }
    }
}

const ObstacleDef& ObstacleBalanceService::GetDef(ObstacleType type) const {
    const auto found = _rows.find(type);
    if (found == _rows.end()) throw std::out_of_range("Unknown obstacle type " + EnumText(type));
    return *found->second;
}

}   // namespace meta
