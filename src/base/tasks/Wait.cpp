/*
 * Puts coroutines to sleep, wakes them and winds up closed scopes. `Sleep` ties a wait to its
 * routine; `Finish` or `Cancel` later unlinks the wait and resumes that routine, or reports to a
 * leader if the wait follows one. A closed scope stays in a list until `CancelRoutinesOfClosed`
 * has ended its routines' waits and `FreeClosed` finds no routine left. The lists and the order
 * counter are per thread.
 */
#include "base/tasks/Wait.h"

#include <new>
#include <vector>

#include "base/tasks/Failure.h"
#include "base/tasks/Pool.h"
#include "base/threads/WorkerThread.h"

namespace base {
namespace {

thread_local std::uint64_t nextOrder = 0;

LinkList<Routine, AmongAlive>& AliveRoutines() {
    static thread_local LinkList<Routine, AmongAlive> list;
    return list;
}

std::vector<Ref<Scope>>& ClosedScopes() {
    static thread_local std::vector<Ref<Scope>> list;
    return list;
}

}   // namespace

void Wait::Sleep(std::coroutine_handle<> handle, Routine& routine) noexcept {
    _handle = handle;
    _routine = &routine;
    _order = nextOrder++;
    routine._wait = this;
    routine.Suspended();
}

void Wait::SleepFor(Wait& leader) noexcept {
    _leader = &leader;
    _order = nextOrder++;
}

void Wait::EnterToken() noexcept {
    if (_token._state) CancellationSource::WaitsOf(_token).Append(*this);
}

void Wait::Drop() noexcept {
    // Leaving both lists before waking means that neither the source nor the token can end the
    // same wait again.
    Link<InSource>::Leave();
    Link<InToken>::Leave();
}

void Wait::Finish() {
    Drop();
    WakeUp();
}

void Wait::Cancel() {
    Drop();
    _cancelled = true;
    WakeUp();
}

void Wait::WakeUp() {
    if (_leader) {
        std::exchange(_leader, nullptr)->FollowerEnded(*this);
        return;
    }
    // Without a routine the wait is not asleep, or was woken before, and there is nothing to
    // resume.
    if (!_routine) return;
    Routine* routine = std::exchange(_routine, nullptr);
    routine->_wait = nullptr;
    routine->Resumed();
    _handle.resume();   // from here on this wait may be gone
}

void Scope::CloseScope() {
    if (_closed) return;
    _closed = true;
    // The reference keeps the scope alive until `FreeClosed` lets it go.
    ClosedScopes().push_back(Ref<Scope>(this));
}

void Scope::FreeClosed() {
    if (ClosedScopes().empty()) return;
    // The list is emptied first, because the loop puts scopes that still have routines back into
    // it, which would upset an iteration over the list itself.
    for (const Ref<Scope>& scope : std::exchange(ClosedScopes(), {})) {
        if (!scope->_routines.Empty()) {
            ClosedScopes().push_back(scope);
            continue;
        }
        // Set before the call, so that a routine begun in this scope from now on puts it back on
        // the list.
        scope->_hasLetGo = true;
        scope->LetGo();
    }
}

void Scope::CancelRoutinesOfClosed() {
    const auto scopes = ClosedScopes();   // a resumed routine may close more
    // Only waits older than this pass are cancelled. With `now` at 7, wait 6 ends, but wait 7,
    // begun by the routine just resumed, stays; otherwise a routine that always waits again would
    // keep the loop running.
    const std::uint64_t now = nextOrder;
    for (const Ref<Scope>& scope : scopes) {
        // A resumed routine may end others of the list, so each step begins anew.
        for (bool found = true; found;) {
            found = false;
            for (Routine* r = scope->_routines.First(); r; r = scope->_routines.After(*r)) {
                if (!r->_wait || r->_wait->Order() >= now) continue;
                r->_wait->Cancel();
                found = true;
                break;
            }
        }
    }
}

Routine::Routine(const Object* self) noexcept : _self(self) {
    if (self && self->OwningScope()) _scope = Ref<Scope>(self->OwningScope());
    else _scope = Ref<Scope>(Object::OwnerGuard::current);   // a helper belongs to those it works for
    if (_scope) {
        _scope->_routines.Append(*this);
        // Somebody still uses an object whose container has ended. What it waits for ends with this frame.
        if (std::exchange(_scope->_hasLetGo, false)) ClosedScopes().push_back(_scope);
    }
    AliveRoutines().Append(*this);
    Resumed();
}

void Routine::Resumed() noexcept { _runs.emplace(_scope.Get()); }
void Routine::Suspended() noexcept { _runs.reset(); }

std::vector<std::string> Routine::Alive() {
    std::vector<std::string> found;
    for (Routine* r = AliveRoutines().First(); r; r = AliveRoutines().After(*r)) {
        found.push_back(NameOf(r->_place));
    }
    return found;
}

std::size_t Routine::AliveCount() noexcept {
    std::size_t count = 0;
    for (Routine* r = AliveRoutines().First(); r; r = AliveRoutines().After(*r)) ++count;
    return count;
}

bool HasTasks() noexcept { return !AliveRoutines().Empty(); }

// Coroutine frames are allocated through the promise type, which inherits this operator, so they
// come from the pool.
void* Routine::operator new(std::size_t size) { return Pool::Take(size); }
void Routine::operator delete(void* memory, std::size_t size) noexcept { Pool::GiveBack(memory, size); }

}   // namespace base
