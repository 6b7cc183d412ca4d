#pragma once
#include <boost/describe/class.hpp>

#include "base/Random.h"
#include "platform/templates/ContentName.h"
#include "platform/tween/Curve.h"
#include "stage/view/effects/EffectPlayer.h"

namespace platform {
class Audio;
class FigureView;
class Tweens;
}   // namespace platform

namespace battle {

class AnimationStatesController;

/// A piece of what breaks: a figure of its own, seen only while it flies towards its point.
class DestroyPart final : public platform::Component {
public:
    /// Of length 1, or 0 if the point lies on the piece.
    glm::vec3 MoveVector() const;
    /// Figures are never glassy: of a piece that fades, more and more crumbles away.
    void ChangeAlpha(float alpha);

private:
    platform::Handle<platform::SceneObject> _vectorPoint;
    platform::Handle<platform::FigureView> _renderer;
    BOOST_DESCRIBE_CLASS(DestroyPart, (), (), (), (_vectorPoint, _renderer))
};

/// Breaks a thing apart: it may move once more, then it is gone, and its pieces fly off and fade. The actions
/// "spawnEffect" and "attack", such as a bomb's blast, begin with their flight, and the effect lasts as long as they
/// do.
class DestroyAnimationEffectPlayer final : public EffectPlayer {
public:
    DestroyAnimationEffectPlayer(platform::Audio& audio, platform::Tweens& tweens) : _audio(audio), _tweens(tweens) {}
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override {}   // what is broken stays so, until its object is used again

protected:
    void OnEnable() override { ResetState(); }

private:
    void ResetState();
    Task<> FlyAsync(DestroyPart& part, CancellationToken ct);

    platform::Audio& _audio;
    platform::Tweens& _tweens;
    Random _chance;   // not the battle's: who looks on changes nothing

    std::vector<platform::Handle<DestroyPart>> _parts;
    std::vector<platform::Handle<platform::SceneObject>> _objectsToHide;
    platform::Handle<AnimationStatesController> _animationStatesController;
    int _animationState = 0;                       // none
    float _minDistance = 0.5f, _maxDistance = 2;   // world units
    float _partsMoveDuration = 0.5f, _changeAlphaDuration = 0.5f;
    float _turn = 0;   // degrees of each piece about each axis, at most
    platform::Curve _alphaChangeCurve;
    platform::SoundName _destroySound;
    std::vector<glm::vec3> _initialPositions;   // of the parts, since the first show
    BOOST_DESCRIBE_CLASS(DestroyAnimationEffectPlayer, (EffectPlayer), (), (),
                         (_parts, _objectsToHide, _animationStatesController, _animationState, _minDistance,
                          _maxDistance, _partsMoveDuration, _changeAlphaDuration, _turn, _alphaChangeCurve,
                          _destroySound))
};

}   // namespace battle
