/*
 * Plays one endless battle from its setup to its result. Entry starts Play without waiting; Play
 * builds the battle and the hero, announces the battle to the progress service, and hands the
 * fight a container with the services of this mode. When the fight is over, the observer's result
 * completes the precedent, and an exception on the way completes it with that failure.
 */
#include "meta/endless/EndlessDungeonGameplay.h"

#include "meta/cards/Collection.h"
#include "meta/endless/EndlessBattle.h"
#include "meta/endless/EndlessDungeonService.h"
#include "meta/fight/PlayersFight.h"
#include "meta/heroes/Heroes.h"
#include "meta/player/Player.h"
#include "meta/run/LevelGenerators.h"
#include "meta/run/Rewards.h"
#include "meta/shop/Offers.h"
#include "rules/flow/DungeonBossNotification.h"
#include "rules/flow/TutorialController.h"
#include "rules/tutorials/ShortTutorials.h"
#include "rules/view/IBattleScreen.h"

namespace meta {

void EndlessDungeonGameplay::Entry() { Forget(Play(), "an endless battle"); }

/// What cannot go on ends the battle with its failure; the lobby opens without it.
Task<> EndlessDungeonGameplay::Play() {
    try {
        const auto fight = Container().Make<PlayersFight>(Overrides().With(Navigation()));
        const auto battle = MakeBattle();
        battle->Settings = fight->Settings();
        // The same number serves as current points, as maximum and as the model's starting health,
        // so the hero enters unhurt and the report agrees with the battle.
        const int health = HeroUtils::GetStartHp(battle->Statuses, _level.CurrentLevelHp());
        const auto hero = fight->HeroOf(battle->Statuses, {.CurrentPoints = health, .MaximumPoints = health});

        const auto model = _progress.DungeonEntry(health);
        // BattleStart works on the model held by the progress service, so DungeonEntry has to come
        // first.
        _progress.BattleStart();
        const auto services = ServicesOf(model);
        const Ref observer(&services->Get<EndlessBattleObserver>());   // outlasts the battle
        co_await fight->Play(services, battle, hero, Ct());
        // Result raises when the observer has stored nothing, and the catch below passes that on
        // as a failure.
        CompletionSource().TrySetResult(observer->Result());
    } catch (const std::exception&) {
        CompletionSource().TrySetException(std::current_exception());
    }
}

Ref<battle::BattleModel> EndlessDungeonGameplay::MakeBattle() const {
    const auto made = _levelGenerators.GetLevelGenerator(GeneratorType::RatingFight);
    // A generator of another type raises std::bad_cast here, which Play reports as the failure of
    // the battle.
    auto& generator = dynamic_cast<RatingFightLevelGenerator&>(*made);
    const auto battle = New<battle::BattleModel>();
    battle->Level = generator.GetTemplate();
    battle->DefaultEnemyLevel = generator.Level();
    battle->Visual = _dungeons.GetVisual(generator.GetVisual(), _random);
    // Set after GetVisual, whose result would otherwise overwrite it.
    battle->Visual.SoundId = "World1";
    battle->Statuses = _heroService.HeroStatuses();
    return battle;
}

Ref<Container> EndlessDungeonGameplay::ServicesOf(const Ref<EndlessBattleModel>& model) {
    using namespace battle;
    const auto services = New<base::Container>(Ref(&Container()));
    if (_tutorialService.IsSet(TutorialFlag::EndlessDungeonTutorialPassed)) {
        services->Single<EmptyTutorialController, ITutorialController>();
    } else {
        services->Single<EndlessBattleTutorialController, ITutorialController>();
    }
    services->Value(TutorialConfig{});
    // One object stands behind both interfaces, so the turn limit and the progress display read
    // the same counter.
    services->Instance<EndlessBattleModel, ITurnLimit, IBattleProgressCounter>(model);
    // This must be the very service that DungeonEntry was called on, since it holds the model
    // whose turns are counted.
    services->Borrow<IBattleProgressReceiver>(_progress);
    services->Single<EndlessLevelRewardService, ILevelRewardService>();
    services->Single<EndlessBattleObserver, IBattleObserver>();
    services->Single<EndlessAutoBattleAvailableSource, IAutoBattleAvailableSource>();
    services->Single<DefaultBossNotification, IBossNotification>();
    services->Single<EndlessLevelRule, ILevelRule>();
    return services;
}

}   // namespace meta
