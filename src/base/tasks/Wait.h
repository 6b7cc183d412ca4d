#pragma once
#include <coroutine>
#include <cstdint>
#include <optional>
#include <source_location>
#include <string>
#include <vector>

#include "base/Object.h"
#include "base/tasks/Cancellation.h"
#include "base/tasks/Link.h"

namespace base {

struct InSource;     // the list of those who wait for one source
struct InToken;      // the list of waits that one token can cancel
struct InScope;      // the routines of one scope's objects
struct AmongAlive;   // all routines that have not ended

class Routine;

/// One reason for which a routine sleeps, stored in the routine's own frame. Sources derive their awaiters from it
/// through `Awaiter`.
class Wait : public Link<InSource>, public Link<InToken> {
public:
    Wait() noexcept = default;
    explicit Wait(const CancellationToken& token) noexcept : _token(token) {}

    /// The source is done with this wait: the routine goes on inside the call, up to its next wait.
    void Finish();
    /// Ends the wait with `OperationCancelled`.
    void Cancel();
    /// Forgets the wait: nobody is resumed by it any more.
    void Drop() noexcept;

    std::uint64_t Order() const noexcept { return _order; }
    const CancellationToken& Token() const noexcept { return _token; }

protected:
    friend class Routine;
    template <class... Awaiters>
    friend class FirstOfAwaiter;

    bool TokenIsCancelled() const noexcept { return _token.IsCancelled(); }
    void Sleep(std::coroutine_handle<> handle, Routine& routine) noexcept;
    /// Reports to `leader` in place of a routine: one of several waits of which the first one counts.
    void SleepFor(Wait& leader) noexcept;
    void EnterToken() noexcept;
    void ThrowIfCancelled() const {
        if (_cancelled) throw OperationCancelled{};
    }

    bool _cancelled = false;

private:
    void WakeUp();
    virtual void FollowerEnded(Wait&) {}

    CancellationToken _token;
    std::coroutine_handle<> _handle;
    Routine* _routine = nullptr;
    Wait* _leader = nullptr;
    std::uint64_t _order = 0;
};

/// Owns objects and the routines that run on them; a container is one. When it has been closed, `OperationCancelled` is
/// raised at the end of the frame in every wait that those routines still hold, so that nothing waits for ever.
class Scope : public virtual Object {
public:
    /// Called by the frame loop. A routine that catches the cancellation and waits again is cancelled a frame later.
    static void CancelRoutinesOfClosed();
    /// Called by the frame loop after that.
    static void FreeClosed();

protected:
    void CloseScope();
    /// The scope is closed and its last routine has ended: nobody runs any more who could use its objects.
    virtual void LetGo() {}

private:
    friend class Routine;
    LinkList<Routine, InScope> _routines;
    bool _closed = false, _hasLetGo = false;
};

/// The running half of a task: a coroutine frame that has not ended. It keeps alive the object whose member it is, and
/// the scope which built that object.
class Routine : public Link<InScope>, public Link<AmongAlive> {
public:
    /// Function, file and line of all routines that have not ended, oldest first. After a clean end of the program
    /// there are none.
    static std::vector<std::string> Alive();
    static std::size_t AliveCount() noexcept;

    static void* operator new(std::size_t size);
    static void operator delete(void* memory, std::size_t size) noexcept;

protected:
    Routine() noexcept : Routine(nullptr) {}
    explicit Routine(const Object* self) noexcept;
    ~Routine() = default;
    Routine(const Routine&) = delete;

    void NameAfter(const std::source_location& place) noexcept { _place = place; }
    const std::source_location& Place() const noexcept { return _place; }
    void Suspended() noexcept;

private:
    friend class Wait;
    friend class Scope;
    void Resumed() noexcept;

    Ref<const Object> _self;
    Ref<Scope> _scope;
    Wait* _wait = nullptr;                     // what it sleeps for, none while it runs
    std::optional<Object::OwnerGuard> _runs;   // exactly while it runs: what it starts belongs to its scope
    std::source_location _place;
};

/// The base of whatever can be awaited. `Self` offers
///   `bool TryFinish()`  take the result without a pause, if it is there
///   `void Enlist()`     join the source's list; the source later stores the result and calls `Finish`
///   `T Take()`          hand the result over
template <class Self, class T>
class Awaiter : public Wait {
public:
    using Wait::Wait;
    using Result = T;

    bool await_ready() {
        if (TokenIsCancelled()) return _cancelled = true;
        return static_cast<Self*>(this)->TryFinish();
    }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) {
        Sleep(handle, handle.promise());
        EnterToken();
        static_cast<Self*>(this)->Enlist();
    }
    T await_resume() {
        ThrowIfCancelled();
        return static_cast<Self*>(this)->Take();
    }
};

}   // namespace base
