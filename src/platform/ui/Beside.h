#pragma once
#include <boost/describe/class.hpp>

#include "platform/scene/Handle.h"
#include "platform/ui/Graphic.h"

namespace platform {

/// Stands beside a thing of the screen and points at it with its beak: a panel that hangs from a button. It takes
/// the place below the thing or, if there is no room, above, and never leaves its parent's rectangle to the side.
///
///     View().Tip->PointAt(*skillIcon);      appears there
///     View().Tip->Owner().SetActive(false);
class Beside final : public Component, public ILayout {
public:
    explicit Beside(UserInterface& ui) : _ui(ui) {}

    /// Shows it. While it is shown the thing stays lit above the veil, if `lift` says so.
    void PointAt(SceneObject& thing);
    bool Arrange() override;

protected:
    void OnCreate() override { Arrange(); }
    void OnDisable() override;

private:
    void Lift(bool up);

    UserInterface& _ui;
    Handle<SceneObject> _thing;   // may be authored, too
    Handle<SceneObject> _beak;    // a square that stands on its corner
    float _gap = 30;              // from the thing to the panel's edge
    float _margin = 36;           // left and right, inside the parent
    bool _above = false;          // prefers to stand there
    int _lift = 0;                // the order of the canvas that the thing gets meanwhile; 0: it stays where it is

    BOOST_DESCRIBE_CLASS(Beside, (), (), (), (_thing, _beak, _gap, _margin, _above, _lift))
};

}   // namespace platform
