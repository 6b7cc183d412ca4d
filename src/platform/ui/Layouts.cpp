/*
 * Places and sizes the rectangles of children, or fits a rectangle to them. Each Arrange works in
 * the same order: it measures the children, resizes its own rectangle if it is to follow them, and
 * only then reads its area to place them, because the area depends on that size. Changes go
 * through Put and Resize, which leave a rectangle alone when it is already right and report
 * whether they changed it. This lets repeated calls come to rest.
 */
#include "platform/ui/Layouts.h"

#include <algorithm>
#include <cmath>

#include "platform/scene/SceneObject.h"

namespace platform {

namespace {

constexpr float kSame = 0.01f;   // units; below, nothing has moved

bool TakesPart(const SceneObject& child) { return child.IsActive() && child.Rect(); }

/// Puts the child's rectangle there, whatever its anchors and pivot are. True if it was elsewhere.
bool Put(SceneObject& child, glm::vec2 lowerLeft) {
    // Area().Min is the lower left corner as seen from the object's position. If it is (-50, -20),
    // the position must be (50, 20) for the corner to lie at (0, 0).
    RectTransform& rect = *child.Rect();
    const glm::vec3 at = rect.LocalPosition();
    const glm::vec2 wanted = lowerLeft - rect.Area().Min;
    if (std::abs(at.x - wanted.x) < kSame && std::abs(at.y - wanted.y) < kSame) return false;
    rect.SetLocalPosition({wanted, at.z});
    return true;
}

bool Resize(RectTransform& rect, int axis, float length) {
    if (std::abs(rect.Size()[axis] - length) < kSame) return false;
    if (axis == 0) rect.SetWidth(length);
    else rect.SetHeight(length);
    return true;
}

}   // namespace

void RebuildLayout(SceneObject& branch) {
    for (const auto& child : branch.Children())
        if (TakesPart(*child)) RebuildLayout(*child);
    // Comes after the children, since a layout reads their finished sizes. Each enabled layout
    // runs once here, and its answer is not used.
    for (const auto& component : branch.Components())
        if (auto* layout = dynamic_cast<ILayout*>(component.Get()); layout && component->IsEnabled()) layout->Arrange();
}

bool LineLayout::Arrange() {
    RectTransform& own = *Owner().Rect();
    const int other = 1 - _axis;
    const float before = _axis == 0 ? _padding.x : _padding.y, after = _axis == 0 ? _padding.z : _padding.w;
    int count = 0;
    float length = 0;
    for (const auto& child : Owner().Children())
        if (TakesPart(*child)) count++, length += child->Rect()->Size()[_axis];
    const float gaps = _gap * float(std::max(0, count - 1));

    bool moved = false;
    if (_fit) moved |= Resize(own, _axis, length + gaps + before + after);
    const RectArea area = own.Area();
    const float room = area.Size()[_axis] - before - after;
    // A room of 300 with three children and gaps of 12 gives each (300 - 24) / 3 = 92.
    const float share = _share && count ? (room - gaps) / float(count) : 0;
    float free = _share ? 0 : room - length - gaps;
    if (SceneObject* rest = _rest.Get(); rest && TakesPart(*rest)) {
        // `free` was reckoned with the present size of this child, so adding both gives what the
        // others leave: 50 + 50 = 100. With a _restMost of 80, 20 stay free for _along. If the
        // others need too much, it shrinks, but not below 0.
        const float left = std::max(0.f, rest->Rect()->Size()[_axis] + free);
        const float taken = _restMost > 0 ? std::min(left, _restMost) : left;
        moved |= Resize(*rest->Rect(), _axis, taken);
        free = left - taken;
    }

    float at = before, gap = _gap;
    if (_along == Along::Middle) at += free / 2;
    if (_along == Along::End) at += free;
    // A single child has no gap to widen and stays at the start.
    if (_along == Along::Spread && count > 1) gap += free / float(count - 1);
    for (const auto& child : Owner().Children()) {
        if (!TakesPart(*child)) continue;
        RectTransform& rect = *child->Rect();
        const glm::vec2 low(area.Min.x + _padding.x, area.Min.y + _padding.w);
        const glm::vec2 high(area.Max.x - _padding.z, area.Max.y - _padding.y);
        if (_share) moved |= Resize(rect, _axis, share);
        if (_across == Across::Fill) moved |= Resize(rect, other, high[other] - low[other]);

        const glm::vec2 size = rect.Size();
        glm::vec2 corner;
        // `at` counts from the start of the line. In a column that is the upper edge, so it is
        // subtracted, and so is the height, because the corner wanted is the lower one.
        corner[_axis] = _axis == 0 ? area.Min.x + at : area.Max.y - at - size.y;
        // The start is the top of a row and the left side of a column.
        const bool atLow = (_across == Across::Start) == (_axis == 1);
        // Start in a row and End in a column take the high side, the other two the low one. Keep
        // works out the corner the child has now, so Put finds no change across the line.
        corner[other] = _across == Across::Middle          ? (low[other] + high[other] - size[other]) / 2
                        : _across == Across::Keep          ? rect.LocalPosition()[other] + rect.Area().Min[other]
                        : atLow || _across == Across::Fill ? low[other]
                                                           : high[other] - size[other];
        moved |= Put(*child, corner);
        at += size[_axis] + gap;
    }
    return moved;
}

bool Grid::Arrange() {
    RectTransform& own = *Owner().Rect();
    const int columns = std::max(_columns, 1);
    int count = 0;
    glm::vec2 cell = _cell;
    for (const auto& child : Owner().Children()) {
        if (!TakesPart(*child)) continue;
        if (count++ == 0 && cell.y <= 0) cell.y = child->Rect()->Size().y;
    }
    if (cell.x <= 0) cell.x = (own.Size().x - _gap.x * float(columns - 1)) / float(columns);
    // Rounds up: 7 children in 3 columns need (7 + 2) / 3 = 3 rows.
    const int rows = (count + columns - 1) / columns;

    bool moved = false;
    // The last row has no gap below it. Without children this would be negative, hence the limit
    // of 0.
    if (_fit) moved |= Resize(own, 1, std::max(0.f, float(rows) * (cell.y + _gap.y) - _gap.y));
    const RectArea area = own.Area();
    int index = 0;
    for (const auto& child : Owner().Children()) {
        if (!TakesPart(*child)) continue;
        const int row = index / columns, column = index % columns;
        // Cells that the row lacks: the third row of 7 children in 3 columns has one child and
        // lacks 2, so Middle moves it by one cell and gap, End by two. Full rows lack none.
        const int missing = columns - std::min(columns, count - row * columns);
        const float free = float(missing) * (cell.x + _gap.x);
        const float shift = _along == Along::Middle ? free / 2 : _along == Along::End ? free : 0;
        moved |= Resize(*child->Rect(), 0, cell.x);
        moved |= Resize(*child->Rect(), 1, cell.y);
        moved |= Put(*child, {area.Min.x + shift + float(column) * (cell.x + _gap.x),
                              area.Max.y - float(row) * (cell.y + _gap.y) - cell.y});
        index++;
    }
    return moved;
}

bool FitAround::Arrange() {
    if (!_child || !_child->Rect()) return false;
    const glm::vec2 size = _child->Rect()->Size() + _more;
    const bool moved = _wide && Resize(*Owner().Rect(), 0, size.x);
    const float height = _mostHeight > 0 ? std::min(size.y, _mostHeight) : size.y;
    // _leastHeight is applied last and wins over _mostHeight. Resize stands before `moved`, as it
    // would be skipped after a change of width if the order were turned round.
    return Resize(*Owner().Rect(), 1, std::max(height, _leastHeight)) || moved;
}

}   // namespace platform
