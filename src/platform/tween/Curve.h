#pragma once
#include <optional>
#include <string_view>

#include "platform/animation/Track.h"

namespace platform {

/// An authored function of time, written where it is used: `<Hop height="0 0 | 0.3 out 1 | 1 in 0"/>`. Each key has its
/// time, the way to it (see Ease.h, `soft` if none is written) and its value. It can be read at any time: before the
/// first key and after the last one the value stands.
class Curve {
public:
    Curve() : Curve(Track<float>{{{0, Ease::Soft, 0}}}) {}
    explicit Curve(Track<float> track) : _track(std::move(track)) {}

    float operator()(float time) const noexcept { return _track.At(time, 0); }
    float Length() const noexcept { return _track.Keys.back().Time; }

    static std::optional<Curve> Parse(std::string_view text);
    static constexpr std::string_view kExpected = "keys such as \"0 0 | 0.3 out 1 | 1 0\" (time, ease, value)";

private:
    Track<float> _track;
};

}   // namespace platform
