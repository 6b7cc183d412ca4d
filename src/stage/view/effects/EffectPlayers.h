#pragma once
#include "stage/view/effects/EffectPresenter.h"
#include "stage/view/effects/ParticleSystem.h"

namespace platform {
class Animator;
class Audio;
class Tweens;
}   // namespace platform

namespace battle {

/// Plays particles until it is hidden. By default those of its own object, and for as long as the first ones last.
class ParticleEffectPlayer final : public EffectPlayer {
public:
    explicit ParticleEffectPlayer(platform::Audio& audio) : _audio(audio) {}
    /// Knows the parameter "setUpFistParticles": how many seconds the first particles live (a `float`).
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override;

private:
    platform::Audio& _audio;
    std::vector<platform::Handle<ParticleSystem>> _particles;
    bool _useFirstParticleDuration = true;
    float _duration = 0;          // otherwise: after so many seconds it counts as shown
    bool _fadesAlone = false;     // once shown, nobody waits for its last smoke, and hiding leaves that behind
    platform::SoundName _sound;   // heard with it
    BOOST_DESCRIBE_CLASS(ParticleEffectPlayer, (EffectPlayer), (), (),
                         (_particles, _useFirstParticleDuration, _duration, _fadesAlone, _sound))
};

/// The same particles, but they wait for their turn.
class QueueableParticleEffectPlayer final : public EffectPlayer {
public:
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override;
    bool UseQueue() const override { return true; }

private:
    platform::Handle<ParticleEffectPlayer> _particleEffectPlayer;
    BOOST_DESCRIBE_CLASS(QueueableParticleEffectPlayer, (EffectPlayer), (), (), (_particleEffectPlayer))
};

/// Plays the clip that the parameter "animation" names, after those that play already. Without one it does nothing.
class QueueableAnimationEffectPlayer final : public EffectPlayer {
public:
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override;   // its object stays to be seen

private:
    platform::Handle<platform::Animator> _animation;
    float _duration = 0;
    BOOST_DESCRIBE_CLASS(QueueableAnimationEffectPlayer, (EffectPlayer), (), (), (_animation, _duration))
};

/// Several effects as one: stages, one after the other, and groups that show when they are triggered. It counts as
/// shown after the last stage.
///
///     <ComplexEffectPlayer startOnQueue="false">
///       <effectQueue> <stage effects="Spark Crack"/> <stage effects="Smoke"/> </effectQueue>
///       <triggerableEffects> <group id="strike" value="Flash"/> </triggerableEffects>
///     </ComplexEffectPlayer>
class ComplexEffectPlayer final : public EffectPlayer {
public:
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override;
    bool UseQueue() const override { return _startOnQueue; }
    Task<> TriggerEventAsync(std::string eventId, CancellationToken ct) override;
    bool Active() const noexcept { return _active; }   // from a show until it is hidden
    /// Shows it once, for those who build one.
    Task<> TestRun();

private:
    using Players = std::vector<platform::Handle<EffectPlayer>>;
    struct EffectQueueItem {
        Players Effects;
        BOOST_DESCRIBE_CLASS(EffectQueueItem, (), (Effects), (), ())
    };
    static Task<> ShowAll(const Players& players, const EffectContext& context, const CancellationToken& ct);

    std::vector<EffectQueueItem> _effectQueue;
    std::vector<IdMatch<Players>> _triggerableEffects;
    bool _startOnQueue = true;
    EffectContext _context;   // of the latest show, for what is triggered
    bool _active = false;
    BOOST_DESCRIBE_CLASS(ComplexEffectPlayer, (EffectPlayer), (), (),
                         (_effectQueue, _triggerableEffects, _startOnQueue))
};

/// Plays one sound to its end. It counts as shown at once, and hiding it silences nothing.
class SoundEffectPlayer final : public EffectPlayer {
public:
    explicit SoundEffectPlayer(platform::Audio& audio) : _audio(audio) {}
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;

private:
    platform::Audio& _audio;
    platform::SoundName _soundPath;
    BOOST_DESCRIBE_CLASS(SoundEffectPlayer, (EffectPlayer), (), (), (_soundPath))
};

/// Slides something by a fixed way, and puts it back when it is hidden or shown again.
class LocalMoveEffectPlayer final : public EffectPlayer {
public:
    explicit LocalMoveEffectPlayer(platform::Tweens& tweens) : _tweens(tweens) {}
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override;

protected:
    void OnCreate() override;

private:
    void Reset();

    platform::Tweens& _tweens;
    platform::Handle<platform::SceneObject> _moveTarget;
    glm::vec3 _moveDistance{0, 1, 0};
    float _duration = 1;
    glm::vec3 _initialPosition{0};
    CancellationSource _move;
    BOOST_DESCRIBE_CLASS(LocalMoveEffectPlayer, (EffectPlayer), (), (), (_moveTarget, _moveDistance, _duration))
};

}   // namespace battle
