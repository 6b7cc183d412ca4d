/*
 * Takes both tables from the loader once, in the constructor, and answers lookups by searching
 * them front to back, where an unknown dungeon raises an error in GetDungeonDef but gives an empty
 * string in GetDungeonIndex.
 */
#include "meta/worlds/WorldSettingsService.h"

#include <algorithm>

#include "base/Json.h"
#include "engine/balance/JsonSettingLoader.h"
#include "rules/CardType.h"

namespace meta {

WorldSettingsService::WorldSettingsService(engine::IJsonSettingLoader& loader)
    : _worldDefs(loader.GetData<WorldDef>()), _dungeonDefs(loader.GetData<DungeonDef>()) {}

const DungeonDef& WorldSettingsService::GetDungeonDef(std::string_view id) const {
    const auto found = std::ranges::find(_dungeonDefs, id, &DungeonDef::Id);
    if (found != _dungeonDefs.end()) return *found;
    throw std::out_of_range("The table DungeonDef has no dungeon \"" + std::string(id) + "\"");
}

std::string WorldSettingsService::GetDungeonIndex(std::string_view id) const {
    if (id == "DefaultLoot") return "1.1";
    for (std::size_t world = 0; world < _worldDefs.size(); ++world) {
        const auto& ids = _worldDefs[world].DungeonsIds;
        const auto found = std::ranges::find(ids, id);
        // Worlds count from 0 and dungeons from 1, so the third id of the second world gives
        // "1.3".
        if (found != ids.end()) return std::to_string(world) + "." + std::to_string(found - ids.begin() + 1);
    }
    return {};
}

}   // namespace meta
