/*
 * Moves a dissolve edge through a group of figures, with an optional gesture beside it. A show
 * makes the own object active, waits out the delay, starts the gesture and holds the dissolve back
 * until the gesture reaches its event. Then both run together, and the show ends with the later
 * one. The figures are made whole again after the dissolve, also when it is cancelled.
 */
#include "stage/view/effects/DissolveEffectPlayer.h"

#include <algorithm>

#include "base/tasks/Combine.h"
#include "engine/runtime/AsyncUpdate.h"
#include "rules/view/AnimatedEffects.h"

namespace battle {

Task<> DissolveEffectPlayer::ShowAsync(EffectContext context, CancellationToken ct) {
    EnablePlayer();
    if (_delayBeforeStart > 0) co_await GetFrames().DelayAsync(_delayBeforeStart, ct);
    // This awaits only the outer task, up to the gesture's event. The inner one is still running
    // and is awaited below.
    const Task<> gesture = co_await PlayGesture(std::move(context), ct);
    co_await WhenAll(Dissolve(ct), gesture);
}

Task<Task<>> DissolveEffectPlayer::PlayGesture(EffectContext context, CancellationToken ct) {
    const auto* start = context.TryGet<AnimationStart>("animationExecuteAction");
    // Without a gesture the finished task lets the dissolve begin at once.
    if (!start || !*start || !_playAnimation) co_return Task<>::Done();
    const auto animation = co_await (*start)().WaitAsync(ct);
    const auto* event = context.TryGet<std::optional<AnimationEventType>>("animationEventParam");
    // Without an event there is no wait, and the additional action is not run either.
    if (event && *event) {
        co_await animation->WaitEvent(**event, ct);
        if (const auto* action = context.TryGet<EffectAction>("additionalAction"); action && *action)
            co_await (*action)();
    }
    co_return animation->EndOfAnimation();
}

Task<> DissolveEffectPlayer::Dissolve(CancellationToken ct) {
    const auto objects = _objectsToDissolve;
    if (_enableOnShow) {
        // With the edge where it begins: nobody may flash up whole for a frame.
        SetState(DissolveState{_fromToValue.x, _noiseStrength});
        for (const auto& object : objects) object->SetActive(true);
    }
    // One missing or inactive object is enough to skip the dissolve for the whole group.
    if (!std::ranges::all_of(objects, [](const auto& object) { return object && object->IsActive(); })) co_return;

    const auto step = [this](float progress) {
        // With the default heights 1 and 3, a progress of 0.5 puts the edge at 2.
        SetState(DissolveState{glm::mix(_fromToValue.x, _fromToValue.y, progress), _noiseStrength});
    };
    // Keeps the cancellation until the cleanup below is done; the caller still gets it at the end.
    std::exception_ptr cut;
    try {
        co_await engine::AsyncUpdate::ProgressUpdateAsync(GetFrames(), step, _duration, ct);
    } catch (const OperationCancelled&) {
        cut = std::current_exception();   // nobody stays half burnt
    }
    if (_disableOnEnd) {
        for (const auto& object : objects) {
            if (object) object->SetActive(false);
        }
    }
    // Comes after the hiding, or figures that have just vanished would be seen whole again.
    SetState({});
    if (cut) std::rethrow_exception(cut);
}

void DissolveEffectPlayer::SetState(std::optional<DissolveState> state) const {
    for (const auto& object : _objectsToDissolve) {
        if (auto* figure = object ? object->Get<IDissolvable>() : nullptr) figure->SetDissolve(state);
    }
}

}   // namespace battle
