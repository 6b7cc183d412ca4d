#include "screens/Register.h"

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
        for (const auto& booster : services.Get<meta::BoosterService>().Boosters()) {
            if (booster->Def().OfferType == meta::OfferType::UniqueOffer) continue;   // its card has a name
            if (booster->Def().OfferType == meta::OfferType::CardOffer) {
                const platform::TextPlace place{std::make_shared<std::string>("balance/BoosterDef.json")};
                checks.CheckNames({{ContentKind::Picture, "item:" + booster->Id(), place}}, report);
            }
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
