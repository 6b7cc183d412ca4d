#include "base/Object.h"

#include <atomic>
#include <mutex>
#include <unordered_set>
#include <vector>

#include "base/objects/ObjectWatch.h"
#include "base/tasks/Wait.h"

namespace base {
namespace {

thread_local Scope* currentScope = nullptr;
thread_local std::size_t aliveCount = 0;

std::vector<const Object*>& Released() {
    static thread_local std::vector<const Object*> list;
    return list;
}

/// Its numbers are no addresses: a search for leaks would take every object that stands here for one in use.
struct Watched {
    std::mutex Lock;
    std::unordered_set<std::uintptr_t> Objects;

    static std::uintptr_t Hide(const Object* object) { return ~reinterpret_cast<std::uintptr_t>(object); }
};
std::atomic<Watched*> watched = nullptr;   // or none: nobody asked

}   // namespace

Object::Object() noexcept : _scope(currentScope) {
    ++aliveCount;
    if (Watched* all = watched) {
        const std::lock_guard lock(all->Lock);
        all->Objects.insert(Watched::Hide(this));
    }
}

Object::~Object() {
    --aliveCount;
    if (Watched* all = watched) {
        const std::lock_guard lock(all->Lock);
        all->Objects.erase(Watched::Hide(this));
    }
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

void ObjectWatch::Begin() {
    if (!watched) watched = new Watched();
}

std::vector<const Object*> ObjectWatch::Alive() {
    std::vector<const Object*> alive;
    const std::lock_guard lock(watched.load()->Lock);
    for (const std::uintptr_t hidden : watched.load()->Objects)
        alive.push_back(reinterpret_cast<const Object*>(~hidden));
    return alive;
}

WeakCell* WeakCell::Of(const Object& object) {
    if (!object._cell) object._cell = new WeakCell();
    return object._cell;
}

}   // namespace base
