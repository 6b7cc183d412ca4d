/*
 * Makes the battle's interface known to the host: first the component types, then the screens,
 * each with the layer it lies on. The toasts are registered apart from these, in the container of
 * a single battle.
 */
#include "stage/ui/Register.h"

#include "engine/ui/AddScreen.h"
#include "engine/ui/ScreenPool.h"
#include "platform/input/PointerInput.h"
#include "platform/localization/Localization.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Layouts.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"
#include "rules/CardType.h"
#include "stage/ui/BattleScreenPresenter.h"
#include "stage/ui/DescriptionScreen.h"
#include "stage/ui/hand/BuffIndicator.h"
#include "stage/ui/toasts/NotificationScreen.h"
#include "stage/ui/toasts/NotificationView.h"

namespace battle {

namespace {

// The types are given without arguments, though a constructor such as that of `BuffIndicator`
// takes a service by reference; supplying it is left to whoever creates the component.
void AddComponents(platform::ComponentTable& table) {
    table.Add<HandSlotView>();
    table.Add<HandSlotCollectionView>();
    table.Add<BuffIndicator>();

    table.Add<ActionPointsView>();
    table.Add<AutoBattleButtons>();
    table.Add<BattleHintsView>();
    table.Add<DescriptionParticles>();
    table.Add<EnemyTurnEffect>();
    table.Add<ShowFromViewportAnimation>();
}

}   // namespace

void AddBattleUi(engine::Host& host) {
    using engine::UiLayers;
    AddComponents(host.Components);
    engine::AddScreen<BattleScreenPresenter>(host, UiLayers::DefaultStack);
    AddScreen(host, Description, UiLayers::PopupStack);
    // Gives a default layer and, for the key "Turn", a different one.
    AddScreen(host, Notification, {UiLayers::DefaultOverlay, {{"Turn", UiLayers::TurnNotifications}}});
}

void RegisterBattleToasts(Container& battle) { battle.Single<NotificationView, INotificationView>(); }

}   // namespace battle
