#pragma once
#include <string>

#include "platform/templates/ContentName.h"
#include "platform/ui/Graphic.h"

namespace platform {

struct PanelStyle;

/// A shape of the style sheet: a panel, the face of a button, a chip, the frame of a card.
class Panel final : public Graphic {
public:
    using Graphic::Graphic;

    void SetStyle(std::string style);
    void SetAccent(const Colour& accent) noexcept { _accent = accent; }
    /// 0 is up, 1 fully pressed; between them the looks flow into each other.
    void SetPressed(float share) noexcept { _pressed = share; }
    void SetOff(bool off) noexcept { _off = off; }
    /// The colours that the style has for labels.
    Colour LabelColour(bool off) const;

    void Draw(Painter& painter, const Colour& label) override;
    void PassDown(Colour& label, float& sink) const override;

protected:
    void OnRestored() override;

private:
    const PanelStyle& Look() const;

    StyleName _style;
    float _radius = -1;         // below 0: the style's
    Colour _accent{0xFFC95C};   // for the parts of the style that take it
    bool _off = false;
    float _pressed = 0;
    mutable const PanelStyle* _look = nullptr;

    BOOST_DESCRIBE_CLASS(Panel, (Graphic), (), (), (_style, _radius, _accent, _off, _pressed))
};

}   // namespace platform
