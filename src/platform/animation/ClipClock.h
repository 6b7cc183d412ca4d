#pragma once
#include <string>
#include <vector>

namespace platform {

/// A named time in a clip that others wait for: when the blow lands, when the card shows its face.
struct Moment {
    float Time;
    std::string Name;
};

/// What every kind of clip has.
struct ClipTimes {
    std::string Name;
    float Length = 0;   // seconds, above 0
    bool Loops = false;
    std::vector<Moment> Moments;   // by time
    /// From here on nobody waits for it, and the rest is only seen until another clip begins. 0: its end.
    float Over = 0;
};

/// Runs through a clip, and tells each of its moments exactly once and in order, however long a frame may be. It tells
/// them on request, so that whoever hears one may start another clip at once:
///
///     clock.Advance(seconds);
///     while (const Moment* moment = clock.TakeMoment()) ...
///     if (clock.TakeEnd()) ...
class ClipClock {
public:
    /// The clip must stay where it is while the clock runs. What was not taken of the clip before is forgotten.
    void Start(const ClipTimes& clip, float from = 0) noexcept;

    /// A moment at 0 can be taken before the first call.
    void Advance(float seconds) noexcept;

    const Moment* TakeMoment() noexcept;   // none: that was all for now
    /// Once, when nobody has to wait any more for a clip that does not repeat, and all its moments have been taken.
    bool TakeEnd() noexcept;

    const ClipTimes* Clip() const noexcept { return _clip; }
    float Time() const noexcept { return _time; }   // within the clip
    bool IsOver() const noexcept { return !_clip || (!_clip->Loops && _time >= _clip->Length); }

private:
    const ClipTimes* _clip = nullptr;
    float _time = 0;
    std::size_t _next = 0;   // the moment to tell next
    int _behind = 0;         // how many rounds ago the clip began again for that moment
    bool _endTold = true;
};

}   // namespace platform
