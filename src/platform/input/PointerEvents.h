#pragma once
#include <glm/glm.hpp>

#include "base/Object.h"

namespace platform {

class SceneObject;

/// What one finger does. Only the first finger counts; others are ignored until it is lifted.
struct PointerEvent {
    /// Where a finger ends that the system has taken away, so that nothing is dropped there: it has decided nothing.
    static constexpr glm::vec2 kNowhere{-1e5f, -1e5f};

    glm::vec2 Position{0};            // screen pixels from the upper left corner, y down
    glm::vec2 Delta{0};               // since the event before
    glm::vec2 PressPosition{0};       // where the finger came down
    glm::vec3 WorldPoint{0};          // where a box of the scene was hit; 0 in the user interface
    SceneObject* Pressed = nullptr;   // what lay on top there, perhaps a child of the receiver
};

// A component implements what it wants to hear of. An event goes to the nearest one from the touched object upwards.

class IPointerDown : public virtual base::Object {
public:
    virtual void OnPointerDown(const PointerEvent& event) = 0;
};

/// Comes to whoever was pressed, wherever the finger is by then, and before the click.
class IPointerUp : public virtual base::Object {
public:
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};

/// Pressed and released on the same receiver, without a drag in between.
class IPointerClick : public virtual base::Object {
public:
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};

/// The finger has moved beyond the threshold. Drag events go to what was pressed, wherever the finger is.
class IDragBegin : public virtual base::Object {
public:
    /// False refuses: neither `OnDrag` nor `OnDragEnd` follows, and the next parent that drags is asked. A list is
    /// asked again as the finger goes on.
    virtual bool OnDragBegin(const PointerEvent& event) = 0;
};

class IDrag : public virtual base::Object {
public:
    virtual void OnDrag(const PointerEvent& event) = 0;
};

class IDragEnd : public virtual base::Object {
public:
    virtual void OnDragEnd(const PointerEvent& event) = 0;
};

}   // namespace platform
