/*
 * Implements the players for particles, clips, sounds, slides and combinations of them. The task
 * of a show tells when the effect counts as shown, and Hide is a separate call that may come
 * earlier or later. Players that contain others hand them the context and the token and build
 * their own task from theirs, so a cancellation reaches the inner shows too.
 */
#include "stage/view/effects/EffectPlayers.h"

#include <fmt/format.h>

#include "base/tasks/Combine.h"
#include "platform/animator/Animator.h"
#include "platform/audio/Audio.h"
#include "platform/tween/Tweens.h"

namespace battle {

// Particles

Task<> ParticleEffectPlayer::ShowAsync(EffectContext context, CancellationToken ct) {
    co_await EffectPlayer::ShowAsync(context, ct);
    // Falls back to the particles on its own object. The list is no longer empty afterwards, so a
    // repeated show does not add them twice.
    if (auto* own = Owner().Get<ParticleSystem>(); own && _particles.empty()) _particles.emplace_back(own);
    const auto* life = context.TryGet<float>("setUpFistParticles");
    // Guards the two uses of front() below. With a fixed duration and no given life an empty list
    // is allowed, and only the sound is played.
    if (_particles.empty() && (life || _useFirstParticleDuration)) {
        throw std::logic_error(fmt::format("The effect {} has no particles.", Owner().Name()));
    }
    if (life) _particles.front()->SetLife(*life);
    for (const auto& particles : _particles) particles->Play();
    _audio.Play(_sound);
    const float duration = _useFirstParticleDuration ? _particles.front()->Duration() : _duration;
    if (duration > 0) co_await GetFrames().DelayAsync(duration, ct);
}

void ParticleEffectPlayer::Hide() {
    for (const auto& particles : _particles) {
        if (particles) _fadesAlone ? particles->Release() : particles->Stop();
    }
    EffectPlayer::Hide();
}

Task<> QueueableParticleEffectPlayer::ShowAsync(EffectContext context, CancellationToken ct) {
    return Named(_particleEffectPlayer, "particleEffectPlayer").ShowAsync(std::move(context), std::move(ct));
}

void QueueableParticleEffectPlayer::Hide() {
    // Its own object is left alone, because ShowAsync above never made it active.
    if (_particleEffectPlayer) _particleEffectPlayer->Hide();
}

// Clips

Task<> QueueableAnimationEffectPlayer::ShowAsync(EffectContext context, CancellationToken ct) {
    const auto* clip = context.TryGet<std::string>("animation");
    if (!clip) co_return;
    Named(_animation, "animation").PlayAfter(*clip);
    co_await EffectPlayer::ShowAsync(context, ct);
    // With a duration of 0 it counts as shown as soon as the clip is lined up.
    if (_duration > 0) co_await GetFrames().DelayAsync(_duration, ct);
}

void QueueableAnimationEffectPlayer::Hide() {
    if (_animation) _animation->Stop();
}

// Several as one

Task<> ComplexEffectPlayer::ShowAll(const Players& players, const EffectContext& context, const CancellationToken& ct) {
    std::vector<Task<>> shows;
    // Every show is started before the first is waited for, so the players of a group run side by
    // side.
    for (const auto& player : players) shows.push_back(player->ShowAsync(context, ct));
    return WhenAll(std::move(shows));
}

Task<> ComplexEffectPlayer::ShowAsync(EffectContext context, CancellationToken ct) {
    // Kept because TriggerEventAsync is given no context of its own.
    _context = context;
    _active = true;
    co_await EffectPlayer::ShowAsync(context, ct);
    // A stage begins only when all players of the one before count as shown. If the first takes 1
    // and 2 seconds, the next starts after 2.
    for (const EffectQueueItem& stage : _effectQueue) co_await ShowAll(stage.Effects, context, ct);
}

Task<> ComplexEffectPlayer::TriggerEventAsync(std::string eventId, CancellationToken ct) {
    const Players* group = IdMatchUtils::TryGet(_triggerableEffects, eventId);
    if (!group) IdMatchUtils::FailUnknown(eventId, "triggerableEffects", *this);
    return ShowAll(*group, _context, ct);
}

Task<> ComplexEffectPlayer::TestRun() {
    Hide();
    co_await ShowAsync({}, {});
    Hide();
}

void ComplexEffectPlayer::Hide() {
    _active = false;
    EffectPlayer::Hide();
    const auto hideAll = [](const Players& players) {
        for (const auto& player : players) {
            if (player) player->Hide();
        }
    };
    for (const EffectQueueItem& stage : _effectQueue) hideAll(stage.Effects);
    // Triggered groups are hidden as well, whether or not they were triggered.
    for (const auto& group : _triggerableEffects) hideAll(group.Value);
}

// What is neither seen nor lasts

Task<> SoundEffectPlayer::ShowAsync(EffectContext context, CancellationToken ct) {
    _audio.Play(_soundPath);
    return EffectPlayer::ShowAsync(std::move(context), std::move(ct));
}

// A slide

void LocalMoveEffectPlayer::OnCreate() { _initialPosition = Named(_moveTarget, "moveTarget").Place().LocalPosition(); }

Task<> LocalMoveEffectPlayer::ShowAsync(EffectContext context, CancellationToken ct) {
    // A repeated show starts from the initial place again. The goal is counted from there too, so
    // shows don't add up: from height 0 with the default distance, each ends at height 1.
    Reset();
    co_await EffectPlayer::ShowAsync(std::move(context), ct);
    // Reset has cancelled the former source, so each slide gets a new one. It is made from the
    // caller's token, and Hide can stop the slide through it.
    _move = CancellationSource(ct);
    co_await _tweens.MoveLocal(Named(_moveTarget, "moveTarget"), _initialPosition + _moveDistance, _duration,
                               _move.Token());
}

void LocalMoveEffectPlayer::Hide() {
    EffectPlayer::Hide();
    Reset();
}

void LocalMoveEffectPlayer::Reset() {
    // The slide is cancelled before the target is put back, or it could move the target away
    // again.
    _move.Cancel();
    if (_moveTarget) _moveTarget->Place().SetLocalPosition(_initialPosition);
}

}   // namespace battle
