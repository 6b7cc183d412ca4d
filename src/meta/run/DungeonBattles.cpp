/*
 * Prepares and plays a fight of the current run. Fight gathers three things from the run's state:
 * the battle model with the generated room, the hero with his health and statuses, and a container
 * of services for this battle alone. It then hands them to PlayersFight and returns its task. The
 * container sits on top of the shared services and also carries the lesson, chosen by dungeon,
 * floor and tutorial flags. A run must be current before Fight is called, since each part is read
 * from it.
 */
#include "meta/run/DungeonBattles.h"

#include <algorithm>

#include "meta/cards/Collection.h"
#include "meta/fight/PlayersFight.h"
#include "meta/player/Player.h"
#include "meta/run/BattleObserver.h"
#include "meta/run/LevelGenerators.h"
#include "meta/run/Rewards.h"
#include "meta/shop/Offers.h"
#include "meta/worlds/Worlds.h"
#include "platform/services/Analytics.h"
#include "rules/CardType.h"
#include "rules/flow/BattleEnd.h"
#include "rules/flow/DungeonBossNotification.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/flow/TutorialController.h"
#include "rules/tutorials/BasicTutorialController.h"
#include "rules/tutorials/CardTutorialController.h"
#include "rules/tutorials/ShortTutorials.h"
#include "rules/view/IBattleScreen.h"
#include "rules/view/INotificationView.h"

namespace meta {

Task<BattleResult> DungeonBattles::Fight(Ref<IDungeonLevelModel> room, bool hardLevel, CancellationToken ct) {
    const auto run = _progressService.CurrentDungeon();
    // The model and the hero are made first, because the room is moved into the container in the
    // call below.
    const auto battle = BattleOf(*room, hardLevel);
    const auto hero = _fight.HeroOf(run->Statuses(), run->Health().Value());
    return _fight.Play(ServicesOf(std::move(room)), battle, hero, std::move(ct));
}

// Room, enemy level, look and statuses are taken together here, so the model matches the run as it
// stands when the fight begins.
Ref<battle::BattleModel> DungeonBattles::BattleOf(const IDungeonLevelModel& room, bool hardLevel) const {
    const auto& run = *_progressService.CurrentDungeon();
    const auto& dungeon = run.DungeonInfo();
    const auto generator = _levelGenerators.GetRoomGenerator(room, hardLevel);
    const auto battle = New<battle::BattleModel>();
    battle->Level = generator->GetTemplate();
    battle->DefaultEnemyLevel = generator->Level();
    battle->Visual = _dungeons.GetVisual(dungeon.Template().Visual, _random);
    // Replaces the sound of the drawn visual with the id of the dungeon's world, so it must follow
    // GetVisual.
    battle->Visual.SoundId = dungeon.World().Def().Id;
    // The last floor is what counts as the boss here, not the type of the room.
    battle->Visual.WorldBoss = room.FloorId() == run.LastFloorIndex();
    battle->Statuses = run.Statuses();
    battle->Settings = _fight.Settings();
    // The hero may enter dead, for instance when a run is resumed; the battle is told so.
    battle->NeedResurrect = run.IsHeroDead();
    return battle;
}

Ref<Container> DungeonBattles::ServicesOf(Ref<IDungeonLevelModel> room) const {
    const auto run = _progressService.CurrentDungeon();
    auto& dungeon = run->DungeonInfo();
    // A fresh container for each battle, with the shared services as its parent; what is
    // registered below belongs to this fight and does not change the shared set.
    auto battle = New<Container>(Ref(&_services));
    AddLesson(*battle, *room);
    battle->Instance<IDungeonLevelModel>(room);
    // The run is handed over as a Ref, while its dungeon and the progress service below go in by
    // plain reference and must outlive the battle.
    battle->Instance<IDungeonInProgressModel>(run);
    battle->Borrow<IDungeonModel>(dungeon);
    battle->Borrow<battle::IBattleProgressReceiver>(_progressService);
    // Floors count from 0, so the first is 0 and the last is compared with LastFloorIndex.
    battle->Value(battle::DungeonRoom{.DungeonId = dungeon.Def().Id,
                                      .IsFirst = room->FloorId() == 0,
                                      .OnLastFloor = room->FloorId() == run->LastFloorIndex(),
                                      .DungeonPassed = dungeon.Passed()});
    battle->Single<BattleRewardService, battle::ILevelRewardService>();
    battle->Single<BattleObserver, battle::IBattleObserver>();
    battle->Single<DungeonBattleProgressCounter, battle::IBattleProgressCounter>();
    battle->Single<DungeonAutoBattleAvailableSource, battle::IAutoBattleAvailableSource>();
    battle->Single<battle::DungeonBossNotification, battle::IBossNotification>();
    battle->Single<battle::DefaultLevelRule, battle::ILevelRule>();
    return battle;
}

// Lessons

void DungeonBattles::AddLesson(Container& battle, const IDungeonLevelModel& room) const {
    using namespace battle;
    // One ITutorialController is registered on each path below, so the battle can ask for it
    // without knowing whether there is a lesson.
    const std::string& dungeon = _progressService.CurrentDungeon()->DungeonInfo().Def().Id;
    const bool isFirstRoom = room.FloorId() == 0;
    // Deaths and damage are reviewed until the dungeon tutorial is passed; the limit on cards
    // without targets hangs on the battle tutorial instead.
    const bool dungeonIsAhead = !_tutorialService.IsSet(TutorialFlag::DungeonTutorialPassed);
    battle.Value(
        TutorialConfig{.ReviewDeath = dungeonIsAhead,
                       .ReviewDamage = dungeonIsAhead,
                       .RestrictUseCardWhenNoTargets = !_tutorialService.IsSet(TutorialFlag::BattleTutorialPassed)});
    // The two lessons of this dungeon go by floor alone and come again when it is replayed; the
    // later ones stop once their flag is set.
    if (dungeon == "TutorialDungeon0" && isFirstRoom) {
        battle.Single<BasicTutorialController, ITutorialController>();
    } else if (dungeon == "TutorialDungeon0" && room.FloorId() == 1) {
        battle.Single<CardTutorialController, ITutorialController>();
    } else if (dungeon == "Dungeon0.1" && dungeonIsAhead) {
        // The special lesson needs its cards in the deck. Without them, or on later floors, the
        // default controller steps in.
        if (isFirstRoom && HasLessonsCards()) battle.Single<DistantAttackTutorialController, ITutorialController>();
        else battle.Single<DefaultTutorialController, ITutorialController>();
    } else if (dungeon == "Dungeon0.2" && isFirstRoom &&
               !_tutorialService.IsSet(TutorialFlag::EnemyInfoTutorialPassed)) {
        battle.Single<EnemyInfoTutorialController, ITutorialController>();
    } else {
        // Stands in wherever no lesson applies, including later floors of the dungeons named
        // above.
        battle.Single<EmptyTutorialController, ITutorialController>();
    }
}

/// The lesson of the first dungeon is about these three.
bool DungeonBattles::HasLessonsCards() const {
    // One missing card is enough to fail, since the player's current deck is read and not a fixed
    // one.
    const auto& deck = _deckMetaService.CurrentDeck().Cards;
    const auto has = [&deck](CardType card) { return std::ranges::find(deck, card) != deck.end(); };
    return has(CardType::BasicAttack) && has(CardType::StrongAttack) && has(CardType::Grenade);
}

}   // namespace meta
