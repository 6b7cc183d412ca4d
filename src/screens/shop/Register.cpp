#include "engine/ui/AddScreen.h"
#include "meta/cards/ICardsService.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/InApp.h"
#include "meta/shop/Offers.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/device/IDevice.h"
#include "platform/localization/Localization.h"
#include "screens/Register.h"
#include "screens/shop/DailyRewardScreen.h"
#include "screens/shop/CardPackPromotionScreen.h"
#include "screens/shop/ShopScreen.h"
#include "screens/shop/WareInfoScreen.h"

namespace screens {

void AddShop(engine::Host& host) {
    using engine::UiLayers;
    host.Components.Add<WareView>();
    host.Components.Add<DailyRewardView>();
    host.Components.Add<UniqueOfferView>();
    host.Services->Single<WareTexts>();
    host.Services->Single<OfferBuyer>();
    AddScreen(host, meta::ShopScreen, UiLayers::SubstrateOverlay);
    AddScreen(host, meta::WareInfoScreen, UiLayers::PopupStack);
    AddScreen(host, meta::CardPackPromotionScreen, UiLayers::PopupStack);
    AddScreen(host, meta::DailyRewardScreen, UiLayers::PopupStack);
}

}   // namespace screens
