/*
 * Scrolls a content inside its window along one axis, by finger, throw, spring or glide. All of
 * them work on one number, the offset: 0 at the content's beginning, Overhang() at its end.
 * Pointer events move the content at once and gather the way; OnTick makes a speed of it and later
 * lets the throw run out, pulls back what lies beyond an end, or follows a goal. Arrange brings
 * the soft edges and the scrollbar up to date, and corrects the offset only while nothing else
 * moves it.
 */
#include "platform/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "platform/scene/Scene.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UserInterface.h"

namespace platform {

namespace {
constexpr float kSlowing = 2.0f;        // per second, as a power of e: a throw runs out in about two seconds
constexpr float kRubbing = 160;         // units per second, each second: it comes to rest and does not creep
// GlideTo approaches its goal at this pace too.
constexpr float kSpringBack = 12;       // the same, for what was pulled beyond the end
constexpr float kStillSpeed = 12;       // units per second
constexpr float kFastSpeed = 300;       // what is slower can be aimed at
constexpr float kBeyondShare = 0.35f;   // of the finger's way, once the end is reached
}   // namespace

// `value` 1 puts the knob at the top, 0 at the foot. It is at least 48 units high unless the bar
// is shorter: with a bar of 400 and a share of .05 it gets 48 instead of 20, and its foot moves
// over the other 352.
void Scrollbar::Show(float value, float seenShare) {
    if (!_knob || !_knob->Rect()) return;
    const RectArea area = Owner().Rect()->Area();
    const float height = std::max(area.Size().y * seenShare, std::min(48.f, area.Size().y));
    _knob->Rect()->SetHeight(height);
    const glm::vec3 at = _knob->Rect()->LocalPosition();
    const float foot = area.Min.y + (area.Size().y - height) * value;
    _knob->Rect()->SetLocalPosition({at.x, foot + height * _knob->Rect()->Pivot.y, at.z});
}

void ScrollView::OnCreate() {
    _mask = Owner().Get<Mask>();
    Arrange();
}

void ScrollView::SetContent(SceneObject& content) {
    _content = content;
    Arrange();
}

float ScrollView::Overhang() const {
    if (!_content) return 0;
    return std::max(0.f, _content->Rect()->Size()[Axis()] - Owner().Rect()->Size()[Axis()]);
}

// Read from where the content lies, not stored: with its top at 420 and the window's at 300 the
// offset is 120. Its local position must therefore be counted in the window's space.
float ScrollView::Offset() const {
    if (!_content) return 0;
    const RectArea window = Owner().Rect()->Area(), content = _content->Rect()->Area();
    const glm::vec2 at = _content->Rect()->LocalPosition();
    return _vertical ? at.y + content.Max.y - window.Max.y : window.Min.x - (at.x + content.Min.x);
}

void ScrollView::SetOffset(float offset) {
    if (!_content) return;
    const float allowed = std::clamp(offset, 0.f, Overhang());
    // Without _stops the offset may go beyond the ends, which the pull and the spring rely on.
    if (_stops && offset != allowed) offset = allowed, _speed = 0;
    glm::vec3 at = _content->Rect()->LocalPosition();
    const float change = offset - Offset();
    if (std::abs(change) < 0.001f) return;
    // A larger offset moves the content up, or to the left.
    at[Axis()] += _vertical ? change : -change;
    _content->Rect()->SetLocalPosition(at);
}

// Runs against the offset: with an overhang of 200, an offset of 50 gives .75. What fits into its
// window gives 1.
float ScrollView::Value() const {
    const float overhang = Overhang();
    return overhang > 0 ? std::clamp(1 - Offset() / overhang, 0.f, 1.f) : 1;
}

void ScrollView::SetValue(float value) {
    _speed = 0;
    SetOffset((1 - std::clamp(value, 0.f, 1.f)) * Overhang());
    Arrange();
}

// The offset that brings the object's middle to the window's middle, as far as the ends allow: 500
// units down the content, in a window of 400, gives 300. The way through world space lets the
// object lie at any depth.
float ScrollView::OffsetOf(const SceneObject& object) const {
    const glm::vec3 middle = object.Place().PointToWorld({object.Rect()->Area().Middle(), 0});
    const glm::vec2 inContent = _content->Place().PointToLocal(middle);
    const RectArea content = _content->Rect()->Area();
    const float way = _vertical ? content.Max.y - inContent.y : inContent.x - content.Min.x;
    return std::clamp(way - Owner().Rect()->Size()[Axis()] / 2, 0.f, Overhang());
}

void ScrollView::ShowObject(const SceneObject& object) {
    if (!_content || !object.Rect()) return;
    _speed = 0;
    // Otherwise the next tick would glide on to the earlier goal.
    _goal = {};
    SetOffset(OffsetOf(object));
    Arrange();
}

void ScrollView::GlideTo(const SceneObject& object) {
    if (!_content || !object.Rect()) return;
    _ui.Arrange();   // the object may be new, and the content longer than it was
    _speed = 0;
    _goal = const_cast<SceneObject&>(object);
}

bool ScrollView::Arrange() {
    const float overhang = Overhang();
    // A content that became shorter must not leave its window; while a finger or the spring is at work it may.
    bool moved = false;
    if (!_isDragged && !_springs && _speed == 0 && !_goal) {
        const float offset = Offset(), allowed = std::clamp(offset, 0.f, overhang);
        SetOffset(allowed);
        moved = std::abs(offset - allowed) > 0.01f;
    }
    if (_mask && _vertical) {
        constexpr float kUntilSoft = 60;   // units beyond the end
        const float offset = Offset();
        // The start's share, then the end's: 30 units away from an end make its edge half soft,
        // and at the end itself it is 0.
        _mask->SetSoftShares(glm::clamp(glm::vec2(offset, overhang - offset) / kUntilSoft, 0.f, 1.f));
    }
    if (_scrollbar) {
        const float value = Value();
        const float share = overhang > 0 ? Owner().Rect()->Size()[Axis()] / _content->Rect()->Size()[Axis()] : 1;
        // The bar is touched only when something has changed.
        if (value != _shownValue || share != _shownShare) {
            _shownValue = value;
            _shownShare = share;
            _scrollbar->Owner().SetActive(overhang > 0.5f);
            _scrollbar->Show(value, share);
        }
    }
    return moved;
}

// Stops throw and glide, and tells whether the content was too fast to be aimed at. A pull beyond
// the end counts with the speed of its spring: 30 units make 360, which is more than kFastSpeed.
bool ScrollView::Catch() {
    const float offset = Offset(), beyond = std::abs(offset - std::clamp(offset, 0.f, Overhang()));
    const float speed = std::max(std::abs(_speed), beyond * kSpringBack);
    _speed = 0;
    _goal = {};
    return speed > kFastSpeed;
}

/// Who slips aside still taps what lies in it.
bool ScrollView::OnDragBegin(const PointerEvent& event) {
    const glm::vec2 way = glm::abs(event.Position - event.PressPosition);
    // A way that leads more across than along is refused before any state changes.
    if (!_content || way[Axis()] < way[1 - Axis()]) return false;
    _isDragged = true;
    _goal = {};
    _moved = _speed = 0;
    return true;
}

void ScrollView::OnDrag(const PointerEvent& event) {
    float way = -event.Delta[Axis()] / _ui.PixelsPerUnit();
    const float offset = Offset();
    // Only the way further out is shortened; back towards the content the finger moves it in full.
    if ((offset <= 0 && way < 0) || (offset >= Overhang() && way > 0)) way *= kBeyondShare;
    SetOffset(offset + way);
    _moved += way;
}

void ScrollView::OnDragEnd(const PointerEvent&) {
    _isDragged = false;
    // Keeps Arrange from setting a pulled content straight before OnTick has decided whether it
    // must spring back.
    _springs = true;
    if (std::abs(_speed) < kStillSpeed) _speed = 0;
}

void ScrollView::OnTick() {
    const float seconds = GetScene().GetFrames().DeltaTime(base::TimeKind::Unscaled);
    if (seconds <= 0) return;
    if (_isDragged) {
        // Smoothed over some frames: a sixtieth of a second counts for a third, and from a
        // twentieth on the new speed replaces the old. A finger that rests before it lets go thus
        // loses its throw.
        _speed = glm::mix(_speed, _moved / seconds, std::min(1.f, seconds * 20));
        _moved = 0;
        return;
    }
    if (_goal) {
        // Worked out anew in each tick, so the glide still arrives when the layout changes on the
        // way.
        const float to = OffsetOf(*_goal), way = to - Offset();
        _springs = false;
        if (std::abs(way) > 0.5f) return SetOffset(to - way * std::exp(-kSpringBack * seconds));
        _goal = {};
        return SetOffset(to);
    }
    const float offset = Offset(), allowed = std::clamp(offset, 0.f, Overhang());
    _springs = std::abs(offset - allowed) > 0.5f;
    if (_springs) {
        // A throw that runs past the end is braked hard, while the distance beyond shrinks by the
        // same law.
        _speed *= std::exp(-2 * kSpringBack * seconds);
        SetOffset(allowed + (offset - allowed) * std::exp(-kSpringBack * seconds) + _speed * seconds);
    } else if (_speed != 0) {
        SetOffset(offset + _speed * seconds);
        _speed *= std::exp(-kSlowing * seconds);
        // The smaller of the two is taken, so rubbing can stop the content but not turn it round.
        // From 1000, a tenth of a second leaves about 819 after slowing and 803 after rubbing.
        _speed -= std::copysign(std::min(std::abs(_speed), kRubbing * seconds), _speed);
        if (std::abs(_speed) < kStillSpeed) _speed = 0;
    }
}

}   // namespace platform
