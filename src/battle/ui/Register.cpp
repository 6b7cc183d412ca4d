/*
 * Connects the HUD to the program. AddBattleUi runs once for the host: it names the components,
 * loads the settings, adds a content check and registers the screens. RegisterBattleToasts runs
 * for the container of a battle, since toasts belong to that battle and not to the host.
 */
#include "battle/ui/Register.h"

#include "battle/ui/BattleScreenPresenter.h"
#include "battle/ui/DescriptionScreen.h"
#include "battle/ui/card/CardViewConfig.h"
#include "battle/ui/card/FakeCardsStackController.h"
#include "battle/ui/hand/BuffIndicator.h"
#include "battle/ui/toasts/NotificationScreen.h"
#include "battle/ui/toasts/NotificationView.h"
#include "battle/ui/widgets/DragArrowController.h"
#include "battle/ui/widgets/MessageController.h"
#include "battle/ui/widgets/TypeTextAnimationPlayer.h"
#include "battle/view/statuses/StatusRow.h"
#include "battle/view/units/UnitLooks.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/ui/AddScreen.h"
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
#include "rules/abilities/CardType.h"

namespace battle {

namespace {

// A component that a template names needs a line here, or the table does not know its type.
void AddComponents(platform::ComponentTable& table) {
    table.Add<CardView>();
    table.Add<CardAttributesView>();
    table.Add<CardAttributeView>();
    table.Add<CardInfoView>();
    table.Add<FakeCardsStackController>();

    table.Add<HandSlotView>();
    table.Add<HandSlotCollectionView>();
    table.Add<BuffIndicator>();

    table.Add<ActionPointsView>();
    table.Add<AutoBattleButtons>();
    table.Add<BattleHintsView>();
    table.Add<EnemyTurnEffect>();
    table.Add<ShowFromViewportAnimation>();
    // Statuses list their own components; the overload for the container is called in AddBattleUi.
    RegisterStatuses(table);

    table.Add<DragArrowController>();
    table.Add<ImageAreaMask>();
    table.Add<MessageController>();
    table.Add<TypeTextAnimationPlayer>();
}

}   // namespace

void AddBattleUi(engine::Host& host) {
    using engine::UiLayers;
    Container& services = *host.Services;
    AddComponents(host.Components);
    // The settings assets are fetched at once, so they must be in the container before this call.
    // The string is the name of the settings file without its ending.
    engine::AddSettings<CardViewConfig>(services, services.Get<engine::SettingsAssets>(), "CardViewConfig");
    engine::AddSettings<TutorialMessageConfigs>(services, services.Get<engine::SettingsAssets>(),
                                                "TutorialMessageConfigs");
    // A message name is valid if some config has it as its Id. The configs are fetched when the
    // check runs, not here, and the container is held by reference, so it must live as long as the
    // checks.
    host.Checks.AddNames(ContentKind::Message, [&services](const std::string& name) {
        const auto& messages = services.Get<TutorialMessageConfigs>().Configs;
        return std::ranges::count(messages, name, &TutorialMessageConfigs::TutorialMessageConfig::Id) > 0;
    });
    RegisterStatuses(services);
    // Looks that somebody registered earlier are kept.
    if (!services.Has<UnitLooks>()) services.Single<UnitLooks>();
    engine::AddScreen<BattleScreenPresenter>(host, UiLayers::DefaultStack);
    AddScreen(host, Description, UiLayers::PopupStack);
    // Notifications go to the default overlay, except "Turn", which has a layer of its own.
    AddScreen(host, Notification, {UiLayers::DefaultOverlay, {{"Turn", UiLayers::TurnNotifications}}});
}

void RegisterBattleToasts(Container& battle) { battle.Single<NotificationView, INotificationView>(); }

}   // namespace battle
