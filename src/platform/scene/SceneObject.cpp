/*
 * Keeps the tree of objects and turns changes of activity, parent or life into component
 * callbacks. A change first settles the flags of the whole branch, then works through a collected
 * list of references, so callbacks may alter the tree meanwhile. Creation runs from the children
 * up, enabling and disabling from the parent down. Destroy switches the branch off by the same
 * path before End takes it apart.
 */
#include "platform/scene/SceneObject.h"

#include <fmt/format.h>

#include "platform/scene/Scene.h"

namespace platform {
namespace {
// Shared by all scenes, so ids differ across them too; the first is 1.
std::int64_t lastId = 0;
}

SceneObject::SceneObject(Scene& scene, std::string name, bool isRectangle)
    : _scene(&scene), _name(std::move(name)), _id(++lastId) {
    if (isRectangle) {
        auto rect = std::make_unique<RectTransform>(*this);
        _rect = rect.get();
        _place = std::move(rect);
    } else {
        _place = std::make_unique<Transform>(*this);
    }
}
SceneObject::~SceneObject() = default;

// ---- Activity

void SceneObject::SetActive(bool active) {
    if (_active == active) return;
    _active = active;
    UpdateActivity();
}

void SceneObject::UpdateFlags() {
    // An ending object counts as inactive whatever its own flag says, which is how Destroy
    // switches a branch off.
    const bool active = _active && !_ending && (!_parent || _parent->_activeInHierarchy);
    // The children depend on this object only through this flag, so if it stays, nothing below can
    // change and the walk stops.
    if (active == _activeInHierarchy) return;
    _activeInHierarchy = active;
    for (const auto& child : _children) child->UpdateFlags();
}

/// First the whole branch gets its flags, then the components follow. A callback may change anything: whoever is behind
/// it in the list then finds himself where he should be, or goes where the flags now say.
void SceneObject::UpdateActivity() {
    const bool before = _activeInHierarchy;
    UpdateFlags();
    if (before == _activeInHierarchy) return;

    std::vector<base::Ref<Component>> components;
    if (_activeInHierarchy) {
        CollectForCreation(components);
        // Children come first in this list, so that a parent's OnCreate finds the components below
        // it ready.
        for (const auto& component : components) component->Create();
        components.clear();
    }
    // Collected again, because an OnCreate may have added or removed components and objects.
    CollectInOrder(components);
    for (const auto& component : components) component->Follow();
}

void SceneObject::CollectForCreation(std::vector<base::Ref<Component>>& into) const {
    for (const auto& child : _children) child->CollectForCreation(into);
    for (const auto& component : _components) {
        if (!component->_created) into.push_back(component);
    }
}

void SceneObject::CollectInOrder(std::vector<base::Ref<Component>>& into) const {
    into.insert(into.end(), _components.begin(), _components.end());
    for (const auto& child : _children) child->CollectInOrder(into);
}

void SceneObject::Add(const base::Ref<Component>& component) {
    if (_destroyed) throw std::logic_error(fmt::format("\"{}\" is destroyed and takes no component.", _name));
    if (component->_owner) {
        throw std::logic_error(
            fmt::format("A component of \"{}\" cannot also belong to \"{}\".", component->_owner->Name(), _name));
    }
    component->_owner = this;
    // Listed before any callback, so that OnCreate can already find the component through its
    // object. If the object is inactive, Create and Follow do nothing, and a later UpdateActivity
    // catches up.
    _components.push_back(component);
    component->Create();
    component->Follow();
}

// ---- Family

std::vector<base::Ref<SceneObject>>& SceneObject::Siblings() const noexcept {
    return _parent ? _parent->_children : _scene->_roots;
}

void SceneObject::LeaveSiblings() {
    auto& siblings = Siblings();
    siblings.erase(siblings.begin() + SiblingIndex());
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPlace) {
    if (_destroyed) throw std::logic_error(fmt::format("\"{}\" is destroyed and cannot be moved.", _name));
    // Climbs from the new parent to its root: meeting this object on the way would mean a loop in
    // the tree. Without a parent there is nothing to check, and the object becomes a root.
    for (SceneObject* above = parent; above; above = above->_parent) {
        if (above == this) throw std::logic_error(fmt::format("\"{}\" cannot be placed below itself.", _name));
        if (above->_destroyed)
            throw std::logic_error(
                fmt::format("\"{}\" cannot be placed below \"{}\", which is destroyed.", _name, above->_name));
    }
    // The sibling list owns the object, so leaving it could otherwise free the object halfway
    // through the move.
    const base::Ref<SceneObject> keep(this);
    // World values are read while the old parent still applies; afterwards they would be worked
    // out from the new one.
    const glm::vec3 position = _place->Position(), scale = _place->LossyScale();
    const glm::quat rotation = _place->Rotation();
    const glm::vec2 size = _rect ? _rect->Size() : glm::vec2(0);

    // Has to precede the change of _parent, or the object would be looked for in the wrong list.
    LeaveSiblings();
    _parent = parent;
    Siblings().push_back(keep);
    _place->Changed();
    if (keepWorldPlace) {
        if (_rect) _rect->SetSize(size);
        _place->PlaceInWorld(position, rotation, scale);
    }
    // Last, so that callbacks see the object in its new place. They only run if the move changed
    // whether it is active, as from an active parent to an inactive one.
    UpdateActivity();
}

int SceneObject::SiblingIndex() const noexcept {
    const auto& siblings = Siblings();
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (_destroyed) return;
    auto& siblings = Siblings();
    const auto from = siblings.begin() + SiblingIndex();
    // With four siblings, 9 becomes 3 and -2 becomes 0.
    const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    // Only the stretch between both positions turns, and the others keep their order: moving A to
    // 2 in A B C D gives B C A D, moving D to 1 gives A D B C.
    if (from < to) std::rotate(from, from + 1, to + 1);
    else std::rotate(to, from, from + 1);
    _place->Changed();   // what is drawn in the order of the hierarchy has to look again
}

// Direct children win over deeper descendants, whose branches are then searched one after the
// other. Only the first match of each step is followed: for "a/b", if the first "a" has no "b"
// below it, the result is none, even if another "a" has one.
SceneObject* SceneObject::Find(std::string_view path) const noexcept {
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    SceneObject* found = nullptr;
    for (const auto& child : _children) {
        if (child->_name == name) {
            found = child.Get();
            break;
        }
    }
    for (auto child = _children.begin(); !found && child != _children.end(); ++child) found = (*child)->Find(name);
    return found && slash != path.npos ? found->Find(path.substr(slash + 1)) : found;
}

// ---- End

void SceneObject::Destroy() {
    if (_ending) return;
    const base::Ref<SceneObject> keep(this);
    // Set before UpdateActivity, which then sees the branch as inactive and runs each OnDisable
    // before the first OnDestroy. It also makes a nested Destroy return at once.
    _ending = true;
    UpdateActivity();
    End();
}

// Runs for the destroyed object and then for each child, whose _ending is set only here.
void SceneObject::End() {
    const base::Ref<SceneObject> keep(this);
    _ending = true;
    // By index: a component may add another one while it ends.
    for (std::size_t i = 0; i < _components.size(); ++i) base::Ref(_components[i])->End();
    while (!_children.empty()) base::Ref(_children.front())->End();
    if (_destroyed) return;   // a component has ended the parent, and the parent this object
    _destroyed = true;
    // The parent's End loops until it has no children, so each child must take itself out of the
    // list.
    LeaveSiblings();
    // Each ended component holds this object through _lastOwner, so letting go of them here breaks
    // the circle that would keep both in memory.
    _components.clear();
}

}   // namespace platform
