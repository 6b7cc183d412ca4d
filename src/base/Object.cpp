#include "base/Object.h"

#include <vector>

#include "base/tasks/Wait.h"

namespace base {
namespace {

thread_local Scope* currentScope = nullptr;
thread_local std::size_t aliveCount = 0;

std::vector<const Object*>& Released() {
    static thread_local std::vector<const Object*> list;
    return list;
}

}   // namespace

Object::Object() noexcept : _scope(currentScope) { ++aliveCount; }

Object::~Object() {
    --aliveCount;
    if (_cell) {
        _cell->_alive = false;
        _cell->DropUser();
    }
    // A constructor that throws after `Ref(this)` leaves the half-built object in the list.
    if (_released) std::erase(Released(), this);
}

std::size_t Object::AliveCount() noexcept { return aliveCount; }

void Object::Release() const noexcept {
    if (_released) return;
    _released = true;
    Released().push_back(this);
}

void Object::DeleteReleased() {
    auto& released = Released();
    // A destructor releases what only it owned, so the list grows while it is worked off.
    for (std::size_t i = 0; i < released.size(); ++i) {
        const Object* object = released[i];
        object->_released = false;
        if (object->_owners == 0 && object->_counted) delete object;
    }
    released.clear();
}

Object::ScopeGuard::ScopeGuard(Scope* scope) noexcept : _before(std::exchange(currentScope, scope)), _owner(scope) {}
Object::ScopeGuard::~ScopeGuard() { currentScope = _before; }

WeakRef<Scope> Object::OwnerGuard::Current() noexcept { return current; }

WeakCell* WeakCell::Of(const Object& object) {
    if (!object._cell) object._cell = new WeakCell();
    return object._cell;
}

}   // namespace base
