/*
 * Puts the shop into the host's container and adds the check of its content. `AddShop` registers
 * the services, fills `OfferKinds` on the way, and leaves a "shop" check that looks its services
 * up only when it runs. That check compares the balance tables with each other, then the things
 * priced in real money with the rows of `InAppDef`, and last the pictures named in the formats. A
 * broken rule throws from `Require`, so rules that must be judged apart from each other sit in
 * separate `report.Try` calls.
 */
#include <algorithm>
#include <stdexcept>

#include "engine/Host.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/Register.h"
#include "meta/cards/Collection.h"
#include "meta/heroes/HeroService.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/CurrencyPackService.h"
#include "meta/shop/DailyRewardService.h"
#include "meta/shop/InAppService.h"
#include "meta/shop/OfferKinds.h"
#include "meta/shop/OfferMetaService.h"
#include "meta/shop/PaymentService.h"
#include "meta/shop/UiFormatConfig.h"
#include "meta/shop/offers/CardsPackOfferService.h"
#include "meta/shop/offers/DailySpecialOfferService.h"
#include "meta/shop/offers/FreeOfferService.h"
#include "meta/shop/offers/StartedOfferService.h"
#include "meta/shop/offers/UniqueOfferService.h"
#include "meta/worlds/Worlds.h"
#include "platform/content/PictureChecks.h"
#include "platform/preferences/Preferences.h"
#include "platform/services/Analytics.h"
#include "platform/services/Store.h"

namespace meta {
namespace {

// The key under which `AddOffers` files the offer and by which the factory in `AddShop` finds it
// again. Both must use this constant, or the lookup asks for a name that was not registered.
constexpr const char* kPersonalOffer = "Personal";

/// To add one, see the README in `meta`.
void AddOffers(OfferKinds& kinds) {
    // These kinds are keyed by the `OfferType` that a row of the booster table carries.
    kinds.Sell<OfferService>(OfferType::Booster);
    kinds.Sell<CardsPackOfferService>(OfferType::CardOffer);
    kinds.Sell<UniqueOfferService>(OfferType::UniqueOffer);
    kinds.Sell<StartedOfferService>(OfferType::StartedOffer);
    kinds.Sell<FreeOfferService>(OfferType::FreeOffer);

    // These are keyed by a name instead, and the name is what `GetTimedOffer` takes.
    kinds.SellForAWhile<MiniSpecialOfferService>("MiniSpecial");
    kinds.SellForAWhile<PersonalOfferCalculationService>(kPersonalOffer);
    kinds.SellForAWhile<DailySpecialOfferService>("DailySpecial");
}

constexpr int kUniqueOffers = 4;   // the cards of the day in the shop

// The sentence must begin with the name of the table's file, because "balance/" is put right
// before it: "balance/BoosterDef.json: there is no booster x". Callers build the sentence even
// when the rule holds.
void Require(bool isTrue, const std::string& sentence) {
    if (!isTrue) throw std::invalid_argument("balance/" + sentence);
}

// Checks that a unique offer is sold for coins or gems, and that a rarity it can draw is also
// named in its `CustomPrice`.
void CheckUniqueOffer(const BoosterDef& def) {
    Require(def.CostType == CostType::Soft || def.CostType == CostType::Hard,
            "BoosterDef.json: " + def.Id + " must be sold for coins or gems: the CostType Soft or Hard");
    // The labels are searched for as plain text in `CustomPrice`, so they keep the colon and the
    // exact case used there.
    const std::pair<const char*, float> weights[] = {{"Common:", def.CommonDropChange},
                                                     {"Rare:", def.RareDropChange},
                                                     {"Epic:", def.EpicDropChange},
                                                     {"Legendary:", def.LegendaryDropChange}};
    for (const auto& [rarity, weight] : weights) {
        // A weight of 0 means that the rarity needs no entry. With Common at 70 and Epic at 0,
        // "Common:" must be in the text and "Epic:" may be left out.
        Require(weight == 0 || def.CustomPrice.find(rarity) != std::string::npos,
                "BoosterDef.json: " + def.Id + " can draw a rarity that its CustomPrice does not name: " + rarity);
    }
}

void CheckBoosters(engine::IJsonSettingLoader& tables, const platform::ContentCheck::Report& report) {
    const auto boosters = tables.GetData<BoosterDef>();
    // Throws for an unknown id, so callers use the result without a test for null. The reference
    // points into `boosters` and must not outlive this function.
    const auto find = [&](const std::string& id) -> const BoosterDef& {
        const auto found = std::ranges::find(boosters, id, &BoosterDef::Id);
        Require(found != boosters.end(), "BoosterDef.json: there is no booster " + id);
        return *found;
    };
    for (const auto& def : boosters) {
        // One `Try` for each row keeps a bad booster from hiding the rows after it. Within a row
        // the first broken rule ends the check.
        report.Try([&] {
            if (def.OfferType == OfferType::UniqueOffer) CheckUniqueOffer(def);
            Require(def.OfferType != OfferType::CardOffer || !def.MandatoryCards.empty(),
                    "BoosterDef.json: the card offer " + def.Id + " needs fixed cards");
        });
    }
    report.Try([&] {
        Require(std::ranges::count(boosters, OfferType::UniqueOffer, &BoosterDef::OfferType) == kUniqueOffers,
                "BoosterDef.json: there must be " + std::to_string(kUniqueOffers) + " unique offers");
    });
    // Lives outside the loop because it counts rows, also those that fail. For the days 1, 2, 4, 5
    // the third row is compared with 3 and the fourth with 4, so both are refused. The day is
    // tested first, so a row with a wrong day does not get as far as its booster.
    int day = 0;
    for (const auto& reward : tables.GetData<DailyRewardDef>()) {
        report.Try([&] {
            Require(reward.DayNumber == ++day, "DailyRewardDef.json: the days must go up from 1 without a gap");
            const BoosterDef& def = find(reward.BoosterId);
            Require(def.OfferType == OfferType::Booster && def.CostType == CostType::Free,
                    "DailyRewardDef.json: " + def.Id + " must be free and of the kind Booster");
        });
    }
    for (const auto& league : tables.GetData<EndlessBoosterDef>()) {
        report.Try([&] {
            Require(find(league.BoosterId).OfferType == OfferType::EndlessBooster,
                    "EndlessBoosterDef.json: " + league.BoosterId + " must be of the kind EndlessBooster");
        });
    }
}

/// What costs real money must be known to the store, and what the store sells must be known to the game.
void CheckProducts(Container& services) {
    // Works in both directions on one list of ids: first what is priced in real money, then what
    // the store table offers. It throws at the first mismatch, so one run names one of them.
    const auto products = services.Get<engine::IJsonSettingLoader>().GetData<InAppDef>();
    std::vector<std::string> priced;
    // Generic because the lists hold different types; an item only has to point to something with
    // `Cost()` and `Id()`.
    const auto add = [&](const auto& items) {
        for (const auto& item : items) {
            if (item->Cost().CostType == CostType::InApp) priced.push_back(item->Id());
        }
    };
    add(services.Get<BoosterService>().Boosters());
    add(services.Get<ICurrencyPackService>().Hard());
    for (const auto& hero : services.Get<IHeroService>().Heroes()) {
        // A hero can be priced itself, apart from its skins. `add` wants a list, so the hero goes
        // in as a list of one.
        add(std::vector{hero});
        add(hero->Skins());
    }
    for (const auto& id : priced)
        Require(std::ranges::count(products, id, &InAppDef::Id) == 1, "InAppDef.json: " + id + " must have one row");
    // Exactly one again, so an id that two things share is refused here too: it stands in `priced`
    // twice, and the count is 2.
    for (const auto& product : products)
        Require(std::ranges::count(priced, product.Id) == 1, "InAppDef.json: nothing is sold as " + product.Id);
}

}   // namespace

// The settings assets must already be in the container, as the first step fetches them.
void AddShop(engine::Host& host) {
    Container& services = *host.Services;
    engine::AddSettings<UiFormatConfig>(services, services.Get<engine::SettingsAssets>(), "UiFormatConfig");
    services.Single<InAppService, IInAppService>();
    services.Single<PaymentService, IPaymentService>();
    services.Single<CurrencyPackService, ICurrencyPackService>();
    services.Single<BoosterService>();
    services.Single<DailyOfferPersistentPool>();
    services.Single<OfferKinds>();
    // Has to come after `OfferKinds` is registered, since it is fetched from the container here to
    // be filled.
    AddOffers(services.Get<OfferKinds>());
    services.Single<OfferMetaService, IOfferMetaService>();
    // The offer is owned by the offer service, so this hands out that same object under its own
    // interface and does not build a second one. The cast is to a reference: if the name were
    // registered with another class, it would throw `std::bad_cast` and not give a null.
    services.Factory<PersonalOfferCalculationService, IPersonalOfferCalculationService>([](Container& container) {
        auto& offer = container.Get<IOfferMetaService>().GetTimedOffer(kPersonalOffer);
        return Ref(&dynamic_cast<PersonalOfferCalculationService&>(offer));
    });
    services.Single<DailyRewardService, IDailyRewardService, IDailyRewardTestService>();
    host.Registry.System<BlockInputOnPurchaseHandler>();

    // The lambda holds references to the container and to `host.Checks`, so both must still exist
    // when the check runs.
    host.Checks.Add("shop", [&services, &checks = host.Checks](const platform::ContentCheck::Report& report) {
        // `CheckBoosters` gets the report as well, for its rows. The outer `Try` is there for what
        // is thrown between them, for instance while a table is read.
        report.Try([&] { CheckBoosters(services.Get<engine::IJsonSettingLoader>(), report); });
        report.Try([&] { CheckProducts(services); });
        const auto& formats = services.Get<UiFormatConfig>();
        const platform::TextPlace place{std::make_shared<std::string>("config/UiFormatConfig.json")};
        // These are formats whose defaults contain a sprite. `InAppFormat` has none by default and
        // is not looked at here.
        for (const auto& format : {formats.SoftFormat, formats.HardFormat, formats.CardFormat, formats.TimerFormat})
            checks.CheckNames(platform::SpritesIn(format, place), report);
    });
}

}   // namespace meta
