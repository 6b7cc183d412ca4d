#pragma once
#include "engine/precedents/Precedent.h"
#include "rules/LevelEnd.h"
#include "rules/run/BattleRun.h"

namespace engine {
class PrecedentRegistry;
}

namespace battle {

class BattleDisabler;
class EnemyLifecycleController;

/// The picture and the HUD of a battle. The program registers the real ones, a fight that nobody watches `StillStage`.
class IBattleStage : public virtual Object {
public:
    /// Makes both and registers them in the battle's container: IBattleScene, IBattleScreen, INotificationView and
    /// IBattleUiNavigation. Only the map, the time and the input exist yet.
    virtual void Prepare(Container& battle, engine::PrecedentContext& context) = 0;
    /// The hero and all services exist now, and nothing has begun.
    virtual void Bind(Container& battle) = 0;
};

/// One battle, from the empty room to its result. Who starts it makes a container of his own for it, puts into it what
/// differs between the modes, and gives it away:
///
///     IBattleObserver, ILevelRewardService, IBattleProgressReceiver, ITutorialController, IBossNotification,
///     ILevelRule, IBattleProgressCounter if the screen shows one, and IAutoBattleAvailableSource if the hero may
///     fight alone
///
/// What stays the same comes from above: the tables, ICardsService, IBattleDebugSwitches, IBattleStage, Random.
class BattleGameplay final : public engine::Precedent, public virtual IBattleCompleter {
public:
    static constexpr bool kIsRegistered = true;

    BattleGameplay(BattleModel& battle, HeroPresenter& hero, EnemyLifecycleController& enemies, IBattleScene& scene,
                   IBattleScreen& screen, INotificationView& notificationView, IBattleObserver& battleObserver,
                   ILevelRewardService& rewardService, BattleDisabler& battleDisabler);

    /// Starts a battle and waits for its end.
    static Task<BattleResult> Fight(engine::IPrecedentNavigation& navigation, Ref<base::Container> services,
                                    Ref<BattleModel> battle, Ref<HeroModel> hero, CancellationToken ct);

    Task<> EntryAsync();
    Task<> LevelComplete(LevelResult result, bool exit) override;
    bool IsEnding() const override { return _ending; }
    void Surrender();                    // a defeat with its ending
    void ExitToMeta() { Surrender(); }   // the same, for whoever wants to be elsewhere
    void Exit();                         // leaves at once
    void Dispose() override;

protected:
    void AfterInitialize() override;

private:
    Task<> PlayEnding(LevelResult result);
    void CleanupAll();

    BattleModel& _battle;
    HeroPresenter& _hero;
    EnemyLifecycleController& _enemies;
    IBattleScene& _scene;
    IBattleScreen& _screen;
    INotificationView& _notificationView;
    IBattleObserver& _battleObserver;
    ILevelRewardService& _rewardService;
    BattleDisabler& _battleDisabler;
    bool _ending = false, _cleaned = false;
};

void RegisterBattle(engine::PrecedentRegistry& registry);

}   // namespace battle
