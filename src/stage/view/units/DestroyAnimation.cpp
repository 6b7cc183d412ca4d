/*
 * Plays the breaking of an object: a sound, an optional last animation, then the whole is hidden
 * while its pieces fly, tumble and dissolve beside the actions given in the context. ShowAsync
 * waits for all of these. The first show stores where the pieces stand, and ResetState, run at
 * each enabling, uses that to make the object whole again.
 */
#include "stage/view/units/DestroyAnimation.h"

#include "base/tasks/Combine.h"
#include "platform/audio/Audio.h"
#include "platform/tween/Tweens.h"
#include "platform/world/FigureView.h"
#include "platform/world/World.h"
#include "stage/view/units/AnimationStatesController.h"

namespace battle {

glm::vec3 DestroyPart::MoveVector() const {
    const glm::vec3 way = _vectorPoint->Place().Position() - Owner().Place().Position();
    constexpr float kNoWay = 1e-5f;
    const float length = glm::length(way);
    // Dividing by almost nothing would spoil the target; a zero vector lets the piece tumble where
    // it is.
    return length > kNoWay ? way / length : glm::vec3(0);
}

void DestroyPart::ChangeAlpha(float alpha) {
    if (alpha >= 1) return _renderer->SetDissolve({});
    // So uneven an edge that the piece's own height hardly counts.
    constexpr float kNoise = 9;
    // An alpha of 0.5 puts the level at the piece's own height, and one near 0 puts it almost 4.5
    // lower.
    _renderer->SetDissolve(
        platform::FigureView::Dissolve{Owner().Place().Position().y + kNoise * (alpha - 0.5f), kNoise});
}

Task<> DestroyAnimationEffectPlayer::ShowAsync(EffectContext context, CancellationToken ct) {
    co_await EffectPlayer::ShowAsync(context, ct);
    // Stored once, before any piece has flown, in the order of _parts, on which ResetState relies.
    if (_initialPositions.empty())
        for (const auto& part : _parts) _initialPositions.push_back(part->Owner().Place().LocalPosition());
    _audio.Play(_destroySound, ct);
    if (_animationState != 0) {
        co_await Named(_animationStatesController, "animationStatesController")
            .PlayAnimationToEndAsync(_animationState);
        // The animation takes no token and also ends when it is stopped, so a cancelled show has
        // to be caught here before anything is hidden.
        ct.ThrowIfCancelled();
    }

    std::vector<Task<>> all;
    for (const char* name : {"spawnEffect", "attack"})
        if (const auto* action = context.TryGet<EffectAction>(name); action && *action) all.push_back((*action)());
    // What cannot be seen falls over without an animation.
    for (const auto& object : _objectsToHide)
        if (object) object->SetActive(false);
    for (const auto& part : _parts) all.push_back(FlyAsync(*part, ct));
    co_await WhenAll(std::move(all));
}

Task<> DestroyAnimationEffectPlayer::FlyAsync(DestroyPart& part, CancellationToken ct) {
    platform::SceneObject& piece = part.Owner();
    piece.SetActive(true);
    const glm::vec3 to = piece.Place().Position() + part.MoveVector() * _chance.Range(_minDistance, _maxDistance);
    const auto turn = [this] { return _chance.Range(-_turn, _turn); };
    // The piece may be destroyed during the waits below, so what follows them goes through
    // handles.
    const platform::Handle<platform::SceneObject> kept(&piece);
    const auto flight = _tweens.Move(piece, to, _partsMoveDuration, ct);
    const auto tumble = _tweens.Rotate(piece, glm::vec3(0), {turn(), turn(), turn()}, _partsMoveDuration, ct);
    co_await _tweens.Run(_changeAlphaDuration,
                         [part = platform::Handle<DestroyPart>(&part), curve = _alphaChangeCurve](float share) {
                             if (part) part->ChangeAlpha(curve(share));
                             return bool(part);
                         },
                         ct, {.Way = platform::EaseLinear});
    // Awaited after the fade, so the longer duration decides when the piece vanishes: 0.5 s of
    // flight and 0.8 s of fading hide it after 0.8 s.
    co_await flight;
    co_await tumble;
    if (kept) kept->SetActive(false);
}

void DestroyAnimationEffectPlayer::ResetState() {
    for (std::size_t i = 0; i < _initialPositions.size(); ++i) {
        _parts[i]->Owner().Place().SetLocalPosition(_initialPositions[i]);
        _parts[i]->ChangeAlpha(1);
    }
    // Before the first show nothing was hidden here, so the objects keep the state they came with.
    if (_initialPositions.empty()) return;
    for (const auto& object : _objectsToHide)
        if (object) object->SetActive(true);
}

}   // namespace battle
