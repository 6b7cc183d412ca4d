/*
 * Tells the user interface when canvases, groups or masks come, go or change order, and fits
 * rectangles to the screen.
 */
#include "platform/ui/Canvas.h"

#include "platform/ui/UserInterface.h"

namespace platform {

void Canvas::OnEnable() { _ui.Changed(); }
void Canvas::OnDisable() { _ui.Changed(); }
void Canvas::SetOrder(int order) {
    if (_ownOrder && _order == order) return;
    _ownOrder = true;
    _order = order;
    _ui.Changed();
}
void Canvas::DropOrder() {
    _ownOrder = false;
    _ui.Changed();
}

void CanvasGroup::OnEnable() { _ui.Changed(); }
void CanvasGroup::OnDisable() { _ui.Changed(); }

void Mask::OnEnable() { _ui.Changed(); }
void Mask::OnDisable() { _ui.Changed(); }

bool FitScreen::Arrange() {
    RectTransform* rect = Owner().Rect();
    if (!rect) return false;
    const glm::vec2 screen = _ui.Root().Rect()->Size();
    glm::vec2 size(_fit == ScreenFit::Screen ? screen.x : 1080, screen.y);
    float above = 0;
    if (_fit == ScreenFit::Page) {
        size.y -= _ui.RoomAbove() + _ui.RoomBelow();
        // With 100 covered above and 40 below, the page is 140 shorter and its middle lies 30
        // lower.
        above = (_ui.RoomBelow() - _ui.RoomAbove()) / 2;
    }
    if (!_tall) size.y = rect->Size().y;
    // The position is that of the pivot: at pivot 1 it lies half the size above the middle.
    glm::vec2 place = (rect->Pivot - 0.5f) * size + glm::vec2(0, above);
    if (!_tall) place.y = rect->AnchoredPosition.y;
    // Unchanged size and place return false before anything is written.
    if (rect->Size() == size && rect->AnchoredPosition == place) return false;
    rect->AnchorMin.x = rect->AnchorMax.x = 0.5f;
    if (_tall) rect->AnchorMin.y = rect->AnchorMax.y = 0.5f;
    rect->AnchoredPosition = place;
    rect->SetSize(size);
    return true;
}

}   // namespace platform
