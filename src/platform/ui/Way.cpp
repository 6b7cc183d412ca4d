/*
 * Draws a row of round dots between the middles of two objects' rectangles, brought into the
 * owner's own space, and draws nothing while either object or its rectangle is missing.
 */
#include "platform/ui/Way.h"

#include "platform/ui/Painter.h"

namespace platform {

void Way::Draw(Painter& painter, const Colour&) {
    if (!_from || !_to || !_from->Rect() || !_to->Rect()) return;
    const auto middle = [&](const SceneObject& object) {
        return glm::vec2(
            Owner().Place().PointToLocal(object.Place().PointToWorld({object.Rect()->Area().Middle(), 0})));
    };
    const glm::vec2 from = middle(*_from), whole = middle(*_to) - from;
    const float length = glm::length(whole), room = length - 2 * _away;
    if (room < _dot) return;
    const glm::vec2 along = whole / length, across(along.y, -along.x);
    // A length of 290 leaves a room of 158, so last is int(146 / 26) = 5: six dots, 29.2 apart.
    const int last = int((room - _dot) / (_dot + _gap));   // whole dots, spread evenly
    for (int i = 0; i <= last; i++) {
        const float share = (_away + _dot / 2 + (last ? (room - _dot) * float(i) / float(last) : room / 2)) / length;
        // The bend's factor is 1 at half the way and 0 at both middles.
        const glm::vec2 at = from + whole * share + across * (_bend * 4 * share * (1 - share));
        painter.Fill({at - _dot / 2, at + _dot / 2}, _dot / 2, _colour);
    }
}

}   // namespace platform
