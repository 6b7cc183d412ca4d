#pragma once
#include <string_view>

#include "base/Object.h"
#include "meta/worlds/DungeonTemplate.h"

namespace meta {

/// The tables of worlds and dungeons, in the order of the campaign.
class WorldSettingsService final : public virtual Object {
public:
    explicit WorldSettingsService(engine::IJsonSettingLoader& loader);

    const std::vector<WorldDef>& WorldDefs() const noexcept { return _worldDefs; }
    const std::vector<DungeonDef>& DungeonDefs() const noexcept { return _dungeonDefs; }
    const DungeonDef& GetDungeonDef(std::string_view id) const;   // raises `std::out_of_range`

    /// "1.2", as cards say where they come from. The hidden world of the first lesson counts as 0; what every player
    /// has from the start ("DefaultLoot") is "1.1". Empty for an id of no dungeon.
    std::string GetDungeonIndex(std::string_view id) const;

private:
    std::vector<WorldDef> _worldDefs;
    std::vector<DungeonDef> _dungeonDefs;
};

}   // namespace meta
