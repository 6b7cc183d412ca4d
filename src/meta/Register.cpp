/*
 * Registers the balance tables and the debug service in the host's container, adds a check that
 * goes through the tables, and then lets each feature register itself.
 */
#include "meta/Register.h"

#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/game/EnumUtils.h"
#include "meta/DebugService.h"
#include "meta/balance/ConstantBalanceService.h"
#include "meta/balance/UnitBalance.h"
#include "rules/EnemyType.h"

namespace meta {

void AddMeta(engine::Host& host) {
    Container& services = *host.Services;
    services.Single<ConstantBalanceService, IConstantBalanceService>();
    services.Single<EnemyBalanceService, IEnemyBalanceService>();
    services.Single<ObstacleBalanceService, IObstacleBalanceService>();
    // One class stands behind both interfaces, so battle code can ask for the switches without
    // knowing IDebugService.
    services.Single<DebugService, IDebugService, battle::IBattleDebugSwitches>();
    // The check keeps a reference to the container, which must still exist when it runs.
    host.Checks.Add("balance", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] { services.Get<IConstantBalanceService>(); });
        // The outer Try covers getting the service, the inner one each enemy type by itself, so
        // that every type has its own attempt.
        report.Try([&] {
            const auto& enemies = services.Get<IEnemyBalanceService>();
            for (const auto type : engine::EnumUtils::GetValues<battle::EnemyType>())
                report.Try([&] { enemies.GetDef(type); });
        });
        report.Try([&] {
            const auto& obstacles = services.Get<IObstacleBalanceService>();
            for (const auto type : engine::EnumUtils::GetValues<battle::ObstacleType>())
                report.Try([&] { obstacles.GetDef(type); });
        });
    });

    AddSave(host);
    AddPlayer(host);
    AddCards(host);
    AddWorlds(host);
    AddRun(host);
    AddHeroes(host);
    AddShop(host);
    AddEndless(host);
    AddLobby(host);
    AddFight(host);
}

}   // namespace meta
