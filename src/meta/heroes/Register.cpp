/*
 * Registers HeroService under both its interfaces and adds a content check for it.
 */
#include "meta/Register.h"
#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/DebugService.h"
#include "meta/balance/ConstantBalanceService.h"
#include "meta/balance/Constants.h"
#include "meta/heroes/HeroService.h"
#include "meta/heroes/State.h"
#include "meta/player/Currency.h"
#include "platform/localization/Localization.h"

namespace meta {

void AddHeroes(engine::Host& host) {
    Container& services = *host.Services;
    services.Single<HeroService, IHeroService, IRunHero>();
    // Getting the service is the whole check: it has to be built from its tables for that, and Try
    // takes what goes wrong. The container is captured by reference and must outlive the check.
    host.Checks.Add("heroes", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] { services.Get<IHeroService>(); });
    });
}

}   // namespace meta
