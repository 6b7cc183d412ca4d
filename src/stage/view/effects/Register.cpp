/*
 * Adds the component types of battle effects to a table that the caller owns. It keeps no state of
 * its own, so what it adds depends on nothing but the list in its body.
 */
#include "stage/view/effects/Register.h"

#include "platform/animator/Animator.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "platform/templates/Bind.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"
#include "stage/view/effects/DissolveEffectPlayer.h"
#include "stage/view/effects/EffectPlayers.h"
#include "stage/view/effects/EffectViews.h"

namespace battle {

// Nothing here finds types by itself: a new component class of effects needs its own Add line.
void RegisterEffects(platform::ComponentTable& table) {
    table.Add<EffectPresenter>();

    table.Add<ParticleSystem>();
    table.Add<ParticleEffectPlayer>();
    table.Add<QueueableParticleEffectPlayer>();
    table.Add<QueueableAnimationEffectPlayer>();
    table.Add<ComplexEffectPlayer>();
    table.Add<SoundEffectPlayer>();
    table.Add<LocalMoveEffectPlayer>();
    table.Add<DissolveEffectPlayer>();

    table.Add<FloatingText>();
    table.Add<HpChangesEffectView>();
    table.Add<StunEffectView>();
    table.Add<TextEffectView>();
    table.Add<SummonBreakEffectView>();
}

}   // namespace battle
