#pragma once
#include "base/tasks/Task.h"
#include "rules/Disposable.h"
#include "rules/Enums.h"

namespace battle {

/// A clip that is playing. Disposing the handle only ends the caller's interest: the clip plays on, and the next action
/// of the unit waits for the clip itself.
class IPlayingAnimationHandle : public virtual IDisposable {
public:
    /// Ends when the clip raises the event next, or with the clip.
    virtual Task<> WaitEvent(AnimationEventType type, CancellationToken ct) = 0;
    virtual Task<> EndOfAnimation() = 0;
};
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
