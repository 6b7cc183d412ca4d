/*
 * Draws a world on its map: the scene for the stage reached, the hero, the name and the plates.
 * Plates beyond the world's dungeons are hidden, so one map can serve worlds of different length.
 */
#include "screens/worlds/WorldMap.h"

#include <algorithm>
#include <cmath>

#include "meta/lobby/IMetaGameplay.h"
#include "platform/localization/Localization.h"

namespace screens {

void WorldMap::SetWorld(const meta::IWorldModel& world, std::size_t reached, const meta::IMetaGameplay& gameplay,
                        const platform::Localization& texts) {
    const auto& def = world.Def();
    const bool hasName = !def.Name.empty() && def.Name != "KEY_NOT_EXISTS";
    Map->SetScene(SceneOf(def.Id, reached));
    Hero->Update();
    Map->SetSize("hero", world.Open() ? 1.f : 0.f);   // he has not come there yet
    WorldName->SetTerm(hasName ? def.Name : "KEY_WORLD_IN_DEVELOPMENT");
    // Shown beside a real name alone, as the name that replaces a lacking one already says it.
    InDevelopment->SetActive(def.InDevelopment && hasName);
    for (std::size_t i = 0; i < Controllers.size(); ++i) {
        const bool isUsed = i < world.Dungeons().size() && !def.InDevelopment;
        Controllers[i]->Owner().SetActive(isUsed);
        if (!isUsed) continue;
        const auto& dungeon = *world.Dungeons()[i];
        Controllers[i]->SetModel(dungeon, static_cast<int>(i), gameplay.HasDungeonComics(dungeon.Def().Id), texts);
    }
}

bool WorldMap::Arrange() {
    platform::SceneObject& map = Map->Owner();
    // With a least height of 900, a parent of 1000 makes the map 1000 high, and one of 800 leaves
    // it at 900.
    const float height = std::max(_leastHeight, map.Parent()->Rect()->Size().y);
    // A smaller difference counts as none, so rounding does not report a change.
    if (std::abs(map.Rect()->Size().y - height) < .05f) return false;
    map.Rect()->SetHeight(height);
    return true;
}

}   // namespace screens
