/*
 * Turns authored text into a curve by way of the track reader; empty text or a content error gives
 * nullopt, not an exception.
 */
#include "platform/tween/Curve.h"

namespace platform {

std::optional<Curve> Curve::Parse(std::string_view text) {
    try {
        TextLines line(std::string("a curve"), std::string(text));
        if (!line.NextLine()) return std::nullopt;
        return Curve(ReadTrack<float>(line, 1, [](TextLines& rest) { return rest.Number(); }));
    } catch (const ContentError&) {
        return std::nullopt;   // whoever asked knows file and line
    }
}

}   // namespace platform
