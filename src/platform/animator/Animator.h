#pragma once
#include <boost/describe/class.hpp>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "base/tasks/Sources.h"
#include "platform/animation/ClipClock.h"
#include "platform/animator/AnimationLibrary.h"
#include "platform/scene/Component.h"
#include "platform/templates/ContentName.h"

namespace platform {

/// Plays clips on what stands below it. A controller says which clip belongs to which number and flag.
///
/// A number is a request, not a level: each time it is set its state plays once, also the same one again. After that
/// the object rests or goes on with a loop; while the number still stands, as Death leaves it, it stays in the last
/// picture. States begin in the frame's animation step, so whoever asks for one can still wait for its first moment.
class Animator : public Component {
public:
    // ---- By number and flags
    void SetIndex(int index);   // 0: none
    int Index() const noexcept { return _index; }
    void SetFlag(std::string_view flag, bool on);
    /// Once for each state that has begun, with its number; also when another one, another controller or the end of the
    /// object's activity has cut it short. Inside it the next one can be asked for.
    base::Event<int> StateEnded;
    base::Event<const std::string&> MomentReached;

    /// Another way to move. What was playing ends; flags stay.
    void SetController(std::string_view name);
    const AnimatorController* Controller() const noexcept { return _controller; }
    void SetSpeed(float speed) noexcept { _speed = speed; }

    /// Back to rest or to the loop whose flag is set, at once and without a report.
    void Reset();

    // ---- By name, for things without a controller
    /// Plays one clip now, in place of whatever was playing, and ends with it (or when it is cut short). A loop has no
    /// end.
    base::Task<> PlayAsync(std::string clip, base::CancellationToken ct = {});
    void Play(std::string_view clip);
    void PlayAfter(std::string clip);   // when the present one has ended
    void Stop();                        // everything stays as it is

protected:
    explicit Animator(AnimationLibrary& library) : _library(&library) {}

    // What a kind of body does with clips
    virtual const ClipTimes* FindClip(std::string_view name) = 0;
    virtual void StartClip(const ClipTimes& clip) = 0;
    virtual void Advance(float seconds, float speed) = 0;
    virtual ClipClock& Clock() = 0;
    virtual void ResetBody() = 0;
    virtual void UseClips(const std::string& set) = 0;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    base::Ref<AnimationLibrary> _library;   // the scene may end after it

private:
    enum class Doing { Nothing, Resting, State, Clip };
    void Step();
    bool Start(std::string_view clip, Doing what);
    void Rest();
    void GoOn();       // after something has ended
    void CutShort();   // reports what was playing

    AnimatorName _animator;   // its controller
    float _speed = 1;
    const AnimatorController* _controller = nullptr;
    int _index = 0, _playing = 0;
    bool _requested = false;
    bool _isNew = false;   // begun in this frame, whose time belongs to what was before
    Doing _doing = Doing::Nothing;
    std::vector<std::string> _flags;
    const std::string* _resting = nullptr;   // the clip of the loop, to notice another one
    std::deque<std::string> _later;
    base::CompletionSource<> _end;   // of the clip that was asked for by name
    base::Subscription _onAnimate;

    BOOST_DESCRIBE_CLASS(Animator, (), (), (), (_animator, _speed))
};

}   // namespace platform
