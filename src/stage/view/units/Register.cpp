/*
 * Enters the component types of heroes, enemies and obstacles into the table it is handed, one Add
 * per type, and lets RegisterStatuses enter its own types into the same table. The types range
 * from animation controllers and effect players to the views and their inputs.
 */
#include "stage/view/units/Register.h"

#include "platform/animator/Animator.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"   // the container wants to know all that it may have to build
#include "platform/templates/Bind.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/Image.h"
#include "platform/ui/Slider.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/FigureView.h"
#include "platform/world/World.h"
#include "stage/view/effects/ParticleSystem.h"
#include "stage/view/effects/WorldOverlay.h"
#include "stage/view/units/BasicHealthBar.h"
#include "stage/view/units/DestroyAnimation.h"
#include "stage/view/units/EnemyView.h"
#include "stage/view/units/HealthPlates.h"
#include "stage/view/units/HeroView.h"
#include "stage/view/units/ObstacleView.h"
#include "stage/view/units/UnitInputs.h"

namespace battle {

void RegisterUnits(platform::ComponentTable& table) {
    table.Add<EnemyAnimationStatesController>();
    table.Add<HeroAnimationStatesController>();
    table.Add<UnitFigure>();
    table.Add<OutlineEffectPlayer>();
    table.Add<DestroyAnimationEffectPlayer>();
    table.Add<DestroyPart>();
    table.Add<TrapMoveEffectPlayer>();
    table.Add<BasicHealthBar>();
    RegisterStatuses(table);
    table.Add<HeroView>();
    // The shared base UnitInput is not entered, just its two final classes. UnitViewFactories
    // later asks a rented object for a UnitInput and so reaches either of them without knowing
    // which it is.
    table.Add<HeroViewInput>();
    table.Add<EnemyView>();
    table.Add<EnemyViewInput>();
    table.Add<PossibleHpEffectView>();
    table.Add<ObstacleView>();
}

}   // namespace battle
