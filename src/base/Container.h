#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/TypeName.h"
#include "base/tasks/Wait.h"

namespace base {

class Container;

/// Resolves on first use, for services that need each other.
template <class T>
class Lazy {
public:
    explicit Lazy(Container& container) noexcept : _container(&container) {}
    /// Already known: for tests and for objects made by hand.
    explicit Lazy(T& object) noexcept : _object(&object) {}
    T& Get() const;
    T* operator->() const { return &Get(); }
    T& operator*() const { return Get(); }

private:
    Container* _container = nullptr;
    mutable T* _object = nullptr;
};

/// Objects that stand in for registrations while one object, and what is newly made for it, is being built.
class Overrides {
public:
    template <class T>
    Overrides& With(T& object) & {
        _entries.emplace_back(KeyOf<T>(), const_cast<std::remove_cv_t<T>*>(&object));
        return *this;
    }
    template <class T>
    Overrides&& With(T& object) && {
        return std::move(With(object));
    }
    void* Find(TypeKey key) const noexcept {
        for (const auto& [known, object] : _entries) {
            if (known == key) return object;
        }
        return nullptr;
    }

private:
    std::vector<std::pair<TypeKey, void*>> _entries;
};

/// Builds objects and owns the shared ones. Constructor parameters are found by the compiler: `Shop(ICurrencyService&,
/// Lazy<IOffers>)` needs no registration beyond the class itself.
///
///   T&        the shared object. An unregistered class is built once for the container that asks; the log warns when
///             two containers have their own at the same time, since a `Single<T>` was forgotten then
///   Ref<T>    the shared object, or a new one if T is not registered
///   Lazy<T>   the shared object, looked up on first use
///   a value   a copy of what was registered with `Value`
///
/// A constructor has at most 20 parameters. "No constructor takes only what a container can give" and "no matching
/// conversion" also come when a parameter's class is only declared: include its header where the object is built.
///
/// After the constructor, a method `Inject(...)` is called in the same way if the class has one.
///
/// A class of which the program has one says `static constexpr bool kIsRegistered = true;`. It is never built unasked,
/// and whoever takes it need not include what it is made of.
///
/// A child container falls back to its parent; the parent's shared objects are built in the parent, whoever asks first,
/// and never see the child's objects or overrides. Routines of the objects keep the container alive (see Scope).
class Container final : public Scope {
public:
    explicit Container(Ref<Container> parent = nullptr);
    ~Container() override;

    /// One T for this container, found as T and as each of the interfaces. A later registration of a name wins.
    template <class T, class... Interfaces>
    void Single() {
        static_assert(CanBuild<T>(),
                      "No constructor takes only what a container can give: objects by reference, Ref, "
                      "Lazy or registered values. Include the headers of their classes, or use Factory or "
                      "Instance for this class");
        auto entry = std::make_shared<Entry>();
        entry->Name = TypeName<T>();
        entry->Make = MakerOf<T>();
        AddNames<T, Interfaces...>(entry);
    }
    /// An object that exists already. The container keeps it alive but never disposes it.
    template <class T, class... Interfaces>
    void Instance(const Ref<T>& object) {
        auto entry = AddObject<T, Interfaces...>(*object);
        entry->Owner = Ref<Object>(object);
    }
    /// An object that outlives the container.
    template <class T, class... Interfaces>
    void Borrow(T& object) {
        AddObject<T, Interfaces...>(object);
    }
    /// What another container has under these names, asked there on first use. It remains the other's, which must
    /// outlive this one.
    template <class... Services>
    void BindServices(Container& source) {
        (BindService<Services>(source), ...);
    }
    /// A plain value, such as a battle's cancellation token, copied to everybody who takes one.
    template <class T>
    void Value(T value) {
        auto kept = std::make_shared<T>(std::move(value));
        auto entry = std::make_shared<Entry>();
        entry->Concrete = kept.get();
        entry->Value = std::move(kept);
        AddNames<T>(entry);
    }
    /// One T for this container, made by a function.
    template <class T, class... Interfaces>
    void Factory(std::function<Ref<T>(Container&)> make) {
        auto entry = std::make_shared<Entry>();
        entry->Name = TypeName<T>();
        entry->Make = [make = std::move(make)](Container& container, const Overrides*) {
            const Object::ScopeGuard scope(&container);
            Ref<T> object = make(container);
            return Made{object.Get(), Ref<Object>(object), DisposerOf<T>()};
        };
        AddNames<T, Interfaces...>(entry);
    }

    /// The shared object. Raises a sentence that names the chain of takers when there is none.
    template <class T>
    T& Get() {
        return *static_cast<T*>(GetShared(KeyOf<T>(), TypeName<T>(), MakerIfUnregistered<T>(), nullptr));
    }
    /// The shared object if T is registered here or above, or none.
    template <class T>
    T* TryGet() {
        return Has<T>() ? &Get<T>() : nullptr;
    }
    template <class T>
    bool Has() const noexcept {
        return Find(KeyOf<T>()).second != nullptr;
    }

    /// A new T, whether registered or not.
    template <class T>
    Ref<T> Make(const Overrides& overrides = {}) {
        const BuildStep step(TypeName<T>());
        const Made made = MakerOf<T>()(*this, &overrides);
        return Ref<T>(static_cast<T*>(made.Concrete));
    }
    /// The same, but its `Inject` is left to somebody who knows whom the object will serve: views are made once for
    /// all.
    template <class T>
    Ref<T> MakeWithoutInject() {
        const BuildStep step(TypeName<T>());
        const Object::ScopeGuard scope(this);
        return Construct<T>(*this, nullptr, std::make_index_sequence<CountParameters<T, 20>()>());
    }
    /// Calls the `Inject` method of an object that was made elsewhere.
    template <class T>
    void Inject(T& object, const Overrides& overrides = {}) {
        if constexpr (requires { &T::Inject; }) {
            const BuildStep step(TypeName<T>());
            CallInject(&T::Inject, object, &overrides);
        }
    }

    /// Disposes, last made first, the shared objects that it made itself and that have a `Dispose`, and ends the waits
    /// of all its objects' routines at the end of the frame. When the last of those routines has ended, and those of
    /// child containers with them, it lets go of everything it keeps, whoever still holds the container itself: so a
    /// flow may hold the container that keeps it.
    void Dispose();

private:
    template <class Owner>
    friend class Argument;
    friend class ContainerRegistrationTracking;
    struct Made {
        void* Concrete = nullptr;
        Ref<Object> Owner;
        void (*Dispose)(void* concrete) = nullptr;
    };
    using Maker = std::function<Made(Container&, const Overrides*)>;
    struct Entry {
        std::string_view Name;
        bool BeingMade = false;
        Maker Make;
        void* Concrete = nullptr;   // the object, once there is one
        Ref<Object> Owner;          // of an instance from outside; what was made here is kept by `_made`
        std::shared_ptr<void> Value;
    };
    /// Who is being built for whom while it lives, so that an error can name the chain.
    struct BuildStep {
        explicit BuildStep(std::string_view name);
        BuildStep(const BuildStep&) = delete;
        ~BuildStep();
    };
    /// An entry under one of its names.
    struct Named {
        std::shared_ptr<Entry> What;
        void* (*Cast)(void* concrete);   // from the made class to the one that is asked for
    };

    std::pair<Container*, const Named*> Find(TypeKey key) const noexcept;
    void* GetShared(TypeKey key, std::string_view name, const Maker& unregistered, const Overrides* overrides);
    Ref<Object> GetOwned(TypeKey key, std::string_view name, const Maker& unregistered, const Overrides* overrides,
                         void*& object);
    void MakeShared(Entry& entry);
    void LetGo() override;
    void Free();
    void NoteOwnCopy(TypeKey key, std::string_view name);
    bool TracksRegistrations() const noexcept;
    [[noreturn]] static void Fail(std::string_view name, std::string_view problem);

    template <class T>
    static auto DisposerOf() -> void (*)(void*) {
        if constexpr (requires(T& object) { object.Dispose(); })
            return [](void* object) { static_cast<T*>(object)->Dispose(); };
        else return nullptr;
    }
    template <class T>
    static Maker MakerOf();
    template <class T>
    static Maker MakerIfUnregistered() {
        if constexpr (requires { T::kIsRegistered; }) return {};
        else return MakerOf<T>();
    }
    template <class T, std::size_t... I>
    static Ref<T> Construct(Container& container, const Overrides* overrides, std::index_sequence<I...>);
    template <class T, std::size_t N>
    static constexpr int CountParameters();
    template <class T>
    static constexpr bool CanBuild() {
        if constexpr (std::is_abstract_v<T> || !std::is_base_of_v<Object, T>) return false;
        else return CountParameters<T, 20>() >= 0;
    }
    template <class T, class C, class... Parameters>
    void CallInject(void (C::*inject)(Parameters...), T& object, const Overrides* overrides);

    template <class T, class... Interfaces>
    std::shared_ptr<Entry> AddObject(T& object) {
        auto entry = std::make_shared<Entry>();
        entry->Name = TypeName<T>();
        entry->Concrete = &object;
        AddNames<T, Interfaces...>(entry);
        return entry;
    }
    template <class T>
    void BindService(Container& source) {
        auto entry = std::make_shared<Entry>();
        entry->Name = TypeName<T>();
        entry->Make = [&source](Container&, const Overrides*) { return Made{&source.Get<T>(), nullptr, nullptr}; };
        AddNames<T>(entry);
    }
    template <class T, class... Interfaces>
    void AddNames(const std::shared_ptr<Entry>& entry) {
        _entries[KeyOf<T>()] = {entry, &CastTo<T, T>};
        ((_entries[KeyOf<Interfaces>()] = {entry, &CastTo<T, Interfaces>}), ...);
    }
    template <class T, class Interface>
    static void* CastTo(void* object) {
        return static_cast<Interface*>(static_cast<T*>(object));
    }

    Ref<Container> _parent;
    std::unordered_map<TypeKey, Named> _entries;
    std::vector<Made> _made;                                         // in the order of making
    std::unordered_map<TypeKey, WeakRef<Container>> _unregistered;   // who has made one; only in the topmost container
    int _children = 0;                                               // that still use what is here
    bool _disposed = false, _isUnused = false, _tracksRegistrations = false;
};

/// While it lives, nothing shared is built in this container and those below it that was never registered: a line that
/// is missing in a list of services is an error, and not one more copy.
class ContainerRegistrationTracking {
public:
    explicit ContainerRegistrationTracking(Container& container);
    ContainerRegistrationTracking(const ContainerRegistrationTracking&) = delete;
    ~ContainerRegistrationTracking() { _container->_tracksRegistrations = false; }

private:
    Ref<Container> _container;
};

/// Stands for any constructor parameter while the compiler looks for the constructor; `Owner` is the class being built.
template <class Owner>
class Argument {
public:
    Argument(Container& container, const Overrides* overrides) noexcept
        : _container(&container), _overrides(overrides) {}

    template <class T>
        requires(!std::is_same_v<std::remove_cv_t<T>, Owner> && std::is_base_of_v<Object, T>)
    operator T&() const {
        return *static_cast<T*>(_container->GetShared(
            KeyOf<T>(), TypeName<T>(), Container::MakerIfUnregistered<std::remove_cv_t<T>>(), _overrides));
    }
    template <class T>
    operator Ref<T>() const {
        void* object = nullptr;
        const Ref<Object> owner = _container->GetOwned(
            KeyOf<T>(), TypeName<T>(), Container::MakerIfUnregistered<std::remove_cv_t<T>>(), _overrides, object);
        return Ref<T>(static_cast<T*>(object));
    }
    template <class T>
    operator Lazy<T>() const {
        return Lazy<T>(*_container);
    }
    template <class T>
        requires(!std::is_base_of_v<Object, T> && !std::is_reference_v<T> && !std::is_same_v<T, Owner>)
    operator T() const {
        return *static_cast<T*>(_container->GetShared(KeyOf<T>(), TypeName<T>(), {}, _overrides));
    }

private:
    Container* _container;
    const Overrides* _overrides;
};

namespace detail {
template <class Owner, std::size_t>
using ArgumentAt = Argument<Owner>;
template <class T, class Sequence>
struct CanBuildWith;
template <class T, std::size_t... I>
struct CanBuildWith<T, std::index_sequence<I...>> : std::is_constructible<T, ArgumentAt<T, I>...> {};
}   // namespace detail

template <class T, std::size_t N>
constexpr int Container::CountParameters() {
    if constexpr (detail::CanBuildWith<T, std::make_index_sequence<N>>::value) return N;
    else if constexpr (N == 0) return -1;
    else return CountParameters<T, N - 1>();
}

template <class T, std::size_t... I>
Ref<T> Container::Construct(Container& container, const Overrides* overrides, std::index_sequence<I...>) {
    return New<T>(detail::ArgumentAt<T, I>(container, overrides)...);
}

template <class T>
Container::Maker Container::MakerOf() {
    if constexpr (!CanBuild<T>()) {
        return {};
    } else {
        return [](Container& container, const Overrides* overrides) {
            const Object::ScopeGuard scope(&container);
            Ref<T> object = Construct<T>(container, overrides, std::make_index_sequence<CountParameters<T, 20>()>());
            if constexpr (requires { &T::Inject; }) container.CallInject(&T::Inject, *object, overrides);
            return Made{object.Get(), Ref<Object>(object), DisposerOf<T>()};
        };
    }
}

template <class T, class C, class... Parameters>
void Container::CallInject(void (C::*inject)(Parameters...), T& object, const Overrides* overrides) {
    (object.*inject)(static_cast<Parameters>(Argument<T>(*this, overrides))...);
}

template <class T>
T& Lazy<T>::Get() const {
    if (!_object) _object = &_container->Get<T>();
    return *_object;
}

}   // namespace base
