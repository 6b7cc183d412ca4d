/*
 * Enters what the looks need into the host: component classes into its table, configurations and
 * shared looks into its container, and a check for the names of messages. Templates can then name
 * the components, and the components get their configurations from the container. The parts that
 * others may register too are guarded by a lookup first.
 */
#include "looks/Register.h"

#include <algorithm>

#include "engine/Host.h"
#include "engine/assets/SettingsLoader.h"
#include "looks/CardView.h"
#include "looks/CardViewConfig.h"
#include "looks/DragArrowController.h"
#include "looks/FakeCardsStackController.h"
#include "looks/ImageAreaMask.h"
#include "looks/MessageController.h"
#include "looks/StatusRow.h"
#include "looks/TutorialMessageConfigs.h"
#include "looks/TypeTextAnimationPlayer.h"
#include "looks/UnitLooks.h"
#include "platform/content/ContentCheck.h"
#include "platform/templates/Bind.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Layouts.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Text.h"
#include "rules/CardType.h"

namespace battle {

// StatusRow answers for both classes: where it is found, StatusPill is taken to be there as well,
// so the two must be added together.
void RegisterStatuses(platform::ComponentTable& table) {
    if (table.Find("StatusRow")) return;
    table.Add<StatusRow>();
    table.Add<StatusPill>();
}

void RegisterStatuses(Container& services) {
    if (!services.Has<StatusLooks>()) services.Single<StatusLooks>();
}

void AddLooks(engine::Host& host) {
    platform::ComponentTable& table = host.Components;
    table.Add<CardView>();
    table.Add<CardAttributesView>();
    table.Add<CardAttributeView>();
    table.Add<CardInfoView>();
    table.Add<FakeCardsStackController>();
    RegisterStatuses(table);
    table.Add<DragArrowController>();
    table.Add<ImageAreaMask>();
    table.Add<MessageController>();
    table.Add<TypeTextAnimationPlayer>();

    Container& services = *host.Services;
    // The settings assets must be in the container before AddLooks is called, since they are
    // fetched here and now.
    auto& assets = services.Get<engine::SettingsAssets>();
    engine::AddSettings<CardViewConfig>(services, assets, "CardViewConfig");
    engine::AddSettings<TutorialMessageConfigs>(services, assets, "TutorialMessageConfigs");
    engine::AddSettings<TypeTextAnimationConfig>(services, assets, "TypeTextAnimationConfig");
    // The configurations are fetched when a name is checked, not at registration. The lambda holds
    // the container by reference, so the container must outlive the checks.
    host.Checks.AddNames(ContentKind::Message, [&services](const std::string& name) {
        const auto& messages = services.Get<TutorialMessageConfigs>().Configs;
        return std::ranges::count(messages, name, &TutorialMessageConfigs::TutorialMessageConfig::Id) > 0;
    });
    RegisterStatuses(services);
    if (!services.Has<UnitLooks>()) services.Single<UnitLooks>();
}

}   // namespace battle
