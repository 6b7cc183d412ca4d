// Every header of the fight stands by itself, and together with all others.
#include "base/Numbers.h"
#include "battle/Disposable.h"
#include "battle/EnumText.h"
#include "battle/Enums.h"
#include "battle/Fwd.h"
#include "battle/abilities/CardKey.h"
#include "battle/abilities/CardStats.h"
#include "battle/abilities/IAbilityCard.h"
#include "battle/abilities/IAbilityController.h"
#include "battle/enemies/AttackDamageCalculator.h"
#include "battle/enemies/EnemyStatusPresenter.h"
#include "battle/enemies/IEnemyController.h"
#include "battle/enemies/IEnemyModel.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/BattleTimeService.h"
#include "battle/flow/IHeroPresenter.h"
#include "battle/flow/ITurn.h"
#include "battle/flow/ITutorialController.h"
#include "battle/flow/LevelEnd.h"
#include "battle/flow/SyncProcessingChannel.h"
#include "battle/flow/TurnController.h"
#include "battle/flow/TutorialController.h"
#include "battle/input/AreaInteractor.h"
#include "battle/input/IPlayerInput.h"
#include "battle/input/IPlayerMarkersPresenter.h"
#include "battle/input/TileTouchData.h"
#include "battle/map/AStarPathFinder.h"
#include "battle/map/AbilityAreas.h"
#include "battle/map/AreaCalculators.h"
#include "battle/map/Damage.h"
#include "battle/map/DamageCalculator.h"
#include "battle/map/Direction.h"
#include "battle/map/EntryHazards.h"
#include "battle/map/Health.h"
#include "battle/map/ITile.h"
#include "battle/map/ITileMap.h"
#include "battle/map/ITileMapObject.h"
#include "battle/map/Obstacles.h"
#include "battle/map/ObstaclesLifecycleController.h"
#include "battle/map/Path.h"
#include "battle/map/Status.h"
#include "battle/map/StatusRecords.h"
#include "battle/map/TileMap.h"
#include "battle/map/TileMapArea.h"
#include "battle/map/TileMapAreaUtils.h"
#include "battle/map/TileMapObject.h"
#include "battle/map/TileMapRectTransform.h"
#include "battle/map/TilePosition.h"
#include "battle/map/TilePositionUtils.h"
#include "battle/map/statuses/ActionPoints.h"
#include "battle/map/statuses/Attack.h"
#include "battle/map/statuses/Choices.h"
#include "battle/map/statuses/Defence.h"
#include "battle/map/statuses/HeroStatusPresenter.h"
#include "battle/map/statuses/Row.h"
#include "battle/map/statuses/Stun.h"
#include "battle/still/StillScene.h"
#include "battle/still/StillScreen.h"
#include "battle/ui/IBattleScreen.h"
#include "battle/ui/INotificationView.h"
#include "battle/view/IAnimations.h"
#include "battle/view/IBattleScene.h"
#include "battle/view/IEffects.h"
#include "battle/view/IEnemyView.h"
#include "battle/view/IHeroView.h"
#include "battle/view/IMarkers.h"
#include "battle/view/IObstacleView.h"
#include "battle/view/ITileMapObjectView.h"

namespace battle {

// Kind() holds the key of the object's own concrete class, so comparing it with KeyOf finds that
// class alone. As<> puts a different question, whether the object offers an interface, and so it
// can succeed where the key of another class has just failed.
TEST(StatusRecords, are_asked_for_by_their_exact_class) {
    // An altar's change of points is a change of points, but no rule that asks for the one may find the other.
    const Ref<IStatus> altar = New<AltarApBuffStatus>(2, 5);
    // The class name in text must agree with the key, as the two are separate ways to identify the
    // same record.
    EXPECT_EQ(altar->Kind(), KeyOf<AltarApBuffStatus>());
    EXPECT_NE(altar->Kind(), KeyOf<ChangeApStatus>());
    EXPECT_EQ(altar->ClassName(), "AltarApBuffStatus");
    // The second constructor argument, 5, comes back through the shared interface; the first, 2,
    // plays no part in GetAp.
    EXPECT_EQ(As<IChangeApStatus>(altar.Get())->GetAp(), 5);
    // An interface that the object does not have gives null, not an exception, so callers can test
    // for a trait by asking.
    EXPECT_EQ(As<IDungeonEnemyStatus>(altar.Get()), nullptr);
}

TEST(EnumText, reads_names_and_numbers_as_tables_write_them) {
    // Begins with a value that differs from the first expected one, so a parse that reports
    // success without writing its result would be noticed.
    EffectAttribute element = EffectAttribute::Physic;
    EXPECT_TRUE(TryParseEnum("Fire", element));
    EXPECT_EQ(element, EffectAttribute::Fire);
    // Digits are accepted as the number of an enumerator: "100" is read as Pure, though the text
    // holds no name.
    EXPECT_TRUE(TryParseEnum("100", element));
    EXPECT_EQ(element, EffectAttribute::Pure);
    // Names are matched with their case. A failed parse leaves the output alone, so the element is
    // still Pure from the parse before.
    EXPECT_FALSE(TryParseEnum("fire", element));
    EXPECT_EQ(element, EffectAttribute::Pure);
    EXPECT_EQ(EnumText(EffectAttribute::Mental), "Mental");
    // No name belongs to 40 here, so the number itself is written. Text made from such a value
    // keeps it instead of being empty or failing.
    EXPECT_EQ(EnumText(static_cast<StatusType>(40)), "40");
}

}   // namespace battle
