#include "app/BattleStage.h"

#include "battle/ui/BattleScreenPresenter.h"
#include "battle/ui/Questions.h"
#include "battle/ui/Register.h"
#include "battle/view/scene/BattleScene.h"
#include "engine/precedents/PrecedentUtils.h"
#include "rules/abilities/CardHandService.h"
#include "rules/hero/HeroController.h"
#include "rules/input/IAutoBattleAvailableSource.h"
#include "rules/map/Health.h"
#include "rules/still/StillScreen.h"

namespace app {

namespace {

/// Asks before a card is used. There are no tutorials and no shop yet: messages count as read, and who dies stays dead.
class Popups final : public battle::StillScreen {
public:
    Popups(engine::IPrecedentNavigation& navigation, Lazy<battle::INotificationView> toasts)
        : _navigation(navigation), _toasts(toasts) {}
    Task<bool> ConfirmAsync(glm::vec2 screenPoint, CancellationToken ct) override {
        return battle::ConfirmScreen.AskAsync(_navigation, std::move(ct), screenPoint);
    }
    // Says it at least, so that the next fight does not come out of nowhere.
    Task<battle::ResurrectionAnswer> OfferResurrectionAsync() override {
        co_await _toasts->ShowNotification(battle::NotificationType::Defeat);
        co_return {};
    }

private:
    engine::IPrecedentNavigation& _navigation;
    Lazy<battle::INotificationView> _toasts;
};

}   // namespace

void BattleStage::Prepare(Container& battle, engine::PrecedentContext& context) {
    using namespace ::battle;
    // Opened from outside the battle: its container keeps them, and they must not keep it.
    auto& navigation = battle.Get<engine::IPrecedentNavigation>();
    const CancellationToken ct = context.Cts().Token();
    const auto scene = engine::Entry<BattleScenePresenter>(*engine::Build<BattleScenePresenter>(navigation, ct));
    battle.Instance<BattleScenePresenter, IBattleScene>(scene);
    RegisterBattleToasts(battle);
    battle.Instance<Popups, IBattleUiNavigation>(New<Popups>(navigation, Lazy<INotificationView>(battle)));
    const auto hud = engine::Entry<BattleScreenPresenter>(*engine::Build<BattleScreenPresenter>(navigation, ct));
    battle.Instance<BattleScreenPresenter, IBattleScreen>(hud);
}

void BattleStage::Bind(Container& battle) {
    using namespace ::battle;
    auto& hero = battle.Get<HeroController>();
    const auto* autoBattle = battle.TryGet<IAutoBattleAvailableSource>();
    dynamic_cast<BattleScreenPresenter&>(battle.Get<IBattleScreen>())
        .Bind({.PlayerInput = battle.Get<IPlayerInput>(),
               .ActionPoints = hero.ActionPointsService(),
               .Health = hero.HealthService(),
               .CardHand = hero.CardHandService(),
               .CanDropCard = [&hero] { return hero.CanDropCard(); },
               .DropCost = battle.Get<HeroModel>().DropCost,
               .Statuses = &hero,
               .ProgressCounter = battle.TryGet<IBattleProgressCounter>(),
               .BossNotification = [&battle] { return battle.TryGet<IBossNotification>(); },
               .AutoBattleAvailable = autoBattle && autoBattle->Available()});
}

}   // namespace app
