#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Object.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/Transform.h"

namespace platform {

class Scene;

/// A named node of the scene with a place, components and children. Its parent (or the scene) owns it; everybody else
/// holds a `Handle`. `Destroy` takes effect inside the call: afterwards every handle reads as none.
class SceneObject final : public virtual base::Object {
public:
    const std::string& Name() const noexcept { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    /// Never reused, also not after the object is gone.
    std::int64_t Id() const noexcept { return _id; }
    Scene& GetScene() const noexcept { return *_scene; }

    // Place
    Transform& Place() noexcept { return *_place; }
    const Transform& Place() const noexcept { return *_place; }
    /// The place as a rectangle of the user interface, or none for an object of the world.
    RectTransform* Rect() const noexcept { return _rect; }

    // Activity
    bool IsActive() const noexcept { return _active; }   // its own flag
    bool IsActiveInHierarchy() const noexcept { return _activeInHierarchy; }
    void SetActive(bool active);

    // Family
    SceneObject* Parent() const noexcept { return _parent; }
    std::span<const base::Ref<SceneObject>> Children() const noexcept { return _children; }
    /// `keepWorldPlace` recomputes the local place so that nothing moves on the screen. Becomes the last sibling.
    void SetParent(SceneObject* parent, bool keepWorldPlace = false);
    int SiblingIndex() const noexcept;
    void SetSiblingIndex(int index);   // clamped; a large number means last
    /// The child of that name, or else the first descendant in hierarchy order, or none. "a/b" goes down step by step.
    SceneObject* Find(std::string_view path) const noexcept;

    // Components. T may be a class or an interface.
    template <class T, class... Args>
    T& AddComponent(Args&&... args) {
        base::Ref<T> component = base::New<T>(std::forward<Args>(args)...);
        Add(component);
        return *component;
    }
    void Add(const base::Ref<Component>& component);
    template <class T>
    T* Get() const noexcept {
        for (const auto& component : _components) {
            if (T* found = dynamic_cast<T*>(component.Get())) return found;
        }
        return nullptr;
    }
    template <class T>
    T* GetInChildren(bool includeInactive = false) const noexcept {
        if (!includeInactive && !_activeInHierarchy) return nullptr;
        if (T* found = Get<T>()) return found;
        for (const auto& child : _children) {
            if (T* found = child->GetInChildren<T>(includeInactive)) return found;
        }
        return nullptr;
    }
    /// In hierarchy order, this object first.
    template <class T>
    void CollectInChildren(std::vector<T*>& into, bool includeInactive = false) const {
        if (!includeInactive && !_activeInHierarchy) return;
        for (const auto& component : _components) {
            if (T* found = dynamic_cast<T*>(component.Get())) into.push_back(found);
        }
        for (const auto& child : _children) child->CollectInChildren(into, includeInactive);
    }
    template <class T>
    T* GetInParents() const noexcept {
        for (const SceneObject* at = this; at; at = at->_parent) {
            if (T* found = at->Get<T>()) return found;
        }
        return nullptr;
    }
    std::span<const base::Ref<Component>> Components() const noexcept { return _components; }

    /// First everything below is switched off, then each object ends, parents first. Harmless when that is under way.
    void Destroy();
    bool IsDestroyed() const noexcept { return _destroyed; }

private:
    friend class Scene;
    template <class T, class... Args>
    friend base::Ref<T> base::New(Args&&... args);
    SceneObject(Scene& scene, std::string name, bool isRectangle);
    ~SceneObject() override;

    void UpdateActivity();
    void UpdateFlags();
    void CollectForCreation(std::vector<base::Ref<Component>>& into) const;
    void CollectInOrder(std::vector<base::Ref<Component>>& into) const;
    void End();
    std::vector<base::Ref<SceneObject>>& Siblings() const noexcept;
    void LeaveSiblings();

    Scene* _scene;
    std::string _name;
    std::int64_t _id;
    SceneObject* _parent = nullptr;
    std::vector<base::Ref<SceneObject>> _children;
    std::vector<base::Ref<Component>> _components;
    std::unique_ptr<Transform> _place;
    RectTransform* _rect = nullptr;   // `_place`, if it is one
    bool _active = true, _activeInHierarchy = false, _ending = false, _destroyed = false;
};

}   // namespace platform
