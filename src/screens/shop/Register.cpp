#include "screens/Register.h"

#include <algorithm>
#include <set>

#include "engine/ui/AddScreen.h"
#include "meta/cards/ICardsService.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/InApp.h"
#include "meta/shop/Offers.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/audio/Audio.h"
#include "platform/device/IDevice.h"
#include "platform/localization/Localization.h"
#include "platform/templates/Templates.h"
#include "screens/shop/CardPackPromotionScreen.h"
#include "screens/shop/DailyRewardScreen.h"
#include "screens/shop/ShopScreen.h"
#include "screens/shop/WareInfoScreen.h"

namespace screens {

static platform::ContentMention PictureOf(const meta::PricedItem& ware, const char* table) {
    return {ContentKind::Picture, "item:" + ware.Id(), {std::make_shared<std::string>(table)}};
}

void AddShop(engine::Host& host) {
    using engine::UiLayers;
    host.Components.Add<WareView>();
    host.Components.Add<OfferView>();
    host.Components.Add<DailyRewardView>();
    host.Components.Add<UniqueOfferView>();
    host.Services->Single<WareTexts>();
    host.Services->Single<OfferBuyer>();
    AddScreen(host, meta::ShopScreen, UiLayers::SubstrateOverlay);
    AddScreen(host, meta::WareInfoScreen, UiLayers::PopupStack);
    AddScreen(host, meta::CardPackPromotionScreen, UiLayers::PopupStack);
    AddScreen(host, meta::DailyRewardScreen, UiLayers::PopupStack);

    host.Checks.Add("names of wares", [&services = *host.Services,
                                       &checks = host.Checks](const platform::ContentCheck::Report& report) {
        const auto& texts = services.Get<platform::Localization>();
        const auto& packs = services.Get<meta::ICurrencyPackService>();
        const auto& caskets = services.Get<meta::IConstantBalanceService>().Values().ShopBoosterPacksIds;
        for (const auto* list : {&packs.Soft(), &packs.Hard()})
            for (const auto& pack : *list)
                checks.CheckNames({PictureOf(*pack, "balance/CurrencyPackDef.json")}, report);
        for (const auto& booster : services.Get<meta::BoosterService>().Boosters()) {
            const auto kind = booster->Def().OfferType;
            if (kind == meta::OfferType::UniqueOffer) continue;   // its card has a name
            if (kind == meta::OfferType::CardOffer || kind == meta::OfferType::FreeOffer ||
                std::ranges::count(caskets, booster->Id()))   // all others are shown by what is in them
                checks.CheckNames({PictureOf(*booster, "balance/BoosterDef.json")}, report);
            const auto term = WareTexts::NameTerm(booster->Id());
            if (!texts.Has(term)) report.Tell("balance/BoosterDef.json: " + booster->Id() + " needs the text " + term);
        }
    });
    host.Checks.Add("places of offers", [&services = *host.Services](const platform::ContentCheck::Report& report) {
        const auto& offers = services.Get<meta::IOfferMetaService>();
        std::set<std::string> placed;
        for (const char* page : {"screens/ShopScreen", "screens/WorldScreen"}) {
            auto& shown = services.Get<platform::Templates>().Instantiate(page);
            for (const auto& view : OfferView::AllOf(shown)) {
                report.Try([&] { offers.GetTimedOffer(view->Offer); });
                placed.insert(view->Offer);
            }
            shown.Destroy();
        }
        for (const auto& name : offers.TimedOffers()) {
            if (!placed.contains(name)) report.Tell("templates/screens/ShopScreen.xml: no OfferView shows " + name);
        }
    });
}

}   // namespace screens
