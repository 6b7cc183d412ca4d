#pragma once
#include "base/Object.h"
#include "base/tasks/Cancellation.h"

namespace platform {

class Scene;
class SceneObject;

/// A behaviour or an appearance of one scene object. Its members are filled from the template before any callback runs.
/// All callbacks run inside the call that causes them. One that throws is reported as unhandled, and the others still
/// get theirs. Any callback may destroy, switch or move any object, its own included.
class Component : public virtual base::Object {
public:
    /// Also valid after the end, for routines that still hold the component.
    SceneObject& Owner() const noexcept { return *_owner; }
    Scene& GetScene() const noexcept;
    bool IsDestroyed() const noexcept { return _destroyed; }

    /// A component of an active object works only while it is enabled.
    bool IsEnabled() const noexcept { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const noexcept;

    /// Fires when the component is destroyed, after `OnDestroy`. Routines that show something take it (or one linked to
    /// it).
    base::CancellationToken DestroyToken() const noexcept { return _destroy.Token(); }

protected:
    /// Once, when the object first becomes active in the hierarchy (at once if it is active when made). Sizes of
    /// rectangles are valid already, and everything below has been created before: a view can use its parts.
    virtual void OnCreate() {}
    /// At each change of `IsActiveAndEnabled`, parents first.
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    /// Once, before the first tick.
    virtual void OnStart() {}
    /// Each frame while active and enabled. Only called if `WantsTick` says so when the component is enabled.
    virtual void OnTick() {}
    virtual bool WantsTick() const { return false; }
    /// Once, when the program is about to end and everything still exists. `OnDestroy` follows.
    virtual void OnQuit() {}
    /// Once, if `OnCreate` has run. Parents first, so what is below can still be taken out and kept.
    virtual void OnDestroy() {}
    /// Its described members have been put back to what the template says: what was computed from them is stale.
    virtual void OnRestored() {}

private:
    friend class SceneObject;
    friend class Scene;
    friend class Templates;
    /// Brings the component to the state that its object and its own flag ask for. Does nothing if it is there already,
    /// so it may be called again while a callback of the same component runs.
    void Create();
    void Follow();
    void Start();
    void Quit();
    void End();

    SceneObject* _owner = nullptr;
    base::Ref<base::Object> _lastOwner;   // set at the end: the object no longer holds the component by then
    bool _enabled = true, _created = false, _started = false, _working = false;
    bool _ticks = false, _ending = false, _destroyed = false;
    base::CancellationSource _destroy;
};

}   // namespace platform
