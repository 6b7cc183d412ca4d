/*
 * Takes a component through its life: Create, then Follow at each change of activity, Start before
 * the first tick, and End. Each step but Quit is guarded by a flag that is set before its callback
 * runs, so a callback that leads back here does not run the same step twice.
 */
#include "platform/scene/Component.h"

#include <fmt/format.h>

#include "base/log/EngineLog.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"

namespace platform {
namespace {

// One broken component must not keep the others from their callbacks.
template <class F>
void Guarded(const SceneObject& owner, const char* callback, F run) {
    try {
        run();
    } catch (...) {
        base::MakeUnhandled(std::current_exception(), fmt::format("{} of \"{}\"", callback, owner.Name()));
    }
}

}   // namespace

Scene& Component::GetScene() const noexcept { return _owner->GetScene(); }

bool Component::IsActiveAndEnabled() const noexcept {
    return _enabled && !_destroyed && _owner && _owner->IsActiveInHierarchy();
}

void Component::SetEnabled(bool enabled) {
    _enabled = enabled;
    // Before the creation only the flag is kept; the Follow after Create reads it.
    if (_created) Follow();
}

void Component::Create() {
    if (_created || _destroyed || !_owner->IsActiveInHierarchy()) return;
    _created = true;
    Guarded(*_owner, "the creation", [&] { OnCreate(); });
}

void Component::Follow() {
    const bool working = IsActiveAndEnabled();
    if (working == _working || !_created) return;
    _working = working;
    if (working) {
        // The scene's lists come first: if OnEnable switches the component off again, the nested
        // Follow already finds it there to take out.
        GetScene().Enter(*this);
        Guarded(*_owner, "the enabling", [&] { OnEnable(); });
    } else {
        GetScene().Leave(*this);
        Guarded(*_owner, "the disabling", [&] { OnDisable(); });
    }
}

void Component::Start() {
    if (_started || !_working) return;
    _started = true;
    Guarded(*_owner, "the start", [&] { OnStart(); });
}

void Component::Quit() {
    if (_created && !_ending) Guarded(*_owner, "the last word", [&] { OnQuit(); });
}

void Component::End() {
    if (_ending) return;
    _ending = true;
    // OnDestroy may drop the last other reference, and the lines after it still use the members.
    const base::Ref<Component> keep(this);
    if (_created) Guarded(*_owner, "the end", [&] { OnDestroy(); });
    // Only set after OnDestroy, so handles to this component still work inside that callback.
    _destroyed = true;
    // Keeps the object's memory for Owner() as long as somebody holds the component.
    _lastOwner = base::Ref<base::Object>(_owner);
    _destroy.Cancel();
}

}   // namespace platform
