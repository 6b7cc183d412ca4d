#pragma once
#include <vector>

#include "platform/animation/Ease.h"
#include "platform/assets/TextLines.h"

namespace platform {

/// One quantity over time. A value can be added to another of its kind and multiplied by a number.
template <class Value>
struct Track {
    struct Key {
        float Time;
        Ease Way;   // to this key
        Value To;
    };
    std::vector<Key> Keys;   // one at least, by time

    /// Before the first key and after the last one the value stands. `loop` is the length of a clip that repeats, or 0.
    Value At(float time, float loop) const noexcept {
        std::size_t next = 0;
        while (next < Keys.size() && Keys[next].Time <= time) next++;
        if (next == 0) return Keys.front().To;
        if (next == Keys.size()) return Keys.back().To;
        const Key &from = Keys[next - 1], &to = Keys[next];
        const float span = to.Time - from.Time, share = (time - from.Time) / span;
        if (to.Way != Ease::Flow) return from.To + (to.To + from.To * -1.f) * Eased(to.Way, share);

        // Flow is a curve whose slope at each key is that between its neighbours. In a loop the last key is the first
        // one again, so the neighbours lie across the seam. An end without a neighbour has no slope.
        const auto slope = [&](const Key& before, float shiftBefore, const Key& after, float shiftAfter) {
            const float seconds = after.Time + shiftAfter - before.Time - shiftBefore;
            return (after.To + before.To * -1.f) * (span / seconds);
        };
        Value out{}, in{};
        if (next >= 2) out = slope(Keys[next - 2], 0, to, 0);
        else if (loop > 0) out = slope(Keys[Keys.size() - 2], -loop, to, 0);
        if (next + 1 < Keys.size()) in = slope(from, 0, Keys[next + 1], 0);
        else if (loop > 0) in = slope(from, 0, Keys[1], loop);
        const float s2 = share * share, s3 = s2 * share;
        return from.To * (2 * s3 - 3 * s2 + 1) + out * (s3 - 2 * s2 + share) + to.To * (3 * s2 - 2 * s3) +
               in * (s3 - s2);
    }
};

/// Reads what is left of a line: "0 1 | .14 out 2 | .21 hold | .49 soft 1". Each key has its time, the ease if it is
/// not soft, and a value, which `readValue(line)` takes, or `hold` for that of the key before. `pace` stretches the
/// times.
template <class Value, class ReadValue>
Track<Value> ReadTrack(TextLines& line, float pace, const ReadValue& readValue) {
    Track<Value> track;
    do {
        typename Track<Value>::Key key{line.Number("a key's time") * pace, Ease::Soft, {}};
        if (!track.Keys.empty() && key.Time <= track.Keys.back().Time)
            line.Fail("a key's time is not later than that of the key before");
        if (const auto ease = EaseNamed(line.Peek())) {
            key.Way = *ease;
            line.Word("an ease");
        }
        if (!track.Keys.empty() && line.TakeIf("hold")) key.To = track.Keys.back().To;
        else key.To = readValue(line);
        track.Keys.push_back(std::move(key));
    } while (line.TakeIf("|"));
    line.End();
    return track;
}

}   // namespace platform
