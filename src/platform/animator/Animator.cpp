/*
 * Decides in each frame what an object plays and tells others when it ends. SetIndex, SetFlag and
 * PlayAfter can leave a wish for later, while Play starts its clip at once. Step lets GoOn choose,
 * moves the clock, raises the moments passed and, at the end of a clip, chooses again. CutShort is
 * where waiting tasks are released and StateEnded is raised. Handlers may call back into the
 * animator, so fields are settled before they run.
 */
#include "platform/animator/Animator.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/log/EngineLog.h"
#include "platform/scene/Scene.h"

namespace platform {

void Animator::OnCreate() {
    if (!_controller && !_animator.empty()) SetController(_animator);
}

void Animator::OnEnable() {
    _onAnimate = GetScene().Loop().Animate.Subscribe([this] { Step(); });
    if (_controller) Rest();
}

/// A view that comes back from its pool must not lie dead, and nobody may go on waiting for what it was doing.
void Animator::OnDisable() {
    _onAnimate.Remove();
    _flags.clear();
    _later.clear();
    _index = 0;
    _requested = false;
    CutShort();
    _doing = Doing::Nothing;
    // If it stayed set, Rest would take the clip for running and return early when the object is
    // enabled again.
    _resting = nullptr;
    ResetBody();
}

void Animator::SetIndex(int index) {
    _index = index;
    // Setting the same number again asks for the state anew. 0 withdraws a request not yet taken
    // but lets a running state finish.
    _requested = index != 0;
}

void Animator::SetFlag(std::string_view flag, bool on) {
    const auto found = std::find(_flags.begin(), _flags.end(), flag);
    if (on && found == _flags.end()) _flags.emplace_back(flag);
    if (!on && found != _flags.end()) _flags.erase(found);
}

void Animator::SetController(std::string_view name) {
    const AnimatorController& next = _library->Controller(name);
    if (_controller == &next) return;
    _controller = &next;
    _index = 0;
    _requested = false;
    UseClips(next.ClipSet);
    _resting = nullptr;
    CutShort();
    // A StateEnded handler in CutShort may have asked for a state, which the next Step then plays
    // instead.
    if (IsActiveAndEnabled() && !_requested) Rest();
}

void Animator::Reset() {
    // With _playing already 0, CutShort below releases a waiting task but raises no StateEnded.
    _index = _playing = 0;
    _requested = false;
    _later.clear();
    _resting = nullptr;
    if (_doing == Doing::Clip) CutShort();
    ResetBody();
    _doing = Doing::Nothing;
    if (_controller && IsActiveAndEnabled()) Rest();
}

base::Task<> Animator::PlayAsync(std::string clip, base::CancellationToken ct) {
    Play(clip);
    if (_doing != Doing::Clip) co_return;
    // A later Play gives _end a new source, so this call holds on to its own.
    const base::CompletionSource<> end = _end;
    co_await end.WaitAsync(ct);
}

void Animator::Play(std::string_view clip) {
    _later.clear();
    // Must come before _end is replaced, or whoever waits for the previous clip would never be
    // released.
    CutShort();
    _end = {};
    Start(clip, Doing::Clip);
}

void Animator::PlayAfter(std::string clip) {
    if (_doing == Doing::Clip || _doing == Doing::State) _later.push_back(std::move(clip));
    else Play(clip);
}

void Animator::Stop() {
    _later.clear();
    CutShort();
    _doing = Doing::Nothing;
    Clock() = {};
}

bool Animator::Start(std::string_view name, Doing what) {
    const ClipTimes* clip = FindClip(name);
    if (!clip) {
        base::EngineLog::Warning(fmt::format("\"{}\" has no clip \"{}\"", Owner().Name(), name));
        return false;
    }
    _doing = what;
    // Makes the next Step advance by 0, so the clip is shown from its very start.
    _isNew = true;
    if (what != Doing::Resting) _resting = nullptr;
    StartClip(*clip);
    return true;
}

void Animator::CutShort() {
    // Both are cleared before anyone is told, so a handler that ends up here again finds nothing
    // to finish and no end is told twice.
    const Doing was = std::exchange(_doing, Doing::Nothing);
    const int state = std::exchange(_playing, 0);
    if (was == Doing::Clip) base::CompletionSource<>(_end).TrySetResult();
    if (state) StateEnded.Raise(state);
}

/// The loop of the first flag that is set, or the resting clip.
void Animator::Rest() {
    if (!_controller) return;
    const std::string* wanted = &_controller->Rest;
    for (const AnimatorController::Loop& loop : _controller->Loops) {
        if (std::find(_flags.begin(), _flags.end(), loop.Flag) == _flags.end()) continue;
        wanted = &loop.Clip;
        break;
    }
    if (_resting == wanted) return;
    const ClipTimes* last = Clock().Clip();
    if (wanted == &_controller->Rest && last && !last->Loops && !Clock().IsOver()) return;   // he straightens up first
    _resting = wanted;
    _doing = Doing::Resting;
    // Looking first avoids Start's warning. _resting is set either way, so a missing clip is not
    // searched for again in each frame.
    if (!wanted->empty() && FindClip(*wanted)) Start(*wanted, Doing::Resting);
    else ResetBody();   // a chest has no way to breathe
}

void Animator::GoOn() {
    if (_requested) {
        // Taken before CutShort, whose handlers may ask for another state; that request then stays
        // for the next frame.
        _requested = false;
        const int index = _index;
        CutShort();
        const std::string* clip = _controller ? _controller->ClipOf(index) : nullptr;
        // Set before Start, so that CutShort still reports the state as ended if it has no clip.
        _playing = index;
        if (!clip) base::EngineLog::Warning(fmt::format("\"{}\" has no state {}", Owner().Name(), index));
        // Without a clip the state is over at once: better a missing movement than a battle that waits for ever.
        if (!clip || !Start(*clip, Doing::State)) CutShort();
    } else if (_doing == Doing::Nothing && !_later.empty()) {
        const std::string next = std::move(_later.front());
        _later.pop_front();
        _end = {};
        Start(next, Doing::Clip);
    } else if (_doing == Doing::Resting || (_doing == Doing::Nothing && _index == 0)) {
        // After a state has ended with its number still set, nothing comes here, and the body
        // keeps its last pose until the number is 0.
        Rest();
    }
}

void Animator::Step() {
    // Keeps the animator alive to the end of this call, even if a handler lets go of it.
    const base::Ref<Animator> keep(this);
    GoOn();
    Advance(std::exchange(_isNew, false) ? 0 : GetScene().GetFrames().DeltaTime(), _speed);
    // A handler may start, stop or destroy anything; the clock then has nothing more of this clip to tell.
    while (const Moment* moment = Clock().TakeMoment()) MomentReached.Raise(moment->Name);
    if (!IsActiveAndEnabled() || !Clock().TakeEnd()) return;
    CutShort();
    if (IsActiveAndEnabled()) GoOn();
    // A clip started by the GoOn above has had its first frame in this one; left set, this would
    // hold it still for another.
    _isNew = false;
}

}   // namespace platform
