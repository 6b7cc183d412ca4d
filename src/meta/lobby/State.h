/*
 * Holds how far the player has come through the lessons and which one-off messages he has seen, as
 * plain flags in the save. All of them begin as false, so a new player has passed and seen
 * nothing. TutorialService reads and writes them, mostly through a switch that ties each
 * TutorialFlag to one field.
 */
#pragma once
#include "meta/State.h"

namespace meta {

struct TutorialState : ISingletonState {
    bool BattleTutorialPassed = false, DungeonTutorialPassed = false, EnemyInfoTutorialPassed = false;
    bool DeckTutorialPassed = false, StunCardTutorialPassed = false, EndlessDungeonTutorialPassed = false;
    bool EndlessDungeonRewardReceived = false, FinishMessageShown = false, PriestBecomeUndeadMessageShown = false;
    bool EndlessDungeonBattleMessageShown = false, GhoulBattleMessageShown = false, WatchYourHealthMessageShown = false;
    bool EnterDungeonForkMessageShown = false, DebuffMessageShown = false, FirstChoiceTutorialMessageShown = false;
    bool FirstEnergyShortageMessageShown = false, HeroesPreviewShown = false;
    // Lists the fields by name for code that walks a type by its description. A new flag has to be
    // added here as well as above, or such code will not see it.
    BOOST_DESCRIBE_CLASS(TutorialState, (),
                         (BattleTutorialPassed, DungeonTutorialPassed, EnemyInfoTutorialPassed, DeckTutorialPassed,
                          StunCardTutorialPassed, EndlessDungeonTutorialPassed, EndlessDungeonRewardReceived,
                          FinishMessageShown, PriestBecomeUndeadMessageShown, EndlessDungeonBattleMessageShown,
                          GhoulBattleMessageShown, WatchYourHealthMessageShown, EnterDungeonForkMessageShown,
                          DebuffMessageShown, FirstChoiceTutorialMessageShown, FirstEnergyShortageMessageShown,
                          HeroesPreviewShown),
                         (), ())
};

}   // namespace meta
