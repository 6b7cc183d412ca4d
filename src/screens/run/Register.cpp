/*
 * Wires the run's part of the game into the host: settings go into the service container, scene
 * components into the component table, and screens into their layers. It then adds content checks
 * that hold the configured dungeons against the templates and scenes they need. AddRun itself
 * shows nothing and starts no run.
 */
#include "screens/Register.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/ui/AddScreen.h"
#include "looks/CardViewConfig.h"
#include "looks/UnitLooks.h"
#include "meta/heroes/Heroes.h"
#include "meta/run/LevelGenerators.h"
#include "meta/worlds/WorldSettingsService.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "platform/scenery/ScenePicture.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Scenery.h"
#include "screens/run/ChoicePopupScreen.h"
#include "screens/run/DungeonResultScreen.h"
#include "screens/run/DungeonScreen.h"
#include "screens/run/RoomPopups.h"

namespace screens {

void AddRun(engine::Host& host) {
    using engine::UiLayers;
    Container& services = *host.Services;
    auto& assets = services.Get<engine::SettingsAssets>();
    engine::AddSettings<DungeonLevelControllerConfig>(services, assets, "DungeonLevelControllerConfig");
    engine::AddSettings<ChoiceSettingsContainer>(services, assets, "ChoiceSettingsContainer");

    platform::ComponentTable& table = host.Components;
    table.Add<DungeonLevelController>();
    table.Add<HeroIconView>();
    table.Add<ChestView>();
    table.Add<DungeonStructureView>();
    table.Add<ChoiceItemController>();
    table.Add<DungeonRewardsView>();
    table.Add<RoomSign>();
    table.Add<NumberLine>();

    // The dungeon is the one screen here in the default stack; its result, the questions and the
    // room messages go to the popup stack.
    AddScreen(host, meta::DungeonScreen, UiLayers::DefaultStack);
    AddScreen(host, meta::DungeonResultScreen, UiLayers::PopupStack);
    AddScreen(host, meta::ChoicePopupScreen, UiLayers::PopupStack);
    AddScreen(host, meta::AltarScreen, UiLayers::PopupStack);
    AddScreen(host, meta::ChestScreen, UiLayers::PopupStack);
    AddScreen(host, meta::ChestRewardScreen, UiLayers::PopupStack);
    AddScreen(host, meta::DamageScreen, UiLayers::PopupStack);
    AddScreen(host, meta::HealScreen, UiLayers::PopupStack);
    AddScreen(host, meta::DungeonBuffScreen, UiLayers::PopupStack);
    AddScreen(host, meta::DungeonDebuffScreen, UiLayers::PopupStack);
    AddScreen(host, meta::EmptyRoomScreen, UiLayers::PopupStack);
    AddScreen(host, meta::FightScreen, UiLayers::PopupStack);

    host.Checks.Need(ContentKind::Template, "run/Way");
    // The capture refers to the container itself, so the container must outlive the check.
    // Services are fetched inside the lambda, so they are asked for when the check runs and not
    // during registration.
    host.Checks.Add("maps of runs", [&services](const platform::ContentCheck::Report& report) {
        const auto& templates = services.Get<platform::Templates>();
        // Maps are found by id: a structure with the id "cave" needs the template "run/cave". Each
        // missing one is told separately, so the loop goes on to the rest.
        for (const auto& structure : services.Get<meta::DungeonGeneratorSettings>().DungeonStructures)
            if (!templates.Exists("run/" + structure.Id))
                report.Tell("content/config/Dungeons.json: " + structure.Id + " has no map in templates/run");
        // The scene that is read is dropped; what counts is whether each dungeon's wall can be
        // read.
        for (const auto& dungeon : services.Get<meta::WorldSettingsService>().DungeonDefs())
            report.Try([&] { ReadScene(services.Get<platform::ContentPaths>(), DungeonScreen::WallOf(dungeon.Id)); });
    });
}

}   // namespace screens
