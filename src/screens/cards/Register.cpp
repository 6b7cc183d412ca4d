#include "screens/Register.h"
#include "battle/ui/card/CardView.h"
#include "battle/ui/card/CardViewConfig.h"
#include "battle/ui/card/FakeCardsStackController.h"
#include "engine/ui/AddScreen.h"
#include "engine/ui/ScreenPool.h"
#include "meta/player/Currency.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "screens/cards/RewardScreen.h"

namespace screens {

void AddCards(engine::Host& host) {
    using engine::UiLayers;
    host.Services->Single<RewardScreenInteractor>();
    host.Components.Add<RewardController>();
    host.Components.Add<RewardCollectionView>();
    AddScreen(host, meta::RewardScreen, UiLayers::PopupStack);
}

}   // namespace screens
