/*
 * Runs one battle from an empty container to its BattleResult. Fight builds the precedent and
 * hands over the container and the models, the installer fills that container with scene and
 * rules, and EntryAsync starts the battle. The entry does not deliver the result: LevelComplete
 * does, which plays the ending, tells the observer and sets the completion source. Disposing takes
 * everything down in a fixed order. The flags _ending and _cleaned tie the two together: the first
 * lets a single ending through, the second a single cleanup.
 */
#include "meta/fight/BattleGameplay.h"

#include <fmt/ranges.h>

#include <limits>
#include <map>

#include "base/Random.h"
#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "engine/diagnostics/Profile.h"
#include "engine/precedents/PrecedentRegistry.h"
#include "engine/precedents/PrecedentUtils.h"
#include "meta/IDebugParts.h"
#include "meta/fight/TutorialEvents.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"
#include "rules/ITimeModel.h"
#include "rules/abilities/AbilitiesHandler.h"
#include "rules/abilities/PossibleDamageView.h"
#include "rules/flow/BattleEnd.h"
#include "rules/flow/BattleStart.h"
#include "rules/flow/BattleTimeService.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/hazards/ObstaclesLifecycleController.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/hero/StartCardSet.h"
#include "rules/input/AutoBattle.h"
#include "rules/input/InputsFactory.h"
#include "rules/input/PlayerInput.h"
#include "rules/input/PlayerInputController.h"
#include "rules/input/PlayerMarkersPresenter.h"
#include "rules/map/TileMap.h"
#include "rules/turns/ITutorialController.h"
#include "rules/turns/PlayStep.h"
#include "rules/turns/TurnController.h"
#include "rules/view/IBattleScreen.h"
#include "rules/view/IHeroView.h"
#include "rules/view/INotificationView.h"

namespace battle {

namespace {

/// "Kick x3, Heal"
std::string DeckText(const HeroModel& hero) {
    // The map sorts by name, whatever the order of the deck: Kick, Heal, Kick, Kick gives "Heal,
    // Kick x3". An empty deck gives an empty text.
    std::map<std::string, int> counts;
    for (const auto& card : hero.DeckModel) ++counts[EnumText(card->GetStats().Type)];
    std::vector<std::string> cards;
    for (const auto& [name, count] : counts) cards.push_back(count > 1 ? fmt::format("{} x{}", name, count) : name);
    return fmt::format("{}", fmt::join(cards, ", "));
}

/// Fills the battle's container.
class BattleGameplayInstaller final : public virtual Object {
public:
    // The order of steps matters: models and random first, then map, time and input, then the
    // stage, which may use these, and then what takes its parts from the scene. The hero's
    // presenter is asked for last, when his view is registered.
    void Install(Ref<Container> container, Ref<BattleModel> battle, Ref<HeroModel> hero,
                 Ref<engine::PrecedentContext> context) {
        PROFILE(StartBattle);
        Container& services = *container;
        context->SetContainer(container);
        // The rules wait on a token of their own, which is cancelled before the scene goes. Clips end with their scene,
        // and the blow that waited for one would still fall.
        services.Value(CancellationSource(context->Cts().Token()));
        services.Value(services.Get<CancellationSource>().Token());
        services.Instance(battle);
        services.Instance(hero);
        // The seed is drawn from the Random that the container finds before the battle has its
        // own. It is logged below, so that the random course of a battle can be traced back to one
        // number.
        const auto seed = static_cast<std::uint32_t>(services.Get<Random>().Below(std::numeric_limits<int>::max()));
        services.Instance(New<Random>(seed));
        EngineLog::Info(fmt::format("Battle: room {}, seed {}, health {} of {}, deck {}", battle->Level.Id, seed,
                                    hero->CurrentHp, hero->MaxHp, DeckText(*hero)));

        // A factory, because the map needs the size of the level from the model, which the
        // container cannot work out from a constructor.
        services.Factory<TileMap, ITileMap>(
            [](Container& own) { return New<TileMap>(own.Get<BattleModel>().Level.Size, own.Get<Random>()); });
        services.Get<TileMap>();   // made first, so it goes last
        services.Single<BattleTimeService, ITimeModel>();
        services.Single<PlayerInput, IPlayerInput>();
        // The stage registers the IBattleScene that AddSceneServices asks for in the next line, so
        // it has to come first.
        services.Get<IBattleStage>().Prepare(services, *context);
        AddSceneServices(services);
        AddRules(services);

        auto& scene = services.Get<IBattleScene>();
        // Nobody waits for the binding here; installing goes on while it may still be running.
        Forget(scene.Bind(services.Get<ITileMap>(), battle->Visual, services.Get<IPlayerInput>(),
                          services.Get<ITimeModel>()),
               "the battle's scene");
        // The hero's look, his id and skin, decides which view he gets. It is registered before
        // the presenter is made, so that the presenter can find it.
        services.Instance<IHeroView>(scene.HeroViewFactory().GetView(hero->Look));
        services.Get<HeroPresenter>();
        services.Get<IBattleStage>().Bind(services);
        // The debug parts are optional, and a program without them gets null here. They come last
        // and find a complete container.
        if (auto* parts = services.TryGet<meta::IDebugParts>()) parts->OpenBattle(services);
    }

private:
    // These parts belong to the scene. CleanupAll disposes the scene after the container, so they
    // are still there while the services that use them go.
    static void AddSceneServices(Container& services) {
        auto& scene = services.Get<IBattleScene>();
        services.Borrow(scene.Sounds());
        services.Borrow(scene.PathDrawer());
        services.Borrow(scene.TileToScreenPoint());
        services.Borrow(scene.ObstacleViewFactory());
    }
    static void AddRules(Container& services) {
        services.Single<TurnController>();
        services.Single<PlayerMarkersPresenter, IPlayerMarkersPresenter>();
        services.Single<AbilitiesHandler>();
        services.Single<PossibleDamageView>();
        services.Single<EnemyDeathTrigger, IEnemyDeathTrigger>();
        services.Single<EnemyFactory>();
        services.Single<EnemyLifecycleController, IEnemySpawner, IEnemyObserver>();
        services.Single<ObstaclesLifecycleController, IObstaclesLifecycleController>();
        services.Single<BattleStartCardSet>();
        services.Single<HeroPresenter>();
        services.Single<HeroObserver, IHeroObserver>();
        services.Single<BattleCompleteHandler, ILevelCompleteHandler>();
        services.Single<PlayerInputController>();
        services.Single<TutorialEvents, ITutorialEvents>();
        // The factory hands the container itself to InputsFactory.
        services.Factory<InputsFactory>([](Container& own) { return New<InputsFactory>(own); });
        // Whoever starts the battle may have put an IAutoBattle of his own into the container;
        // that one is kept.
        if (!services.Has<IAutoBattle>()) services.Single<AutoBattle, IAutoBattle>();
    }
};

}   // namespace

void RegisterBattle(engine::PrecedentRegistry& registry) {
    registry.Add<BattleGameplay, engine::InstalledBy<BattleGameplayInstaller>>();
}

BattleGameplay::BattleGameplay(BattleModel& battle, HeroPresenter& hero, EnemyLifecycleController& enemies,
                               IBattleScene& scene, IBattleScreen& screen, INotificationView& notificationView,
                               IBattleObserver& battleObserver, ILevelRewardService& rewardService,
                               BattleDisabler& battleDisabler)
    : _battle(battle),
      _hero(hero),
      _enemies(enemies),
      _scene(scene),
      _screen(screen),
      _notificationView(notificationView),
      _battleObserver(battleObserver),
      _rewardService(rewardService),
      _battleDisabler(battleDisabler) {}

Task<BattleResult> BattleGameplay::Fight(engine::IPrecedentNavigation& navigation, Ref<base::Container> services,
                                         Ref<BattleModel> battle, Ref<HeroModel> hero, CancellationToken ct) {
    const auto builder = engine::Build<BattleGameplay>(navigation, std::move(ct));
    // These must match the first parameters of BattleGameplayInstaller::Install in type:
    // container, battle, hero.
    builder->AddInstallArgs({services, battle, hero});
    return engine::GetResultAsync<BattleResult>(builder->Entry());
}

// Registers the battle as the IBattleCompleter of its own container, so that the rules can end it
// through LevelComplete without knowing this class. It comes before the observer is made, so that
// the completer can already be found then.
void BattleGameplay::AfterInitialize() {
    Container().Borrow<BattleGameplay, IBattleCompleter>(*this);
    Container().Get<IHeroObserver>();   // and with it all that is needed at the end
}

// Returning from here does not end the battle. A start that reports false counts as a defeat;
// otherwise the battle goes on until something calls LevelComplete.
Task<> BattleGameplay::EntryAsync() {
    try {
        if (!co_await Container().Get<BattleStart>().StartAsync()) Surrender();
    } catch (const OperationCancelled&) {   // it ended before it had begun
    }
}

// The end

void BattleGameplay::Surrender() { Forget(LevelComplete(LevelResult::Lose, false), "a battle given up"); }
void BattleGameplay::Exit() { Forget(LevelComplete(LevelResult::Lose, true), "leaving a battle"); }

Task<> BattleGameplay::LevelComplete(LevelResult result, bool exit) {
    // The first caller wins. If the hero dies while the last enemy falls, the second call returns
    // here and cannot change the result or deliver it twice. CleanupAll sets the same flag, so a
    // late call after the cleanup does nothing either.
    if (std::exchange(_ending, true)) co_return;
    _battleDisabler.DisableBattle();
    // Taken before the first wait, because the battle may be cleaned up during any of the waits
    // below and the hero is then gone.
    BattleResult outcome{.Win = result == LevelResult::Win,
                         .CurrentHp = _hero.CurrentHp(),
                         .LevelRewards = _rewardService.Reward(),
                         .IsExit = exit};
    if (!exit) ForgetCosmetic(_screen.DropHandAsync(Ct()), "the hand of a battle that is over");
    // The run gets its result, whatever goes wrong on the way.
    co_await PlayStep([&] { return _battleObserver.BeforeBattleFinish(outcome); }, Ct(),
                      "what comes before the end of a battle");
    if (!exit) co_await PlayStep([&] { return PlayEnding(result); }, Ct(), "the ending of a battle");
    _scene.Music().Stop();
    if (outcome.Win) {
        co_await PlayStep([&] { return _notificationView.ShowNotification(NotificationType::CleanFloor); }, Ct(),
                          "the word at the end of a battle");
    }
    // With 12 health at the last kill and a heal of 3 during the ending, the outcome changes from
    // 12 to 15 here. After a cleanup the hero must not be asked any more, and the earlier 12
    // stays.
    if (!_cleaned) outcome.CurrentHp = _hero.CurrentHp();   // the last kill may have healed him, which takes a moment
    EngineLog::Info(
        fmt::format("Battle: {}, health {}, coins {}", outcome.Text(), outcome.CurrentHp, outcome.LevelRewards.Soft()));
    // Wrapped as a step, so that an observer that throws does so inside PlayStep and not on the
    // way to the result below. It refers to the local outcome, which lives until the step has been
    // awaited.
    const auto tell = [&] {
        _battleObserver.LevelComplete(outcome);
        return Task<>::Done();
    };
    co_await PlayStep(tell, Ct(), "telling the end of a battle");
    // Nothing that touches the battle may follow this line, because its parts can be gone when the
    // call returns.
    CompletionSource().TrySetResult(outcome);   // cleans up first: the run goes on inside this call
}

// Hero and enemies play their endings side by side, and the step lasts as long as the longer of
// the two.
Task<> BattleGameplay::PlayEnding(LevelResult result) {
    const bool cycle = _battle.Visual.SpawnVisualSettings.CycleEnemiesAnimation;
    co_await WhenAll(_hero.HeroView().CompleteBattle(result, Ct()), _enemies.CompleteBattle(result, Ct(), cycle));
}

// The rules are cancelled first, while the container can still give out their source, then the
// battle's own token. Only after that do the parts go, so that what waited on a token is told
// before its objects disappear.
void BattleGameplay::CleanupAll() {
    _ending = true;
    Container().Get<CancellationSource>().Cancel();
    Cts().Cancel();
    _scene.Unbind();
    _screen.Dispose();
    Container().Dispose();
    _scene.Dispose();   // last, because units that still live have given back their views until now
}

void BattleGameplay::Dispose() {
    // The flag is set before the cleanup starts, so a Dispose called from within it does not start
    // a second one.
    if (!std::exchange(_cleaned, true)) CleanupAll();
    Precedent::Dispose();
}

}   // namespace battle
