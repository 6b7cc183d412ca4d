/*
 * Registers with the host what the card screens are made of: interactors and settings in the
 * service container, component types in the component table, and the screens themselves, each with
 * the layer it belongs to. It runs nothing of the screens; it only has to be called before they
 * are needed.
 */
#include "screens/Register.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/ui/AddScreen.h"
#include "engine/ui/ScreenPool.h"
#include "looks/CardView.h"
#include "looks/CardViewConfig.h"
#include "looks/DragArrowController.h"
#include "looks/FakeCardsStackController.h"
#include "looks/MessageController.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/shop/UiFormatConfig.h"
#include "meta/worlds/Worlds.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "platform/services/Analytics.h"
#include "screens/cards/CardDeckInfoPopup.h"
#include "screens/cards/CardDeckScreen.h"
#include "screens/cards/DecksEditorScreen.h"
#include "screens/cards/RewardScreen.h"

namespace screens {

void AddCards(engine::Host& host) {
    using engine::UiLayers;
    // A reference, like the table below: entries added to a copy would be lost when the function
    // returns.
    Container& services = *host.Services;
    services.Single<RewardScreenInteractor>();
    services.Single<CardDeckScreenInteractor>();
    // The settings assets are fetched from the container right here, so they have to be available
    // there before AddCards is called.
    engine::AddSettings<SortsAndFiltersConfigs>(services, services.Get<engine::SettingsAssets>(),
                                                "SortsAndFiltersConfigs");

    platform::ComponentTable& table = host.Components;
    table.Add<RewardController>();
    table.Add<RewardCollectionView>();
    table.Add<CardDragController>();
    table.Add<DeckAreas>();
    table.Add<CardController>();
    table.Add<CardLibraryController>();
    table.Add<DeckSlotController>();
    table.Add<SortButton>();
    table.Add<FilterButton>();
    table.Add<SortsView>();
    table.Add<FiltersView>();
    table.Add<DeckEditor>();

    AddScreen(host, meta::RewardScreen, UiLayers::PopupStack);
    AddScreen(host, meta::CardDeckScreen, UiLayers::SubstrateOverlay);
    AddScreen(host, CardDeckInfoPopup, UiLayers::PopupStack);
    AddScreen(host, meta::DecksEditorScreen, UiLayers::PopupStack);
    AddScreen(host, LevelUpInfoPopup, UiLayers::UpperPopupStack);
}

}   // namespace screens
