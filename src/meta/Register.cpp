#include "meta/Register.h"

#include "base/Container.h"
#include "base/Random.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/save/StateRegister.h"
#include "meta/cards/CardsService.h"
#include "meta/debug/DebugService.h"
#include "meta/heroes/HeroService.h"
#include "meta/player/MetaSaveStorage.h"
#include "meta/player/PlayerServices.h"
#include "meta/player/SessionService.h"
#include "meta/player/TutorialService.h"
#include "meta/run/DungeonGeneratorSettings.h"
#include "meta/run/Register.h"
#include "meta/state/ConstantBalanceService.h"
#include "meta/state/UnitBalance.h"
#include "meta/worlds/ComicsService.h"
#include "meta/worlds/Dialogs.h"
#include "meta/worlds/UniverseService.h"
#include "meta/worlds/WorldSettingsService.h"
#include "platform/content/ContentCheck.h"
#include "platform/localization/Localization.h"
#include "platform/services/Analytics.h"
#include "platform/services/Cloud.h"
#include "rules/statuses/StatusRecords.h"

namespace meta {
namespace {

void AddPlayer(Container& services) {
    services.Single<SaveDefaults>();
    engine::RegisterState<MetaSaveStorage>(services);
    services.Single<SessionService, ISessionService>();
    services.Single<UpdateHandleService, IUpdateHandleService>();
    services.Single<SettingService, ISettingService>();
    services.Single<PolicyService, IPolicyService>();
    services.Single<ScreenInfoService, IScreenInfoService>();
    services.Single<UserService, IUserService>();
    services.Single<TutorialService, ITutorialService, battle::ITutorialFlags>();
}

void AddWorlds(Container& services) {
    auto& assets = services.Get<engine::SettingsAssets>();
    engine::AddSettings<DialogGlobalConfig>(services, assets, "Dialogs");
    engine::AddSettings<ComicsGlobalConfig>(services, assets, "Comics");
    services.Single<WorldSettingsService>();
    services.Single<UniverseService, IUniverseService>();
    services.Single<ComicsService, IComicsService>();
}

void AddHeroes(Container& services) { services.Single<HeroService, IHeroService, IRunHero>(); }

void CheckCampaign(Container& services, const platform::ContentCheck::Report& report) {
    const auto& texts = services.Get<platform::Localization>();
    const auto needText = [&](const std::string& owner, const std::string& term) {
        if (!texts.Has(term)) report.Tell("balance: " + owner + " needs the text " + term);
    };
    const auto& worlds = services.Get<WorldSettingsService>();
    for (const auto& world : worlds.WorldDefs()) {
        needText(world.Id, world.Name);
        for (const auto& id : world.DungeonsIds) report.Try([&] { worlds.GetDungeonDef(id); });
    }
    for (const auto& dungeon : worlds.DungeonDefs()) {
        for (const auto& term : {dungeon.Name, dungeon.Description1, dungeon.Description2}) needText(dungeon.Id, term);
        report.Try([&] { ReadJson<std::vector<StatusDef>>(dungeon.Status, "balance/DungeonDef.json: " + dungeon.Id); });
    }
    for (const auto& hero : services.Get<IHeroService>().Heroes()) {
        needText(hero->Id(), hero->Name());
        for (const auto& skill : hero->Skills()) needText(skill->Id, skill->Description);
    }
}

}   // namespace

void RegisterMeta(Container& services) {
    services.Single<CardsService, ICardsService, battle::ICardsService, ILevelLimitService>();
    services.Single<ConstantBalanceService, IConstantBalanceService>();
    services.Single<EnemyBalanceService, IEnemyBalanceService>();
    services.Single<ObstacleBalanceService, IObstacleBalanceService>();
    RegisterRuns(services);
    services.Single<DebugService, IDebugService>();
    AddPlayer(services);
    AddWorlds(services);
    AddHeroes(services);
}

void AddMetaChecks(platform::ContentCheck& check, Container& services) {
    check.Add("balance", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] { services.Get<IConstantBalanceService>(); });
        report.Try([&] { services.Get<ICardsService>(); });
        report.Try([&] { services.Get<IEnemyBalanceService>(); });
        report.Try([&] { services.Get<IObstacleBalanceService>(); });
    });
    AddRunChecks(check, services);
    check.Add("campaign", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] { CheckCampaign(services, report); });
    });
}

}   // namespace meta
