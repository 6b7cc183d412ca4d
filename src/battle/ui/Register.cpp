#include "battle/ui/Register.h"

#include "battle/ui/BattleScreenPresenter.h"
#include "battle/ui/card/CardViewConfig.h"
#include "battle/ui/card/FakeCardsStackController.h"
#include "battle/ui/hand/BuffIndicator.h"
#include "battle/ui/hand/CardTrail.h"
#include "battle/ui/toasts/NotificationScreen.h"
#include "battle/ui/toasts/NotificationView.h"
#include "battle/ui/widgets/DragArrowController.h"
#include "battle/ui/widgets/MessageController.h"
#include "battle/ui/widgets/TypeTextAnimationPlayer.h"
#include "battle/view/statuses/StatusRow.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/precedents/PrecedentRegistry.h"
#include "platform/localization/Localization.h"
#include "platform/templates/Bind.h"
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

namespace battle {

void RegisterBattleUi(platform::ComponentTable& table) {
    table.Add<CardView>();
    table.Add<CardAttributesView>();
    table.Add<CardAttributeView>();
    table.Add<CardInfoView>();
    table.Add<FakeCardsStackController>();

    table.Add<HandSlotView>();
    table.Add<HandSlotCollectionView>();
    table.Add<BuffIndicator>();
    table.Add<CardTrail>();

    table.Add<BattleScreen>();
    table.Add<ActionPointsView>();
    table.Add<AutoBattleButtons>();
    table.Add<EnemyTurnEffect>();
    table.Add<ShowFromViewportAnimation>();
    table.Add<NotificationScreen>();
    RegisterStatuses(table);

    table.Add<DragArrowController>();
    table.Add<ImageAreaMask>();
    table.Add<MessageController>();
    table.Add<TypeTextAnimationPlayer>();
}

void RegisterBattleUi(Container& services, engine::PrecedentRegistry& registry) {
    engine::AddSettings<CardViewConfig>(services, services.Get<engine::SettingsAssets>(), "CardViewConfig");
    engine::AddSettings<TutorialMessageConfigs>(services, services.Get<engine::SettingsAssets>(),
                                                "TutorialMessageConfigs");
    RegisterStatuses(services);
    registry.Add<BattleScreenPresenter>();
    registry.Add(Notification);
}

void RegisterBattleToasts(Container& battle) { battle.Single<NotificationView, INotificationView>(); }

}   // namespace battle
