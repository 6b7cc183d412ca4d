#pragma once
#include "base/Object.h"
#include "rules/Fwd.h"

namespace battle {

/// `Dispose` ends the object's work, not its life: it stays in memory while somebody holds it. Harmless when repeated.
/// Handles (effects, animations, gate tokens) are no guards: dropping one leaves in force what it stands for.
class IDisposable : public virtual Object {
public:
    virtual void Dispose() = 0;
};

/// Disposes what it holds on every way out of a scope.
template <class T>
class ScopedDispose {
public:
    explicit ScopedDispose(Ref<T> object) noexcept : _object(std::move(object)) {}
    ScopedDispose(const ScopedDispose&) = delete;
    ~ScopedDispose() {
        if (_object) _object->Dispose();
    }

private:
    Ref<T> _object;
};

}   // namespace battle
