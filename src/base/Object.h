#pragma once
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <utility>

namespace base {

class Object;
class Scope;
template <class T>
class Ref;

/// The object's note that it is gone; shared by all weak references to it.
class WeakCell {
public:
    static WeakCell* Of(const Object& object);
    void AddUser() noexcept { ++_users; }
    void DropUser() noexcept {
        if (--_users == 0) delete this;
    }
    bool Alive() const noexcept { return _alive; }

private:
    friend class Object;
    int _users = 1;   // the object itself is the first one
    bool _alive = true;
};

/// Notices that an object is gone, and does not keep it alive.
template <class T>
class WeakRef {
public:
    WeakRef() noexcept = default;
    WeakRef(T* object) : _object(object), _cell(object ? WeakCell::Of(*object) : nullptr) {
        if (_cell) _cell->AddUser();
    }
    WeakRef(const Ref<T>& object) : WeakRef(object.Get()) {}
    WeakRef(const WeakRef& other) noexcept : _object(other._object), _cell(other._cell) {
        if (_cell) _cell->AddUser();
    }
    WeakRef(WeakRef&& other) noexcept
        : _object(std::exchange(other._object, nullptr)), _cell(std::exchange(other._cell, nullptr)) {}
    ~WeakRef() {
        if (_cell) _cell->DropUser();
    }
    WeakRef& operator=(WeakRef other) noexcept {
        std::swap(_object, other._object);
        std::swap(_cell, other._cell);
        return *this;
    }

    /// The object, or none when it has been deleted.
    T* Get() const noexcept { return _cell && _cell->Alive() ? _object : nullptr; }
    Ref<T> Lock() const noexcept { return Ref<T>(Get()); }
    explicit operator bool() const noexcept { return Get() != nullptr; }

private:
    T* _object = nullptr;
    WeakCell* _cell = nullptr;
};

/// Everything with an identity: services, units, views, flows. An object counts its owners itself, so `Ref(this)` works
/// in a constructor too. When the last owner goes it is not deleted at once but at the end of the frame, unless
/// somebody has taken it again: no object is ever freed under its own stack.
///
/// Always derive `public virtual Object`, so that a class with several interfaces has one count.
/// Objects belong to the main thread; what threads share is held by the standard library's pointers.
class Object {
public:
    Object() noexcept;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    void AddOwner() const noexcept { ++_owners; }
    void DropOwner() const noexcept {
        if (--_owners == 0) Release();
    }

    /// The scope (container) that built the object, or none when there was none or it has gone. Running routines of the
    /// object keep it alive.
    Scope* OwningScope() const noexcept { return _scope.Get(); }

    /// How many objects exist; a clean end of the program reads 0.
    static std::size_t AliveCount() noexcept;

    /// Deletes what has no owner any more. The frame loop calls it at the end of each frame.
    static void DeleteReleased();

    /// Says whose the routines and subscriptions are that begin while it lives and are no members of an object of their
    /// own. Whoever calls into somebody else's object (a page's `Show`, an event's handler) names that object, or the
    /// work would end with the caller. The innermost guard or running routine counts.
    class OwnerGuard {
    public:
        explicit OwnerGuard(const Object& called) noexcept : OwnerGuard(called.OwningScope()) {}
        explicit OwnerGuard(Scope* owner) noexcept : _before(std::exchange(current, owner)) {}
        ~OwnerGuard() { current = _before; }
        OwnerGuard(const OwnerGuard&) = delete;
        OwnerGuard& operator=(const OwnerGuard&) = delete;

        static WeakRef<Scope> Current() noexcept;

    private:
        friend class Routine;
        static constinit inline thread_local Scope* current = nullptr;
        Scope* _before;
    };

    /// Objects constructed on this thread while the guard lives belong to `scope`.
    class ScopeGuard {
    public:
        explicit ScopeGuard(Scope* scope) noexcept;
        ~ScopeGuard();
        ScopeGuard(const ScopeGuard&) = delete;
        ScopeGuard& operator=(const ScopeGuard&) = delete;

    private:
        Scope* _before;
        OwnerGuard _owner;   // of what a constructor starts
    };

protected:
    virtual ~Object();

private:
    friend class WeakCell;
    template <class T, class... Args>
    friend Ref<T> New(Args&&... args);
    void Release() const noexcept;

    mutable std::int32_t _owners = 0;
    bool _counted = false;            // made by New: the last owner's leaving ends it. A local variable ends by itself
    mutable bool _released = false;   // stands in the list of what the end of the frame may delete
    mutable class WeakCell* _cell = nullptr;
    WeakRef<Scope> _scope;
};

/// Keeps an object alive.
template <class T>
class Ref {
public:
    Ref() noexcept = default;
    Ref(std::nullptr_t) noexcept {}
    explicit Ref(T* object) noexcept : _object(object) {
        if (_object) _object->AddOwner();
    }
    explicit Ref(T& object) noexcept : Ref(&object) {}
    Ref(const Ref& other) noexcept : Ref(other._object) {}
    Ref(Ref&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) noexcept : Ref(static_cast<T*>(other.Get())) {}
    ~Ref() {
        if (_object) _object->DropOwner();
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(_object, other._object);
        return *this;
    }

    T* Get() const noexcept { return _object; }
    T* operator->() const noexcept { return _object; }
    T& operator*() const noexcept { return *_object; }
    explicit operator bool() const noexcept { return _object != nullptr; }
    template <class U>
    bool operator==(const Ref<U>& other) const noexcept {
        return _object == other.Get();
    }
    bool operator==(const T* other) const noexcept { return _object == other; }
    bool operator==(std::nullptr_t) const noexcept { return _object == nullptr; }

private:
    T* _object = nullptr;
};

/// The way to make an object that lives by its owners.
template <class T, class... Args>
Ref<T> New(Args&&... args) {
    T* object = new T(std::forward<Args>(args)...);
    static_cast<Object*>(object)->_counted = true;
    return Ref<T>(object);
}

}   // namespace base
