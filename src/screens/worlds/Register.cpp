/*
 * Makes the screens and map components of the worlds known to the host, and adds a check of the
 * content they need. The check goes through the worlds that are not hidden and asks for a scene
 * for each stage of the journey, a picture for each dungeon's page and a joint on the map for each
 * plate. What is lacking goes to the report.
 */
#include "screens/Register.h"
#include <algorithm>

#include "engine/balance/JsonSettingLoader.h"
#include "engine/ui/AddScreen.h"
#include "meta/endless/Endless.h"
#include "meta/player/Player.h"
#include "meta/worlds/WorldSettingsService.h"
#include "platform/audio/Audio.h"
#include "platform/figures/FigureReader.h"
#include "platform/localization/Localization.h"
#include "platform/scenery/ScenePicture.h"
#include "platform/tween/Tweens.h"
#include "screens/worlds/ComicsScreen.h"
#include "screens/worlds/DungeonInfoScreen.h"
#include "screens/worlds/WorldScreen.h"

namespace screens {

void AddWorlds(engine::Host& host) {
    using engine::UiLayers;
    host.Components.Add<DungeonController>();
    host.Components.Add<WorldMap>();
    AddScreen(host, meta::WorldScreen, UiLayers::SubstrateOverlay);
    AddScreen(host, meta::DungeonInfoScreen, UiLayers::PopupStack);
    AddScreen(host, meta::ComicsScreen, UiLayers::UpperPopupStack);
    // The services and checks are captured by reference: they have to live for as long as the
    // check can be run.
    host.Checks.Add("maps", [&services = *host.Services, &checks = host.Checks](const auto& report) {
        const platform::TextPlace place{std::make_shared<std::string>("balance/WorldDef.json")};
        for (const auto& world : services.template Get<meta::WorldSettingsService>().WorldDefs()) {
            if (world.Hiding) continue;
            // Stages count from 1, as the map asks for them: a world with three dungeons needs
            // scenes 1, 2 and 3, and one without dungeons still needs scene 1.
            for (std::size_t reached = 1; reached <= std::max<std::size_t>(world.DungeonsIds.size(), 1); ++reached)
                checks.CheckNames({{ContentKind::Scene, WorldMap::SceneOf(world.Id, reached), place}}, report);
            report.Try([&] {
                const auto& paths = services.template Get<platform::ContentPaths>();
                const std::string map = platform::ReadScene(paths, WorldMap::SceneOf(world.Id, 1)).Place;
                const auto joints = platform::FigureReader(paths).Read(map).Joints;
                for (const auto& dungeon : world.DungeonsIds) {
                    checks.CheckNames({{ContentKind::Scene, "Dungeons/" + dungeon, place}}, report);   // on its page
                    // A plate is set on the joint that bears its dungeon's id, so the names have
                    // to match exactly.
                    if (!world.InDevelopment &&   // whose plates are hidden
                        std::ranges::none_of(joints, [&](const auto& joint) { return joint.Name == dungeon; }))
                        report.Tell("rooms/" + map + ".txt: the map has no joint " + dungeon);
                }
            });
        }
    });
}

}   // namespace screens
