#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/Register.h"
#include "meta/cards/CardsService.h"

namespace meta {

void AddCards(engine::Host& host) {
    Container& services = *host.Services;
    services.Single<CardsService, ICardsService, battle::ICardsService, ILevelLimitService>();
    host.Checks.Add("cards", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] { services.Get<ICardsService>(); });
    });
}

}   // namespace meta
