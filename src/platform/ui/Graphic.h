#pragma once
#include <boost/describe/class.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Colour.h"

namespace platform {

class Painter;
class UserInterface;

/// A colour that says: the one that the panel below gives to what stands on it.
inline constexpr Colour kLabelColour{glm::vec4(0, 0, 0, -1)};

/// Something that can be seen in a rectangle of the user interface.
class Graphic : public Component {
public:
    explicit Graphic(UserInterface& ui) : _ui(ui) {}

    /// The painter stands in the object's own space.
    virtual void Draw(Painter& painter, const Colour& label) = 0;
    /// What it hands to the graphics on it: their colour and how far they sink.
    virtual void PassDown(Colour& /*label*/, float& /*sink*/) const {}

    /// Whatever lies behind needs no drawing any more.
    virtual bool CoversScreen() const { return false; }

    bool TakesPointer() const noexcept { return _takesPointer; }
    void SetTakesPointer(bool takes) noexcept { _takesPointer = takes; }
    virtual bool Contains(glm::vec2 point) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    RectArea Area() const { return Owner().Rect()->Area(); }

    UserInterface& _ui;
    bool _takesPointer = true;

    BOOST_DESCRIBE_CLASS(Graphic, (), (), (_takesPointer), ())
};

/// Changes rectangles: its own or those of its children. Called in each frame, children first, until nothing has
/// moved, so it must cost nothing while nothing changes.
class ILayout : public virtual base::Object {
public:
    /// True if something has moved.
    virtual bool Arrange() = 0;
};

/// Chooses the picture size for something that is drawn scaled: the exact one at rest. While it grows or shrinks, it
/// keeps the last one, because each step would need letters of its own, but never magnifies it much: that would blur.
class RestingScale {
public:
    float Take(float scale) noexcept {
        if (scale == _last || _resting == 0) _resting = scale;
        else if (scale > _resting * 1.05f) _resting = scale * 1.25f;
        _last = scale;
        return _resting;
    }

private:
    float _last = 0, _resting = 0;
};

}   // namespace platform
