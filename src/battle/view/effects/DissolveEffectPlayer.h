#pragma once
#include <boost/describe/class.hpp>
#include <optional>

#include "battle/view/effects/EffectPlayer.h"

namespace platform {
class FigureView;
}

namespace battle {

/// Lets figures appear or vanish from top to bottom. The parameter "animationExecuteAction" is an action whose end is
/// the moment to begin, such as the middle of a gesture; "additionalAction" runs at that moment.
class DissolveEffectPlayer final : public EffectPlayer {
public:
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;

private:
    Task<> Dissolve(CancellationToken ct);
    void SetActive(bool active) const;
    void SetEdge(std::optional<float> height) const;   // none: whole again

    std::vector<platform::Handle<platform::FigureView>> _objectsToDissolve;
    float _delayBeforeStart = 0;
    glm::vec2 _fromToValue{0, 2};   // heights of the edge over the floor; what lies above it is gone
    float _noiseStrength = 0.3f;
    float _duration = 2;
    bool _enableOnShow = false, _disableOnEnd = false;   // the objects, before and after
    BOOST_DESCRIBE_CLASS(DissolveEffectPlayer, (), (), (),
                         (_objectsToDissolve, _delayBeforeStart, _fromToValue, _noiseStrength, _duration, _enableOnShow,
                          _disableOnEnd))
};

}   // namespace battle
