/*
 * Draws a shape of the style sheet, blended between its normal and pressed faces or shown off, and
 * hands the matching label colour and sinking down to what lies on it.
 */
#include "platform/ui/Panel.h"

#include "platform/ui/Painter.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"

namespace platform {

const PanelStyle& Panel::Look() const {
    // Looked up on first use; SetStyle and OnRestored clear the pointer.
    if (!_look) _look = &_ui.Styles().Find(_style);
    return *_look;
}

void Panel::SetStyle(std::string style) {
    _style = std::move(style);
    _look = nullptr;
}

void Panel::OnRestored() { _look = nullptr; }

Colour Panel::LabelColour(bool off) const { return (off ? Look().Off : Look().Normal).Label; }

void Panel::Draw(Painter& painter, const Colour&) {
    const PanelStyle& look = Look();
    const float radius = _radius < 0 ? look.Radius : _radius;
    const PanelStyle::Face& rest = _off ? look.Off : look.Normal;
    // When off, both faces are the same, so _pressed changes nothing.
    DrawFace(painter, Area(), radius, rest, _off ? look.Off : look.Pressed, _pressed, _accent);
}

void Panel::PassDown(Colour& label, float& sink) const {
    const PanelStyle& look = Look();
    if (_off) {
        label = look.Off.Label;
        return;
    }
    label = Colour(glm::mix(glm::vec4(look.Normal.Label), glm::vec4(look.Pressed.Label), _pressed));
    sink += look.Pressed.Sink * _pressed;
}

}   // namespace platform
