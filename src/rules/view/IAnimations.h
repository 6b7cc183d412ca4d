#pragma once
#include <optional>

#include "base/tasks/Task.h"
#include "rules/Disposable.h"
#include "rules/Enums.h"

namespace battle {

class IPlayingAnimationHandle;

/// The events of one kind in a clip, one after the other: `while (co_await blows.NextAsync(ct)) ...`
class AnimationEvents {
public:
    AnimationEvents(Ref<IPlayingAnimationHandle> animation, AnimationEventType type) noexcept
        : _animation(std::move(animation)), _type(type) {}
    /// The next one after this call. The end of the clip counts as the last; then there are none.
    Task<std::optional<AnimationEventType>> NextAsync(CancellationToken ct);

private:
    Ref<IPlayingAnimationHandle> _animation;
    AnimationEventType _type;
    bool _isOver = false;
};

/// A clip that is playing. Disposing the handle only ends the caller's interest: the clip plays on, and the next action
/// of the unit waits for the clip itself.
class IPlayingAnimationHandle : public virtual IDisposable {
public:
    /// Ends when the clip raises the event next, or with the clip.
    virtual Task<> WaitEvent(AnimationEventType type, CancellationToken ct) = 0;
    virtual Task<> EndOfAnimation() = 0;
    AnimationEvents GetEventEnumerable(AnimationEventType type) { return {Ref(this), type}; }
};

inline Task<std::optional<AnimationEventType>> AnimationEvents::NextAsync(CancellationToken ct) {
    if (_isOver) co_return std::nullopt;
    co_await _animation->WaitEvent(_type, std::move(ct));
    _isOver = _animation->EndOfAnimation().IsDone();
    co_return _type;
}

/// Ends when the clip has begun, so that the caller can wait for its moments.
using PlayingAnimation = Task<Ref<IPlayingAnimationHandle>>;

/// The looping animations of hero and enemies, with their sounds.
class IAnimationsPresenter : public virtual Object {
public:
    virtual void StartMoveAnimation() = 0;
    virtual void StopMoveAnimation() = 0;
    virtual void StartStunAnimation() = 0;
    virtual void StopStunAnimation() = 0;
    virtual void StartRollAnimation() = 0;   // ends the clip that is playing
    virtual void StopRollAnimation() = 0;
};

}   // namespace battle
