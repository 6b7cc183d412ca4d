#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/Register.h"
#include "meta/debug/DebugService.h"
#include "meta/heroes/HeroService.h"
#include "meta/player/Currency.h"
#include "meta/player/SaveDocument.h"
#include "meta/state/ConstantBalanceService.h"
#include "meta/state/Constants.h"
#include "platform/localization/Localization.h"

namespace meta {

void AddHeroes(engine::Host& host) {
    Container& services = *host.Services;
    services.Single<HeroService, IHeroService, IRunHero>();
    host.Checks.Add("heroes", [&services](const platform::ContentCheck::Report& report) {
        const auto& texts = services.Get<platform::Localization>();
        const auto needText = [&](const std::string& owner, const std::string& term) {
            if (!texts.Has(term)) report.Tell("balance: " + owner + " needs the text " + term);
        };
        report.Try([&] {
            for (const auto& hero : services.Get<IHeroService>().Heroes()) {
                needText(hero->Id(), hero->Name());
                for (const auto& skill : hero->Skills()) needText(skill->Id, skill->Description);
            }
        });
    });
}

}   // namespace meta
