#pragma once
#include <boost/describe/class.hpp>
#include <optional>

#include "stage/view/effects/EffectPlayer.h"

namespace battle {

/// A figure that can burn away. Everything above the edge is gone.
struct DissolveState {
    float CutoffHeight = 0;   // tiles over the floor
    float NoiseStrength = 0;
};
class IDissolvable : public virtual Object {
public:
    virtual void SetDissolve(std::optional<DissolveState> state) = 0;   // none: whole again
};

/// Lets figures appear from their feet up or vanish from the top down, by itself or with a gesture
/// (CreateAnimationHandleParameter).
class DissolveEffectPlayer final : public EffectPlayer {
public:
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;

private:
    /// Starts the gesture that the caller gives and waits for its moment. The answer ends with the gesture.
    Task<Task<>> PlayGesture(EffectContext context, CancellationToken ct);
    Task<> Dissolve(CancellationToken ct);
    void SetState(std::optional<DissolveState> state) const;

    std::vector<platform::Handle<platform::SceneObject>> _objectsToDissolve;   // with an IDissolvable each
    float _delayBeforeStart = 0;
    glm::vec2 _fromToValue{1, 3};   // heights of the edge
    float _noiseStrength = 1;
    float _duration = 2;
    bool _enableOnShow = false, _disableOnEnd = false;   // the objects, before and after
    bool _playAnimation = true;                          // the gesture, when there is one
    BOOST_DESCRIBE_CLASS(DissolveEffectPlayer, (EffectPlayer), (), (),
                         (_objectsToDissolve, _delayBeforeStart, _fromToValue, _noiseStrength, _duration, _enableOnShow,
                          _disableOnEnd, _playAnimation))
};

}   // namespace battle
