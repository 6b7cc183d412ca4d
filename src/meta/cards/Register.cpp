/*
 * Registers the services for cards, decks and card rewards with the host's container, and adds a
 * content check that tries them out.
 */
#include "meta/Register.h"
#include "base/Random.h"
#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/game/EnumUtils.h"
#include "meta/balance/Constants.h"
#include "meta/cards/CardRewardService.h"
#include "meta/cards/CardsService.h"
#include "meta/cards/DeckService.h"
#include "meta/cards/PlayerCardsService.h"
#include "meta/cards/State.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/worlds/WorldSettingsService.h"
#include "meta/worlds/Worlds.h"
#include "platform/localization/Localization.h"
#include "platform/services/Analytics.h"
#include "rules/CardType.h"

namespace meta {

void AddCards(engine::Host& host) {
    Container& services = *host.Services;
    // One class stands behind both card interfaces and the level limits. PlayerCardsService asks
    // for two of these separately.
    services.Single<CardsService, ICardsService, battle::ICardsService, ILevelLimitService>();
    services.Single<PlayerCardsService, IPlayerCardsService>();
    services.Single<DeckService, IDeckMetaService>();
    services.Single<CardRewardService, ICardRewardService>();
    host.Checks.Add("cards", [&services](const platform::ContentCheck::Report& report) {
        // Asking for the deck service builds it with all it needs, so a failure there shows up in
        // the check.
        report.Try([&] { services.Get<IDeckMetaService>(); });
        report.Try([&] {
            const auto& cards = services.Get<ICardsService>();
            // GetDef raises for a kind without a row. Each kind has its own Try, so a missing row
            // is tied to that kind.
            for (const auto type : engine::EnumUtils::GetValuesExcept({battle::CardType::None}))
                report.Try([&] { cards.GetDef(type); });
        });
    });
}

}   // namespace meta
