#pragma once
#include <atomic>
#include <memory>

#include "base/checks/AssertBuild.h"
#include "base/checks/AssertionException.h"
#include "base/log/Logger.h"
#include "base/threads/DdMonitor.h"

namespace base {

/// The base of a class `T` that exists once in the program. It is made when somebody first asks, from any thread, and
/// lives until `FreeInstance`. Game code takes what it needs in its constructor instead; this is for what the container
/// cannot reach.
template <class T>
class Singleton {
public:
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;
    virtual ~Singleton() = default;

    /// Waits while another thread makes it. When its constructor or `Init` fails, the next call tries again.
    static T& Instance() {
        Slot& slot = Own();
        if (slot.IsInited.load(std::memory_order_acquire)) return *slot.Object;
        const auto cookie = DdMonitor::Lock(slot.Lock);
        if (slot.IsInited) return *slot.Object;
        if (slot.Object)
            throw AssertionException(
                AssertBuild::MemberAssertion("Instance", "not be read by the Init of its own class"));
        try {
            slot.Object.reset(new T());   // the constructor may be private, with this base as a friend
            static_cast<Singleton&>(*slot.Object).Init();
        } catch (...) {
            slot.Object = nullptr;
            throw;
        }
        slot.IsInited.store(true, std::memory_order_release);
        return *slot.Object;
    }
    /// For whoever treats all holders alike: none frees it, and anything else is refused with a warning.
    static void SetInstance(T* instance) {
        if (instance) Logger::LogWarning("Use SingletonManual for this purpose");
        else FreeInstance();
    }
    /// None when it has not been made; it is never made here.
    static T* TryInstance() { return Own().IsInited.load(std::memory_order_acquire) ? Own().Object.get() : nullptr; }

    /// The next `Instance` makes a new one. Whoever still holds the old one is left with nothing.
    static void FreeInstance() {
        Slot& slot = Own();
        const auto cookie = DdMonitor::Lock(slot.Lock);
        if (!slot.IsInited.exchange(false)) {
            Logger::LogWarning(TypeNameOf(typeid(T)) + ": Instance must be inited");
            return;
        }
        const std::unique_ptr<T> object = std::move(slot.Object);
        static_cast<Singleton&>(*object).DeInit();
    }

    static void Log(const LogMessage& message) { Logger::Log("Singleton." + TypeNameOf(typeid(T)), message); }

protected:
    Singleton() = default;
    virtual void Init() {}
    virtual void DeInit() {}

private:
    struct Slot {
        DdLock Lock{"Singleton." + TypeNameOf(typeid(T))};
        std::unique_ptr<T> Object;
        std::atomic<bool> IsInited = false;
    };
    static Slot& Own() {
        static auto* slot = new Slot();   // never destroyed by itself: the end of the program has no order
        return *slot;
    }
};

/// A place where the owner of an object makes it known to the whole program, and takes it back before the object ends.
template <class T>
class SingletonManual {
public:
    /// None until the owner sets it.
    static T* Instance() noexcept { return s_instance; }
    static T* TryInstance() noexcept { return s_instance; }
    static void SetInstance(T* instance) noexcept { s_instance = instance; }
    static void FreeInstance() noexcept { s_instance = nullptr; }

    static void Log(const LogMessage& message) { Logger::Log("Singleton." + TypeNameOf(typeid(T)), message); }

private:
    static inline T* s_instance = nullptr;
};

}   // namespace base
