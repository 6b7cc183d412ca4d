/*
 * Owns the root objects and drives the components once per frame, from a subscription to the frame
 * loop. Component::Follow calls Enter and Leave as components begin and cease to work, often from
 * callbacks inside a pass, so Tick walks its lists by index and holds a reference to whatever it
 * is calling.
 */
#include "platform/scene/Scene.h"

#include <fmt/format.h>

#include "base/log/EngineLog.h"

namespace platform {

Scene::Scene(base::FrameLoop& frames) : _frames(frames), _onTick(frames.Tick.Subscribe([this] { Tick(); })) {}
Scene::~Scene() { Clear(); }

SceneObject& Scene::Create(std::string name, SceneObject* parent) { return Place(std::move(name), parent, false); }
SceneObject& Scene::CreateRectangle(std::string name, SceneObject* parent) {
    return Place(std::move(name), parent, true);
}

SceneObject& Scene::Place(std::string name, SceneObject* parent, bool isRectangle) {
    if (parent && parent->IsDestroyed()) {
        throw std::logic_error(
            fmt::format("\"{}\" cannot be made below \"{}\", which is destroyed.", name, parent->Name()));
    }
    const auto object = base::New<SceneObject>(*this, std::move(name), isRectangle);
    object->_parent = parent;
    // Siblings chooses the list by _parent, which therefore has to be set before. Flags are enough
    // afterwards, as a new object has no components to call.
    object->Siblings().push_back(object);
    object->UpdateFlags();
    return *object;
}

SceneObject* Scene::FindRoot(std::string_view name) const noexcept {
    if (name.starts_with('/')) name.remove_prefix(1);
    for (const auto& root : _roots) {
        if (root->Name() == name) return root.Get();
    }
    return nullptr;
}

void Scene::Quit() {
    // Collected beforehand, because OnQuit may change the tree; the references keep each component
    // alive until its turn.
    std::vector<base::Ref<Component>> components;
    for (const auto& root : _roots) root->CollectInOrder(components);
    for (const auto& component : components) component->Quit();
}

void Scene::Clear() {
    for (;;) {
        // Searched anew each time, since Destroy runs callbacks that may add or remove roots.
        // Roots already ending are skipped: Destroy returns at once for them, and the loop would
        // never finish.
        const auto last = std::find_if(_roots.rbegin(), _roots.rend(), [](const auto& root) { return !root->_ending; });
        if (last == _roots.rend()) return;
        base::Ref(*last)->Destroy();
    }
}

void Scene::Enter(Component& component) {
    if (!component._started) _starting.emplace_back(component);
    component._ticks = component.WantsTick();
    if (component._ticks) _ticked.emplace_back(component);
}

void Scene::Leave(Component& component) noexcept {
    // Emptied and not taken out: the list may be in work.
    if (!component._started)
        std::replace(_starting.begin(), _starting.end(), base::Ref(component), base::Ref<Component>());
    // The flag tells whether the component is in _ticked at all, so the search below finds it and
    // erase gets a valid position.
    if (!std::exchange(component._ticks, false)) return;
    const auto found = std::find(_ticked.begin(), _ticked.end(), &component);
    // The pass goes on with the one that would have been next.
    if (static_cast<std::size_t>(found - _ticked.begin()) < _tickIndex) --_tickIndex;
    _ticked.erase(found);
}

void Scene::Tick() {
    // The size is read again each time, so components enabled by an OnStart still start in this
    // pass.
    for (std::size_t i = 0; i < _starting.size(); ++i) {
        if (const base::Ref<Component> next = _starting[i]) next->Start();
    }
    _starting.clear();
    for (_tickIndex = 0; _tickIndex < _ticked.size();) {
        // The index moves on before the callback, so a component that leaves during its own tick
        // lies behind it and Leave corrects the index.
        const base::Ref<Component> component = _ticked[_tickIndex++];
        component->Start();   // if it joined during this pass
        // Its OnStart may just have switched it off.
        if (!component->_working) continue;
        try {
            component->OnTick();
        } catch (...) {
            base::MakeUnhandled(std::current_exception(), fmt::format("a tick of \"{}\"", component->Owner().Name()));
        }
    }
    _tickIndex = 0;
}

}   // namespace platform
