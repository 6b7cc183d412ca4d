#pragma once
#include "base/Object.h"

namespace platform {

class ModelStore;
class RenderTarget;
class SceneRenderer;

/// What a scene is drawn with, when it is drawn: the game itself runs without a graphics card, too.
struct SceneDrawing {
    SceneRenderer& Renderer;
    ModelStore& Models;
    const RenderTarget& To;
};

/// Something in three dimensions that fills the screen: a battle, the room behind a page.
class IScenery : public virtual base::Object {
public:
    virtual void Draw(const SceneDrawing& on) = 0;
};

/// Where the program finds what to draw behind the user interface.
class Stage final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    /// It is drawn from now on, until another one is shown or it ends.
    void Show(IScenery* scenery) { _scenery = scenery; }
    IScenery* Shown() const noexcept { return _scenery.Get(); }

private:
    base::WeakRef<IScenery> _scenery;
};

}   // namespace platform
