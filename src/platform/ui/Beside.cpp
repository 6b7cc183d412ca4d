/*
 * Places a panel below or above another object and moves its pivot to the beak. PointAt stores the
 * object, shows the panel, lifts the object's canvas and arranges at once; hiding the panel drops
 * the lift.
 */
#include "platform/ui/Beside.h"

#include <algorithm>

#include "platform/ui/Canvas.h"
#include "platform/ui/UserInterface.h"

namespace platform {

namespace {
constexpr float kBeakFromCorner = 56;
}

void Beside::PointAt(SceneObject& thing) {
    // Has to come before the new thing is stored, or the old one would keep its raised order.
    Lift(false);
    _thing = thing;
    Owner().SetActive(true);
    Lift(true);
    Arrange();
}

void Beside::OnDisable() { Lift(false); }

void Beside::Lift(bool up) {
    if (_lift == 0 || !_thing) return;
    auto* canvas = _thing->Get<Canvas>();
    if (!canvas) canvas = &_thing->AddComponent<Canvas>(_ui);
    if (up) canvas->SetOrder(_lift);
    else canvas->DropOrder();
}

bool Beside::Arrange() {
    const SceneObject* parent = Owner().Parent();
    if (!_thing || !_thing->Rect() || !parent || !parent->Rect()) return false;
    RectTransform& own = *Owner().Rect();
    const RectArea room = parent->Rect()->Area(), target = _thing->Rect()->Area();
    // Goes through world space, as the two may have different parents.
    const auto inParent = [&](glm::vec2 point) {
        return glm::vec2(parent->Place().PointToLocal(_thing->Place().PointToWorld({point, 0})));
    };
    const glm::vec2 low = inParent(target.Min), high = inParent(target.Max), size = own.Size();

    const bool fitsBelow = low.y - _gap - size.y >= room.Min.y, fitsAbove = high.y + _gap + size.y <= room.Max.y;
    // If neither side has room, the preferred one is taken.
    const bool isBelow = _above ? !fitsAbove && fitsBelow : fitsBelow || !fitsAbove;
    const float middle = (low.x + high.x) / 2;
    // A panel too wide for the room starts at the left margin.
    const float least = room.Min.x + _margin, most = std::max(least, room.Max.x - _margin - size.x);
    const float left = std::clamp(middle - size.x / 2, least, most);
    // With a room from 0 to 1000, a panel 300 wide and a middle of 950, left is 664 and the beak
    // stops at 244 instead of 286.
    const float beak = std::clamp(middle - left, std::min(kBeakFromCorner, size.x / 2),
                                  std::max(size.x - kBeakFromCorner, size.x / 2));

    // It unfolds from where the beak is.
    const glm::vec2 pivot(beak / std::max(size.x, 1.f), isBelow ? 1 : 0);
    const glm::vec3 at(left + beak, isBelow ? low.y - _gap : high.y + _gap, own.LocalPosition().z);
    if (own.Pivot == pivot && glm::distance(own.LocalPosition(), at) < 0.01f) return false;
    own.Pivot = pivot;
    own.SetLocalPosition(at);
    if (RectTransform* rect = _beak ? _beak->Rect() : nullptr) {
        rect->AnchorMin = rect->AnchorMax = pivot;
        rect->AnchoredPosition = {0, isBelow ? -2 : 2};
        rect->Changed();
    }
    return true;
}

}   // namespace platform
