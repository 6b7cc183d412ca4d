/*
 * Puts the visible half of a battle into the battle's container and later connects it to the hero.
 * Prepare builds the scene and HUD presenters and registers them along with navigation, toasts,
 * hints and the ability confirmation. Bind then fetches the HUD back through its interface and
 * hands it the hero's services, callbacks and whatever optional parts the battle has. Prepare must
 * come first, because Bind looks up the IBattleScreen registered there.
 */
#include "app/BattleStage.h"

#include "engine/diagnostics/DebugOptions.h"
#include "engine/precedents/PrecedentUtils.h"
#include "meta/IDebugParts.h"
#include "meta/player/Screens.h"
#include "platform/input/PointerInput.h"
#include "platform/localization/Localization.h"
#include "platform/services/Analytics.h"
#include "platform/ui/UserInterface.h"
#include "rules/abilities/CardHandService.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/input/IAutoBattleAvailableSource.h"
#include "rules/map/Health.h"
#include "rules/map/TileMap.h"
#include "screens/fight/BattleUiNavigation.h"
#include "stage/ui/AbilityConfirmController.h"
#include "stage/ui/BattleScreenPresenter.h"
#include "stage/ui/Register.h"
#include "stage/view/scene/BattleScene.h"

namespace app {
namespace {

// Suspends until the pause screen has an answer: true exits the fight, false lets it go on.
// `turns` stays empty where the battle has no progress counter or the counter does not count
// turns.
Task<> PauseFight(Container& battle) {
    std::optional<meta::TurnsOfFight> turns;
    // The counter runs down, so turns made are the difference: Last 10 and Current 7 give Made 3
    // of Most 10.
    if (const auto* counter = battle.TryGet<::battle::IBattleProgressCounter>(); counter && counter->CountsTurns())
        turns = {.Made = counter->Last() - counter->Current(), .Most = counter->Last()};
    // Exit and Ct are taken from the concrete class; a completer of another type makes this cast
    // throw std::bad_cast.
    auto& fight = dynamic_cast<::battle::BattleGameplay&>(battle.Get<::battle::IBattleCompleter>());
    if (co_await meta::PauseScreen.AskAsync(battle.Get<engine::IPrecedentNavigation>(), fight.Ct(), turns))
        fight.Exit();
}

/// For developers: what no fight opens by itself.
class HudRows final : public virtual Object {
public:
    // The action keeps a reference to the HUD, so the HUD must live as long as the row can be
    // chosen.
    HudRows(engine::DebugOptions& options, ::battle::BattleScreenPresenter& hud)
        : _rows(
              options.Add({engine::DebugAction("Battle", "Consumables", [&hud] { hud.ShowConsumablesScreen({}); })})) {}

private:
    Subscription _rows;
};

}   // namespace

void BattleStage::Prepare(Container& battle, engine::PrecedentContext& context) {
    using namespace ::battle;
    // Opened from outside the battle: its container keeps them, and they must not keep it.
    auto& navigation = battle.Get<engine::IPrecedentNavigation>();
    // One token goes to the scene, the navigation and the HUD, so cancelling the context reaches
    // all three.
    const CancellationToken ct = context.Cts().Token();
    const auto scene = engine::Entry<BattleScenePresenter>(*engine::Build<BattleScenePresenter>(navigation, ct));
    battle.Instance<BattleScenePresenter, IBattleScene>(scene);
    RegisterBattleToasts(battle);
    battle.Instance<screens::BattleUiNavigation, IBattleUiNavigation>(
        New<screens::BattleUiNavigation>(navigation, battle.Get<platform::IAnalytics>(), ct));
    const auto hud = engine::Entry<BattleScreenPresenter>(*engine::Build<BattleScreenPresenter>(navigation, ct));
    battle.Instance<BattleScreenPresenter, IBattleScreen>(hud);
    battle.Single<BattleScreenHints, IBattleScreenHints>();
    battle.Single<AbilityConfirmController, IAbilityConfirmPresenter>();
}

void BattleStage::Bind(Container& battle) {
    using namespace ::battle;
    auto& hero = battle.Get<HeroPresenter>();
    // Optional: without this source the null check below makes AutoBattleAvailable false.
    const auto* autoBattle = battle.TryGet<IAutoBattleAvailableSource>();
    // Bind belongs to the concrete presenter, hence the cast. Statuses and CanDropCard point at
    // the hero itself, and the two battle callbacks hold the container by reference, so both must
    // outlive the HUD's use of them. BossNotification is looked up anew at each call, whereas
    // ProgressCounter is looked up once, here.
    dynamic_cast<BattleScreenPresenter&>(battle.Get<IBattleScreen>())
        .Bind({.PlayerInput = battle.Get<IPlayerInput>(),
               .ActionPoints = hero.ActionPointsService(),
               .Health = hero.HealthService(),
               .CardHand = hero.CardHandService(),
               .Look = battle.Get<HeroModel>().Look,
               .CanDropCard = [&hero] { return hero.CanDropCard(); },
               .DropCost = battle.Get<HeroModel>().DropCost,
               .Statuses = &hero,
               .ProgressCounter = battle.TryGet<IBattleProgressCounter>(),
               .BossNotification = [&battle] { return battle.TryGet<IBossNotification>(); },
               .AutoBattleAvailable = autoBattle && autoBattle->Available(),
               .Pause = [&battle] { Forget(PauseFight(battle), "a pause"); }});
    if (!battle.TryGet<meta::IDebugParts>()) return;
    battle.Single<HudRows>();
    // The result is dropped on purpose: asking for HudRows gets it made, and its constructor adds
    // the row.
    battle.Get<HudRows>();
}

}   // namespace app
