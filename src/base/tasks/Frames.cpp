/*
 * Advances the clocks and takes each frame through its stages, raising events and resuming waits
 * from one list per Timing. Only the posted calls are guarded by a lock. Exceptions from events
 * and posted calls are caught and reported, so later stages still run.
 */
#include "base/tasks/Frames.h"

#include <algorithm>
#include <stdexcept>

#include "base/log/EngineLog.h"

namespace base {
namespace {

constexpr float kLongestFrame = 0.25f;   // after a pause (a suspended program) the game goes on where it stood

template <class F>
void Guarded(const char* what, F run) {
    try {
        run();
    } catch (...) {
        MakeUnhandled(std::current_exception(), what);
    }
}

}   // namespace

Frames::DelayAwaiter Frames::DelayAsync(float seconds, const CancellationToken& token, TimeKind kind) {
    // The negated test refuses NaN too, since comparisons with it are false.
    if (!(seconds >= 0)) throw std::invalid_argument("A delay cannot be negative.");
    return DelayAwaiter(*this, seconds, token, kind);
}

void Frames::Post(std::function<void()> work) {
    const std::lock_guard lock(_postLock);
    _posted.push_back(std::move(work));
}

void FrameLoop::RunPosted() {
    std::vector<std::function<void()>> posted;
    {
        // The lock covers the swap alone, so posted work may itself call Post; that call runs next
        // frame.
        const std::lock_guard lock(_postLock);
        posted.swap(_posted);
    }
    for (const auto& work : posted) Guarded("a call posted to the main thread", work);
}

void FrameLoop::Resume(Timing timing) {
    auto& waiting = _waiting[static_cast<int>(timing)];
    LinkList<Wait, InSource> asked, notYet;
    asked.TakeInFront(waiting);   // who waits again while it is resumed comes next time
    while (Wait* wait = asked.First()) {
        if (static_cast<NextAwaiter*>(wait)->IsDue()) wait->Finish();
        else notYet.Append(*wait);
    }
    // Those not yet due go back before the newcomers, which keeps the order of asking.
    waiting.TakeInFront(notYet);
}

void FrameLoop::RunFrame(float seconds) {
    ++_frame;
    _unscaledDelta = std::clamp(seconds, 0.f, kLongestFrame);
    _delta = _unscaledDelta * _timeScale;
    _unscaledTime += _unscaledDelta;
    _time += _delta;

    RunPosted();
    Resume(Timing::FrameStart);
    Guarded("an input event", [&] { Input.Raise(); });
    // The remainder carries over: from 0, a delta of 0.05 gives two steps and leaves about 0.01.
    for (_fixedRest += _delta; _fixedRest >= kFixedStep; _fixedRest -= kFixedStep) {
        Guarded("a fixed step", [&] { FixedStep.Raise(); });
        Resume(Timing::FixedStep);
    }
    Guarded("a tick", [&] { Tick.Raise(); });
    Resume(Timing::Update);
    Guarded("an animator", [&] { Animate.Raise(); });
    Guarded("a late update", [&] { LateUpdate.Raise(); });
    Guarded("drawing", [&] { Draw.Raise(); });
    EndFrame();
}

void FrameLoop::EndFrame() {
    Resume(Timing::FrameEnd);
    Scope::CancelRoutinesOfClosed();
    Scope::FreeClosed();
    Object::DeleteReleased();
}

// A routine that waits for FrameEnd again during the first call is resumed by the second, as such
// waits are due without a new frame number.
FrameLoop::~FrameLoop() {
    EndFrame();
    EndFrame();
}

}   // namespace base
