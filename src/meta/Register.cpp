#include "meta/Register.h"

#include "base/Container.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/cards/CardsService.h"
#include "meta/run/Register.h"
#include "meta/state/ConstantBalanceService.h"
#include "meta/state/UnitBalance.h"
#include "platform/content/ContentCheck.h"

namespace meta {

void RegisterMeta(Container& services) {
    services.Single<CardsService, ICardsService, battle::ICardsService, ILevelLimitService>();
    services.Single<ConstantBalanceService, IConstantBalanceService>();
    services.Single<EnemyBalanceService, IEnemyBalanceService>();
    services.Single<ObstacleBalanceService, IObstacleBalanceService>();
    RegisterRuns(services);
}

void AddMetaChecks(platform::ContentCheck& check, Container& services) {
    check.Add("balance", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] { services.Get<IConstantBalanceService>(); });
        report.Try([&] { services.Get<ICardsService>(); });
        report.Try([&] { services.Get<IEnemyBalanceService>(); });
        report.Try([&] { services.Get<IObstacleBalanceService>(); });
    });
    AddRunChecks(check, services);
}

}   // namespace meta
