#pragma once
#include <vector>

#include "platform/ui/LocalizedText.h"
#include "screens/heroes/HeroStage.h"
#include "screens/worlds/DungeonController.h"

namespace meta {
class IMetaGameplay;
class IWorldModel;
}   // namespace meta

namespace screens {

/// A world as the tab shows it: its name over a map, with a plate for each dungeon.
class WorldMap final : public platform::Component {
public:
    /// `reached`: as many dungeons lie in the light. No plate is marked as the next one yet.
    void SetWorld(const meta::IWorldModel& world, std::size_t reached, const meta::IMetaGameplay& gameplay,
                  const platform::Localization& texts);
    static std::string SceneOf(const std::string& world, std::size_t reached) {
        return world + "/" + std::to_string(reached);
    }

    platform::Handle<platform::Scenery> Map;
    platform::Handle<ChosenHero> Hero;
    std::vector<platform::Handle<DungeonController>> Controllers;   // as many as the largest world has dungeons
    platform::Handle<platform::LocalizedText> WorldName;
    platform::Handle<platform::SceneObject> InDevelopment;
    BOOST_DESCRIBE_CLASS(WorldMap, (), (Map, Hero, Controllers, WorldName, InDevelopment), (), ())
};

}   // namespace screens
