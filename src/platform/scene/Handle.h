#pragma once
#include "base/Object.h"
#include "platform/scene/Component.h"

namespace platform {

/// Refers to a scene object or a component without keeping it, and reads as none from the moment it is destroyed (not
/// only when its memory goes). Keep handles, not pointers, to what somebody else may destroy. T may also be an
/// interface of components.
template <class T>
class Handle {
public:
    Handle() noexcept = default;
    Handle(T* object) : _object(object) {}
    Handle(T& object) : _object(&object) {}

    T* Get() const noexcept {
        T* object = _object.Get();
        return object && !IsDestroyed(*object) ? object : nullptr;
    }
    T* operator->() const noexcept { return Get(); }
    T& operator*() const noexcept { return *Get(); }
    explicit operator bool() const noexcept { return Get() != nullptr; }
    bool operator==(const T* other) const noexcept { return Get() == other; }
    bool operator==(const Handle& other) const noexcept { return Get() == other.Get(); }

private:
    static bool IsDestroyed(const T& object) noexcept {
        if constexpr (requires { object.IsDestroyed(); }) {
            return object.IsDestroyed();
        } else {
            const auto* component = dynamic_cast<const Component*>(&object);
            return component && component->IsDestroyed();
        }
    }
    base::WeakRef<T> _object;
};

}   // namespace platform
