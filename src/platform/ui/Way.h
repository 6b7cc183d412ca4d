#pragma once
#include <boost/describe/class.hpp>

#include "platform/scene/Handle.h"
#include "platform/ui/Graphic.h"

namespace platform {

/// A dotted way from one thing to another, wherever they stand: between the doors of a run, along a map.
class Way final : public Graphic {
public:
    explicit Way(UserInterface& ui) : Graphic(ui) { _takesPointer = false; }

    void Connect(SceneObject& from, SceneObject& to) { _from = from, _to = to; }
    void SetColour(const Colour& colour) noexcept { _colour = colour; }
    void Draw(Painter& painter, const Colour& label) override;

private:
    Handle<SceneObject> _from, _to;
    Colour _colour{0x5A6AA8};
    float _dot = 12, _gap = 14;   // units
    float _away = 66;             // from the middles of both
    float _bend = 0;              // to the right of its direction, at half the way

    BOOST_DESCRIBE_CLASS(Way, (Graphic), (), (), (_from, _to, _colour, _dot, _gap, _away, _bend))
};

}   // namespace platform
