#pragma once
#include "rules/view/IAnimations.h"
#include "rules/view/IEffects.h"

namespace battle {

using AnimationStart = std::function<PlayingAnimation()>;

/// For an effect that goes with a gesture, such as a shield that is raised: it starts `animation`, waits for its
/// `event`, runs `action` then, and shows itself while the gesture goes on. Without an event it neither waits nor runs
/// the action. It lasts as long as both.
inline EffectParameters CreateAnimationHandleParameter(AnimationStart animation,
                                                       std::optional<AnimationEventType> event, EffectAction action) {
    return {{"animationExecuteAction", std::move(animation)},
            {"animationEventParam", event},
            {"additionalAction", std::move(action)}};
}

}   // namespace battle
