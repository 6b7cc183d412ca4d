#pragma once
#include <boost/describe/class.hpp>
#include <optional>

#include "base/Event.h"
#include "base/tasks/Sources.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "rules/view/IAnimations.h"

namespace platform {
class Animator;
}

namespace battle {

/// One state of an animator, from its beginning to its end. Everybody who plays or joins it has a handle of his own.
class PlayingState final : public virtual Object {
public:
    Task<> End() const noexcept { return _end.GetTask(); }
    /// Ends with the next such moment, or with the state. Begun after that, it ends at once.
    Task<> WaitMoment(AnimationEventType type, CancellationToken ct);

    void Reach(AnimationEventType moment) { _moments.Publish(moment); }
    void Complete();   // releases everybody, first those who wait for the end

private:
    Bus<std::optional<AnimationEventType>> _moments;   // none: no more will come
    CompletionSource<> _end;
};

/// Plays the actions of one body, one at a time, and tells their moments. Stands beside the animator.
class AnimationStatesController : public platform::Component {
public:
    enum class AtEnd { Rest, Stay };      // the dead stay as they fell
    enum class IfSame { Repeat, Join };   // what a second request for the playing state does

    /// Ends when the state has begun, after those that were asked for earlier. A body that cannot be seen plays
    /// nothing, and its handle has ended already.
    PlayingAnimation PlayStateAsync(int stateIndex, AtEnd atEnd = AtEnd::Rest, IfSame ifSame = IfSame::Repeat);
    Task<> PlayAnimationToEndAsync(int stateIndex);
    /// Cuts short what is playing and stands up.
    void StopAnimation();
    /// Another way to stand and fight, such as behind a shield. What was asked for is still played.
    void SetAnimatorController(std::string_view name);

protected:
    void OnCreate() override;
    void OnDisable() override { StopAnimation(); }
    platform::Animator& GetAnimator() const noexcept;
    static Ref<IPlayingAnimationHandle> EmptyHandle();

private:
    void NotifyComplete(int stateIndex);
    void OnEventTriggered(const std::string& eventId);

    platform::Handle<platform::Animator> _animator;
    Subscription _onStateEnded, _onMoment;
    Ref<PlayingState> _playing;
    int _currentIndex = 0;
    AtEnd _atEnd = AtEnd::Rest;

    BOOST_DESCRIBE_CLASS(AnimationStatesController, (), (), (), ())
};

}   // namespace battle
