#pragma once
#include <atomic>
#include <functional>
#include <memory>

#include "base/checks/Guards.h"

namespace base {

class LazyUtils {
public:
    /// The object in `reference`, made first when there is none.
    template <class T, class Constructor>
    static T& EnsureInited(std::unique_ptr<T>& reference, const Constructor& constructor) {
        Check(constructor);
        if (!reference) reference = Made<T>(constructor);
        return *reference;
    }
    /// The constructor gets `input`, so that it need not hold it.
    template <class T, class Input, class Constructor>
    static T& EnsureInited(std::unique_ptr<T>& reference, const Input& input, const Constructor& constructor) {
        Check(constructor);
        return EnsureInited(reference, [&] { return constructor(input); });
    }
    /// The same for several threads: each may make an object, one is kept, and all get that one. The holder of the
    /// reference deletes it.
    template <class T, class Constructor>
    static T& EnsureInitedConcurrent(std::atomic<T*>& reference, const Constructor& constructor) {
        Check(constructor);
        if (T* known = reference.load(std::memory_order_acquire)) return *known;
        std::unique_ptr<T> made = Made<T>(constructor);
        T* known = nullptr;
        if (!reference.compare_exchange_strong(known, made.get(), std::memory_order_acq_rel)) return *known;
        return *made.release();
    }
    template <class T, class Input, class Constructor>
    static T& EnsureInitedConcurrent(std::atomic<T*>& reference, const Input& input, const Constructor& constructor) {
        Check(constructor);
        return EnsureInitedConcurrent(reference, [&] { return constructor(input); });
    }
    template <class T>
    static T& EnsureInitedByDefaultConcurrent(std::atomic<T*>& reference) {
        return EnsureInitedConcurrent(reference, [] { return std::make_unique<T>(); });
    }

private:
    template <class Constructor>
    static void Check(const Constructor& constructor) {
        if constexpr (requires { constructor == nullptr; })
            ReferenceTypeGuard::ShouldNotBeNull(constructor, "constructor");
    }
    template <class T, class Constructor>
    static std::unique_ptr<T> Made(const Constructor& constructor) {
        std::unique_ptr<T> object = constructor();
        if (!object)
            Guard::Fail(AssertBuild::ValueAssertion(ShownValue::Null<T>(), "constructor result", "not be null"),
                        "constructor should return value instead of null to initialize reference");
        return object;
    }
};

/// An object that is made when it is first read.
template <class T>
class LazyValue {
public:
    using Constructor = std::function<std::unique_ptr<T>()>;

    explicit LazyValue(Constructor constructor = [] { return std::make_unique<T>(); })
        : _constructor(std::move(constructor)) {
        ReferenceTypeGuard::ShouldNotBeNull(_constructor, "constructor");
    }
    T& Value() { return LazyUtils::EnsureInited(_lazyValue, _constructor); }
    /// None when it has not been made; it is never made here.
    T* OptValue() const noexcept { return _lazyValue.get(); }
    bool HasValue() const noexcept { return OptValue() != nullptr; }

private:
    std::unique_ptr<T> _lazyValue;
    Constructor _constructor;
};

/// An object with a default constructor that is made when it is first needed, and may be given or taken away.
template <class T>
struct LazyByDefault {
    std::unique_ptr<T> OptValue;   // none until then

    T& Value() {
        return LazyUtils::EnsureInited(OptValue, [] { return std::make_unique<T>(); });
    }
    bool HasValue() const noexcept { return OptValue != nullptr; }
};

/// `LazyValue` for several threads. The constructor may run more than once at the same time; all readers get one
/// object.
template <class T>
class ConcurrentLazy {
public:
    using Constructor = std::function<std::unique_ptr<T>()>;

    explicit ConcurrentLazy(Constructor constructor = [] { return std::make_unique<T>(); })
        : _constructor(std::move(constructor)) {
        ReferenceTypeGuard::ShouldNotBeNull(_constructor, "constructor");
    }
    ConcurrentLazy(const ConcurrentLazy&) = delete;
    ConcurrentLazy& operator=(const ConcurrentLazy&) = delete;
    ~ConcurrentLazy() { delete OptValue(); }

    T& Value() { return LazyUtils::EnsureInitedConcurrent(_lazyValue, _constructor); }
    T* OptValue() const noexcept { return _lazyValue.load(std::memory_order_acquire); }
    bool HasValue() const noexcept { return OptValue() != nullptr; }

private:
    std::atomic<T*> _lazyValue = nullptr;
    Constructor _constructor;
};

}   // namespace base
