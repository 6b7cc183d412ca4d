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
class WorldMap final : public platform::Component, public platform::ILayout {
public:
    /// `reached`: as many dungeons lie in the light. No plate is marked as the next one yet.
    void SetWorld(const meta::IWorldModel& world, std::size_t reached, const meta::IMetaGameplay& gameplay,
                  const platform::Localization& texts);
    static std::string SceneOf(const std::string& world, std::size_t reached) {
        return world + "/" + std::to_string(reached);
    }

    /// The map fills a window that is taller than itself, on the narrowest phones.
    bool Arrange() override;

    platform::Handle<platform::Scenery> Map;
    platform::Handle<ChosenHero> Hero;
    std::vector<platform::Handle<DungeonController>> Controllers;   // as many as the largest world has dungeons
    platform::Handle<platform::LocalizedText> WorldName;
    platform::Handle<platform::SceneObject> InDevelopment;
    BOOST_DESCRIBE_CLASS(WorldMap, (), (Map, Hero, Controllers, WorldName, InDevelopment), (), ())

protected:
    void OnCreate() override { _leastHeight = Map->Owner().Rect()->Size().y; }

private:
    float _leastHeight = 0;   // of the map
};

}   // namespace screens
