/*
 * Registers the settings and services of the worlds and adds the checks of their content. The name
 * checks tell whether a world or dungeon id exists, the campaign check follows references from
 * worlds to dungeons and parses statuses, and the comics check looks at ids, scenes and durations.
 * The checks fetch their services from the container when they run, not when they are added.
 */
#include "meta/Register.h"
#include "base/Json.h"
#include "engine/Host.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/game/EnumUtils.h"
#include "meta/worlds/ComicsService.h"
#include "meta/worlds/Dialogs.h"
#include "meta/worlds/DungeonGeneratorSettings.h"
#include "meta/worlds/State.h"
#include "meta/worlds/UniverseService.h"
#include "meta/worlds/WorldSettingsService.h"
#include "platform/localization/Localization.h"
#include "platform/scenery/ScenePicture.h"
#include "platform/services/Analytics.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/StatusType.h"
#include "rules/records/StatusDef.h"

namespace meta {
namespace {

void CheckCampaign(Container& services, const platform::ContentCheck::Report& report) {
    const auto& worlds = services.Get<WorldSettingsService>();
    for (const auto& world : worlds.WorldDefs()) {
        // Each id has its own `Try`, so a failure belongs to one dungeon and not to the whole
        // table.
        for (const auto& id : world.DungeonsIds) report.Try([&] { worlds.GetDungeonDef(id); });
    }
    for (const auto& dungeon : worlds.DungeonDefs()) {
        report.Try([&] {
            // The status is JSON kept as text inside the row, so it has to be parsed here to show
            // a mistake in it.
            ReadAuthoredJson<std::vector<StatusDef>>(dungeon.Status, "balance/DungeonDef.json: " + dungeon.Id);
        });
    }
}

void CheckComics(Container& services, const platform::ContentCheck::Report& report) {
    // Each value of the enum needs a comic of the same name, as `GetComics` throws for an id it
    // does not find.
    for (const ComicsEnum asked : engine::EnumUtils::GetValues<ComicsEnum>())
        report.Try([&] { services.Get<IComicsService>().GetComics(EnumText(asked)); });
    for (const ComicsConfig& comics : services.Get<ComicsGlobalConfig>().Configs) {
        report.Try([&] { platform::ReadScenes(services.Get<platform::ContentPaths>(), comics.Id); });
        // Comics with independent frames may leave the duration at 0; the others need more than
        // that.
        if (!comics.IndependentFrames && comics.AnimationDuration <= 0)
            report.Tell("config/Comics.json: " + comics.Id + " runs by itself and needs an AnimationDuration");
    }
}

}   // namespace

void AddWorlds(engine::Host& host) {
    // The checks below capture this reference. It names the container itself and not a local, so
    // they may run after this function has returned, as long as the container lives.
    Container& services = *host.Services;
    auto& assets = services.Get<engine::SettingsAssets>();
    engine::AddSettings<DialogGlobalConfig>(services, assets, "Dialogs");
    engine::AddSettings<ComicsGlobalConfig>(services, assets, "Comics");
    services.Single<WorldSettingsService>();
    services.Single<UniverseService, IUniverseService>();
    services.Single<ComicsService, IComicsService>();
    host.Checks.AddNames(ContentKind::World, [&services](const std::string& name) {
        return std::ranges::count(services.Get<WorldSettingsService>().WorldDefs(), name, &WorldDef::Id) > 0;
    });
    host.Checks.AddNames(ContentKind::Dungeon, [&services](const std::string& name) {
        return name == "None" || name == "DefaultLoot" ||   // what needs no dungeon
               std::ranges::count(services.Get<WorldSettingsService>().DungeonDefs(), name, &DungeonDef::Id) > 0;
    });
    host.Checks.Add("campaign", [&services](const platform::ContentCheck::Report& report) {
        // The outer `Try` covers what the inner ones do not, such as fetching the service.
        report.Try([&] { CheckCampaign(services, report); });
    });
    host.Checks.Add("comics", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] { CheckComics(services, report); });
    });
}

}   // namespace meta
