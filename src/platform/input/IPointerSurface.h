#pragma once
#include <glm/glm.hpp>

#include "base/Object.h"

namespace platform {

class SceneObject;

/// What a finger meets at a pixel.
struct PointerHit {
    SceneObject* Object = nullptr;   // none: nothing here takes the pointer, and the surface below is asked
    glm::vec3 Point{0};              // in the world; a surface of the user interface may leave it out
    explicit operator bool() const noexcept { return Object != nullptr; }
};

/// A layer of things that can be touched: all canvases together, or the boxes in the scene. `PointerInput` asks its
/// surfaces from the top down and takes the first hit.
class IPointerSurface : public virtual base::Object {
public:
    /// The topmost object there that takes the pointer. Pixels count from the upper left corner, y down. It says
    /// nothing about handlers: the event climbs from that object to the first parent that wants it.
    virtual PointerHit HitTest(glm::vec2 pixel) const = 0;
};

/// A component (a canvas group) that can close everything below it. What it holds still covers what lies behind, but
/// gets no new press and no click; a press that began before still gets its `up` and the end of its drag.
class IPointerGate : public virtual base::Object {
public:
    virtual bool LetsPointerIn() const = 0;
};

/// A component (a list) that may run on by itself. A finger that comes down stops it.
class IPointerCatch : public virtual base::Object {
public:
    /// True: it was so fast that the finger wanted nothing else, and presses nothing on it.
    virtual bool Catch() = 0;
};

}   // namespace platform
