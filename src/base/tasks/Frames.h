#pragma once
#include <cstdint>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "base/Event.h"
#include "base/tasks/Task.h"

namespace base {

enum class Timing { FrameStart, FixedStep, Update, FrameEnd };
/// `Game` time stands still and changes speed with the time scale; `Unscaled` time does not.
enum class TimeKind { Game, Unscaled };

/// The frame as those see it who wait for it and measure it. Take a `Frames&` in the constructor.
class Frames : public virtual Object {
public:
    class NextAwaiter;
    class DelayAwaiter;

    std::uint64_t FrameNumber() const noexcept { return _frame; }
    /// Seconds since the frame before; of a longer pause only 0.25 count.
    float DeltaTime(TimeKind kind = TimeKind::Game) const noexcept {
        return kind == TimeKind::Game ? _delta : _unscaledDelta;
    }
    float FixedDeltaTime() const noexcept { return kFixedStep; }
    double Time(TimeKind kind = TimeKind::Game) const noexcept {
        return kind == TimeKind::Game ? _time : _unscaledTime;
    }

    float TimeScale() const noexcept { return _timeScale; }
    void SetTimeScale(float scale) noexcept { _timeScale = scale; }

    /// Waits for that point of a frame. `Update` and `FrameStart` never come in the frame that asks; `FrameEnd` and
    /// `FixedStep` are the next ones to come.
    [[nodiscard]] NextAwaiter NextAsync(const CancellationToken& token = {}, Timing timing = Timing::Update) noexcept;

    /// Ends at the first later `Update` by which that time has passed; a delay of 0 therefore ends at the next one.
    /// A negative delay is an error.
    [[nodiscard]] DelayAwaiter DelayAsync(float seconds, const CancellationToken& token = {},
                                          TimeKind kind = TimeKind::Game);

    /// Runs `work` at the start of the next frame. The one call here that any thread may make: tasks belong to the main
    /// thread, and what comes from another one enters through this door.
    void Post(std::function<void()> work);
    bool OnMainThread() const noexcept { return std::this_thread::get_id() == _mainThread; }

    static constexpr float kFixedStep = 0.02f;

protected:
    Frames() : _mainThread(std::this_thread::get_id()) {}

    std::uint64_t _frame = 0;
    float _delta = 0, _unscaledDelta = 0, _timeScale = 1;
    double _time = 0, _unscaledTime = 0;

    LinkList<Wait, InSource> _waiting[4];   // by Timing; delays stand among those for Update, in the order they asked
    std::mutex _postLock;
    std::vector<std::function<void()>> _posted;
    std::thread::id _mainThread;
};

class Frames::NextAwaiter : public Awaiter<Frames::NextAwaiter, void> {
public:
    NextAwaiter(Frames& frames, const CancellationToken& token, Timing timing) noexcept
        : Awaiter(token), _frames(&frames), _timing(timing) {}
    bool TryFinish() const noexcept { return false; }
    void Enlist() noexcept {
        const bool sameFrameCounts = _timing == Timing::FrameEnd || _timing == Timing::FixedStep;
        _notBefore = _frames->_frame + (sameFrameCounts ? 0 : 1);
        _frames->_waiting[static_cast<int>(_timing)].Append(*this);
    }
    void Take() const noexcept {}

protected:
    friend class FrameLoop;
    virtual bool IsDue() const noexcept { return _frames->_frame >= _notBefore; }

    Frames* _frames;
    Timing _timing;
    std::uint64_t _notBefore = 0;
};

class Frames::DelayAwaiter : public Frames::NextAwaiter {
public:
    DelayAwaiter(Frames& frames, float seconds, const CancellationToken& token, TimeKind kind) noexcept
        : NextAwaiter(frames, token, Timing::Update), _kind(kind), _end(frames.Time(kind) + seconds) {}

private:
    // Half a millisecond of grace: ten frames of 0.1 s are one second, whatever rounding says.
    bool IsDue() const noexcept override { return NextAwaiter::IsDue() && _frames->Time(_kind) + 0.0005 >= _end; }
    TimeKind _kind;
    double _end;
};

inline Frames::NextAwaiter Frames::NextAsync(const CancellationToken& token, Timing timing) noexcept {
    return NextAwaiter(*this, token, timing);
}

/// Runs the frames. The order inside one: posted calls and waits for `FrameStart`, `Input`, fixed steps, `Tick`, waits
/// for `Update`, `Animate`, `LateUpdate`, `Draw`, waits for `FrameEnd`; then routines of closed containers are
/// cancelled and objects without an owner deleted.
class FrameLoop final : public Frames {
public:
    FrameLoop() = default;
    /// Two more frame ends, so that what was closed last can end too.
    ~FrameLoop() override;

    /// One frame, `seconds` of real time after the one before. Tests call it with times of their own.
    void RunFrame(float seconds);

    Event<> Input, FixedStep, Tick, Animate, LateUpdate, Draw;

private:
    void Resume(Timing timing);
    void RunPosted();
    void EndFrame();

    float _fixedRest = 0;
};

}   // namespace base
