/*
 * Plays one animator state at a time and turns the animator's two events into tasks that callers
 * can await. PlayStateAsync puts a PlayingState into _playing and returns a handle on it;
 * NotifyComplete or StopAnimation takes it out again and completes it, which releases its waiters
 * and whoever queues for the next state. Named moments pass through OnEventTriggered to the same
 * object. _currentIndex is 0 at rest and otherwise names the state whose end is expected.
 */
#include "stage/view/units/AnimationStatesController.h"

#include <fmt/format.h>

#include "base/log/EngineLog.h"
#include "platform/animator/Animator.h"
#include "platform/scene/SceneObject.h"
#include "rules/EnumText.h"

namespace battle {

namespace {

class PlayingAnimationHandle final : public virtual IPlayingAnimationHandle {
public:
    explicit PlayingAnimationHandle(Ref<PlayingState> state) : _state(std::move(state)) {}

    // Either the caller's token or Dispose ends the wait. Dispose cancels this handle's waits
    // alone, so others who joined the same state go on waiting.
    Task<> WaitEvent(AnimationEventType type, CancellationToken ct) override {
        const CancellationSource either(ct, _interest.Token());
        co_await _state->WaitMoment(type, either.Token());
    }
    Task<> EndOfAnimation() override { co_await _state->End().WaitAsync(_interest.Token()); }
    void Dispose() override { _interest.Cancel(); }

private:
    Ref<PlayingState> _state;
    CancellationSource _interest;
};

}   // namespace

Task<> PlayingState::WaitMoment(AnimationEventType type, CancellationToken ct) {
    while (!_end.IsDone()) {
        const auto moment = co_await _moments.NextAsync(ct);
        if (!moment || *moment == type) co_return;
    }
}

void PlayingState::Complete() {
    // The end is set before the last publish: a wait begun by somebody released here sees IsDone
    // and returns, instead of waiting for a moment that no longer comes.
    _end.TrySetResult();
    _moments.Publish(std::nullopt);
}

void AnimationStatesController::OnCreate() {
    _animator = Owner().Get<platform::Animator>();
    if (!_animator) throw std::logic_error(fmt::format("\"{}\" needs an animator beside its states.", Owner().Name()));
    _onStateEnded = _animator->StateEnded.Subscribe([this](int state) { NotifyComplete(state); });
    _onMoment = _animator->MomentReached.Subscribe([this](const std::string& name) { OnEventTriggered(name); });
}

platform::Animator& AnimationStatesController::GetAnimator() const noexcept { return *_animator; }

Ref<IPlayingAnimationHandle> AnimationStatesController::EmptyHandle() {
    const auto over = New<PlayingState>();
    over->Complete();
    return New<PlayingAnimationHandle>(over);
}

PlayingAnimation AnimationStatesController::PlayStateAsync(int stateIndex, AtEnd atEnd, IfSame ifSame) {
    // A loop, because several requests may wait for the same end: the first to resume fills
    // _playing, and the others find it taken and wait again.
    while (const Ref<PlayingState> playing = _playing) {
        if (ifSame == IfSame::Join && _currentIndex == stateIndex) co_return New<PlayingAnimationHandle>(playing);
        co_await playing->End();
    }
    // An animator that sleeps would never report an end.
    if (!_animator || !_animator->IsActiveAndEnabled()) co_return EmptyHandle();
    _playing = New<PlayingState>();
    _atEnd = atEnd;
    _currentIndex = stateIndex;
    _animator->SetIndex(stateIndex);
    co_return New<PlayingAnimationHandle>(_playing);
}

Task<> AnimationStatesController::PlayAnimationToEndAsync(int stateIndex) {
    const auto playing = co_await PlayStateAsync(stateIndex);
    co_await playing->EndOfAnimation();
}

void AnimationStatesController::NotifyComplete(int stateIndex) {
    if (stateIndex != _currentIndex) {
        EngineLog::Error(fmt::format("Waiting animation with index {} but get with {}", _currentIndex, stateIndex));
        return;
    }
    // Must precede Complete below, since a waiter may start the next state inside that call and a
    // late SetIndex(0) would wipe it out. With AtEnd::Stay the animator keeps its index.
    if (!_playing || _atEnd == AtEnd::Rest) {
        _currentIndex = 0;
        _animator->SetIndex(0);
    }
    // Emptied before completing, so that a request resumed by it finds the place free.
    if (const auto playing = std::exchange(_playing, nullptr)) playing->Complete();
    else EngineLog::Error("Animation not mustn't play");
}

// Returns to 0 even from a state begun with AtEnd::Stay.
void AnimationStatesController::StopAnimation() {
    const auto playing = std::exchange(_playing, nullptr);
    _currentIndex = 0;
    if (_animator) _animator->Reset();
    if (playing) playing->Complete();   // last: whoever waited may begin the next action inside this call
}

void AnimationStatesController::OnEventTriggered(const std::string& eventId) {
    AnimationEventType moment{};
    // A known moment that arrives while nothing plays is dropped silently.
    if (!TryParseEnum(eventId, moment)) EngineLog::Error("Wrong event Id " + eventId);
    else if (const auto playing = _playing) playing->Reach(moment);
}

void AnimationStatesController::SetAnimatorController(std::string_view name) {
    _animator->SetController(name);
    // A state that was asked for in this frame and has not begun yet went with the old one.
    if (_playing && _animator->Index() == 0) _animator->SetIndex(_currentIndex);
}

}   // namespace battle
