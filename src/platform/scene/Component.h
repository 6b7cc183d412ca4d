#pragma once
#include "base/Object.h"
#include "base/tasks/Cancellation.h"

namespace platform {

class Scene;
class SceneObject;

/// A behaviour or an appearance of one scene object. Its members are filled from the template before any callback runs.
/// All callbacks run inside the call that causes them.
class Component : public virtual base::Object {
public:
    SceneObject& Owner() const noexcept { return *_owner; }
    Scene& GetScene() const noexcept;
    bool IsDestroyed() const noexcept { return _destroyed; }

    /// A component of an active object works only while it is enabled.
    bool IsEnabled() const noexcept { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const noexcept;

    /// Fires when the component is destroyed. Routines that show something take it (or one linked to it).
    base::CancellationToken DestroyToken();

protected:
    /// Once, when the object first becomes active in the hierarchy (at once if it is active when made). Sizes of
    /// rectangles are valid already.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    /// Once, before the first tick.
    virtual void OnStart() {}
    /// Each frame while active and enabled. Only called if `WantsTick` says so when the component is enabled.
    virtual void OnTick() {}
    virtual bool WantsTick() const { return false; }
    virtual void OnDestroy() {}

private:
    friend class SceneObject;
    friend class Scene;
    SceneObject* _owner = nullptr;
    bool _enabled = true, _created = false, _started = false, _working = false, _destroyed = false;
    base::CancellationSource _destroy;
};

}  // namespace platform
