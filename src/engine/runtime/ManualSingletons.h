#pragma once
// Things of which there is one at a time, for hosts that bring their own: made and ended when somebody says so, with
// whatever takes time on the way, or made on first use and ticked. The game itself needs none of them: its services
// live in the container.
#include "base/checks/AssertBuild.h"
#include "base/checks/Guards.h"
#include "base/log/Logger.h"
#include "engine/assets/AssetProviderExtensions.h"
#include "engine/diagnostics/EngineAssert.h"
#include "engine/runtime/SceneSingletons.h"
#include "engine/runtime/TickableManager.h"

namespace engine {

/// A component from the template scripts/NAME, among the others of `SceneSingletons`.
template <class T>
class SingletonSceneObjectManualBase : public platform::Component {
public:
    static T& Instance() {
        ReferenceTypeGuard::ShouldNotBeNull(InstanceInternal.Get(), "InstanceInternal");
        return *InstanceInternal;
    }
    static bool Inited() noexcept { return static_cast<bool>(InstanceInternal); }

    static Task<> DisposeInstanceAsync(SceneSingletons& home) {
        T& instance = Instance();
        home.Ticks().Deregister(instance);
        co_await static_cast<SingletonSceneObjectManualBase&>(instance).DisposeAsync();
        instance.Owner().Destroy();
        InstanceInternal = {};
    }

protected:
    virtual Task<> DisposeAsync() { co_return; }

    static Task<> CreateInstanceAsyncCore(SceneSingletons& home) {
        ReferenceTypeGuard::ShouldBeNull(InstanceInternal.Get(), "InstanceInternal");
        T* made = co_await AssetProviderExtensions::LoadSceneObjectAsync<T>(home.Assets(),
                                                                            SceneSingletons::TemplatePath<T>());
        ReferenceTypeGuard::ShouldNotBeNull(made, "instance", "its class stands at the root of its template");
        made->Owner().SetParent(&home.Holder());
        InstanceInternal = made;
    }

private:
    static inline platform::Handle<T> InstanceInternal;
};

/// `TData` is what it begins with.
template <class T, class TData = void>
class SingletonSceneObjectManual : public SingletonSceneObjectManualBase<T> {
public:
    static Task<> CreateInstanceAsync(SceneSingletons& home, TData data) {
        co_await SingletonSceneObjectManual::CreateInstanceAsyncCore(home);
        SingletonSceneObjectManual& instance = SingletonSceneObjectManual::Instance();
        co_await instance.InitAsync(std::move(data));
        home.Ticks().Register(instance);
    }

protected:
    virtual Task<> InitAsync(TData data) = 0;
};

template <class T>
class SingletonSceneObjectManual<T, void> : public SingletonSceneObjectManualBase<T> {
public:
    static Task<> CreateInstanceAsync(SceneSingletons& home) {
        co_await SingletonSceneObjectManual::CreateInstanceAsyncCore(home);
        SingletonSceneObjectManual& instance = SingletonSceneObjectManual::Instance();
        co_await instance.InitAsync();
        home.Ticks().Register(instance);
    }

protected:
    virtual Task<> InitAsync() = 0;
};

/// An object outside the scene. It can be reached while it is still beginning; `Inited` tells when it has begun.
template <class T>
class SingletonManualAsync : public virtual Object {
public:
    static T& Instance() {
        ReferenceTypeGuard::ShouldNotBeNull(InstanceInternal, "InstanceInternal");
        return *InstanceInternal;
    }
    static bool Inited() noexcept { return IsInited; }

    static Task<> CreateInstanceAsync(TickableManager& ticks) {
        ReferenceTypeGuard::ShouldBeNull(InstanceInternal, "InstanceInternal");
        InstanceInternal = New<T>();
        SingletonManualAsync& instance = *InstanceInternal;
        co_await instance.InitAsync();
        ticks.Register(instance);
        IsInited = true;
    }
    static Task<> DisposeInstanceAsync(TickableManager& ticks) {
        SingletonManualAsync& instance = Instance();
        IsInited = false;
        ticks.Deregister(instance);
        co_await instance.DisposeAsync();
        InstanceInternal = nullptr;
    }

protected:
    virtual Task<> InitAsync() = 0;
    virtual Task<> DisposeAsync() = 0;

private:
    static inline Ref<T> InstanceInternal;
    static inline bool IsInited = false;
};

/// An object outside the scene that is made on first use and lives until it is freed.
template <class T>
class SingletonTickable : public virtual Object {
public:
    static T& Instance(TickableManager& ticks) {
        InitInstance(ticks);
        return *InstanceInternal;
    }
    static T* TryInstance() noexcept { return InstanceInternal.Get(); }
    /// For whoever treats all holders alike: none frees it, and anything else is refused with a line in the log.
    static void SetInstance(TickableManager& ticks, const T* instance) {
        if (instance) Assert::Throw("Use SingletonManual for this purpose", nullptr);
        else FreeInstance(ticks);
    }

    static void InitInstance(TickableManager& ticks) {
        if (InstanceInternal) return;
        InstanceInternal = New<T>();
        ticks.Register(*InstanceInternal);
        static_cast<SingletonTickable&>(*InstanceInternal).Init();
        EventOnPostInit.Invoke(*InstanceInternal);
    }
    static void FreeInstance(TickableManager& ticks) {
        if (!InstanceInternal) return;
        EventOnPreDeInit.Invoke(*InstanceInternal);
        ticks.Deregister(*InstanceInternal);
        static_cast<SingletonTickable&>(*InstanceInternal).DeInit();
        InstanceInternal = nullptr;
    }

    static void Log(const LogMessage& message) { Logger::Log("Singleton." + TypeNameOf(typeid(T)), message); }

    /// Any thread may listen.
    static inline ActionNative<T&> EventOnPostInit, EventOnPreDeInit;

protected:
    virtual void Init() {}
    virtual void DeInit() {}

private:
    static inline Ref<T> InstanceInternal;
};

}   // namespace engine
