#pragma once
#include <boost/describe/class.hpp>

#include "base/Event.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/templates/ContentName.h"
#include "stage/view/effects/DissolveEffectPlayer.h"

namespace platform {
class Animator;
class Audio;
class FigureView;
class World;
}   // namespace platform

namespace battle {

class ParticleStage;

/// The figure of a unit, beside its FigureView: takes the colours that effects lend it, and burns away and back.
class UnitFigure final : public platform::Component, public virtual IDissolvable {
public:
    UnitFigure(platform::World& world, ParticleStage& particles) : _world(world), _particles(particles) {}

    /// With an animator beside it, it moves from now on.
    void SetFigure(const std::string& name);
    void SetDissolve(std::optional<DissolveState> state) override;
    platform::FigureView& View() const noexcept;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { _onCollecting.Remove(); }

private:
    platform::World& _world;
    ParticleStage& _particles;
    platform::Handle<platform::FigureView> _view;
    platform::Handle<platform::SceneObject> _unit;   // whose effects count
    Subscription _onCollecting;
    BOOST_DESCRIBE_CLASS(UnitFigure, (), (), (), (_unit))
};

/// A line around a figure, as long as the effect is shown. Nobody waits for it.
class OutlineEffectPlayer final : public EffectPlayer {
public:
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override;

private:
    platform::Handle<platform::FigureView> _figure;
    BOOST_DESCRIBE_CLASS(OutlineEffectPlayer, (EffectPlayer), (), (), (_figure))
};

/// Lets a trap's spikes shoot out of the floor under whoever steps on them, stand, and go down again.
class TrapMoveEffectPlayer final : public EffectPlayer {
public:
    explicit TrapMoveEffectPlayer(platform::Audio& audio) : _audio(audio) {}
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override;   // at rest at once

private:
    Task<> MoveAsync(const std::string& clip, const platform::SoundName& sound, const CancellationToken& ct);

    platform::Audio& _audio;
    platform::Handle<platform::Animator> _animator;
    std::string _upClip = "action_start", _downClip = "action_end";
    float _pauseDuration = 0.1f;
    platform::SoundName _spikesSound, _spikesOutSound;
    BOOST_DESCRIBE_CLASS(TrapMoveEffectPlayer, (EffectPlayer), (), (),
                         (_animator, _upClip, _downClip, _pauseDuration, _spikesSound, _spikesOutSound))
};

}   // namespace battle
