/*
 * Keeps the time within a clip apart from the telling of its moments. Advance moves the time and
 * counts finished rounds; TakeMoment then catches up, one moment per call. TakeEnd holds back
 * until no moment is left, so callers drain those first.
 */
#include "platform/animation/ClipClock.h"

#include <algorithm>
#include <cmath>

namespace platform {

void ClipClock::Start(const ClipTimes& clip, float from) noexcept {
    _clip = &clip;
    _time = from;
    _behind = 0;
    _endTold = false;
    _next = 0;
    while (_next < clip.Moments.size() && clip.Moments[_next].Time < from) _next++;
}

void ClipClock::Advance(float seconds) noexcept {
    if (!_clip) return;
    _time += seconds;
    if (_time < _clip->Length) return;
    if (!_clip->Loops) {
        _time = _clip->Length;
        return;
    }
    // With a length of 1, going on from .5 by 2.25 gives 2 rounds and a time of .75.
    const float rounds = std::floor(_time / _clip->Length);
    _time = std::max(0.f, _time - rounds * _clip->Length);   // the division may have rounded up
    _behind += static_cast<int>(rounds);
}

const Moment* ClipClock::TakeMoment() noexcept {
    if (!_clip || _clip->Moments.empty()) return nullptr;
    while (true) {
        if (_next < _clip->Moments.size()) {
            const Moment& moment = _clip->Moments[_next];
            if (_behind == 0 && moment.Time > _time) return nullptr;
            _next++;
            return &moment;
        }
        if (_behind == 0) return nullptr;
        _behind--;
        _next = 0;
    }
}

bool ClipClock::TakeEnd() noexcept {
    // Without a clip IsOver() is true and _endTold still has its initial true, so _clip is not
    // dereferenced here or below.
    const bool isOver = IsOver() || (_clip->Over > 0 && _time >= _clip->Over);
    if (_endTold || !isOver || _next < _clip->Moments.size()) return false;
    _endTold = true;
    return true;
}

}   // namespace platform
