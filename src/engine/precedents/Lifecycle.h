#pragma once
#include <cstdint>
#include <span>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/tasks/Task.h"
#include "engine/precedents/Value.h"

namespace engine {

using Arguments = std::vector<Value>;

/// The methods of one class that the framework calls by a name: "Entry" when a flow starts, "Show" and "Hide" when a
/// screen comes and goes. Each may also end in "Async". A class may have several with different parameters; the
/// run-time types of the arguments choose, the most specific one wins, and asynchronous ones are asked first.
class LifecycleMethods {
public:
    LifecycleMethods(std::string_view name, std::string_view className) : _name(name), _className(className) {}

    /// Calls what fits, waits for its end and yields its value. If nothing fits the arguments, an error is logged and
    /// the result is empty; a class that has no such method and gets no arguments is fine.
    /// `arguments` may be none, which is not the same as an empty list: an empty list never complains.
    Task<Value> InvokeAsync(Object& target, const Arguments* arguments) const;
    /// The same for a caller who prefers a plain method. Raises an error if nothing fits the arguments.
    Task<Value> InvokeNow(Object& target, const Arguments* arguments) const;
    /// Calls a plain method; asynchronous ones do not count.
    void InvokePlainNow(Object& target, const Arguments* arguments) const;
    /// The opposite: plain ones do not count.
    Task<Value> InvokeAsyncEventAsync(Object& target, const Arguments* arguments) const;

    struct Method {
        std::size_t Signature;        // its place among the signatures of the class
        std::uint64_t NarrowerThan;   // a bit for each signature that accepts all that this one accepts
        bool (*Fits)(std::span<const Value> arguments);
        Value (*Call)(Object& target, std::span<const Value> arguments);          // of a plain method
        Task<Value> (*Start)(Object& target, std::span<const Value> arguments);   // of an asynchronous one
    };
    void Add(const Method& method) { (method.Start ? _async : _plain).push_back(method); }

private:
    const Method* Choose(const std::vector<Method>& candidates, std::span<const Value> arguments) const;
    std::string Complaint(std::string_view ending, const Arguments* arguments) const;
    /// None of these fits. That is fine where nothing was promised.
    void FailIfPromised(const std::vector<Method>& candidates, const Arguments* arguments) const;

    std::string_view _name, _className;
    std::vector<Method> _async, _plain;
};

namespace detail {

template <class T>
struct IsTask : std::false_type {};
template <class T>
struct IsTask<Task<T>> : std::true_type {};

template <class T>
Task<Value> BoxResult(Task<T> task) {
    if constexpr (std::is_void_v<T>) {
        co_await task;
        co_return Value();
    } else {
        co_return Value(co_await task);
    }
}

template <class... Parameters>
struct Signature {
    template <class Other>
    static constexpr bool NarrowerThan = false;
    template <class... Others>
        requires(sizeof...(Others) == sizeof...(Parameters))
    static constexpr bool NarrowerThan<Signature<Others...>> = (std::is_convertible_v<Parameters, Others> && ...);

    static bool Fits(std::span<const Value> arguments) {
        if (arguments.size() != sizeof...(Parameters)) return false;
        std::size_t i = 0;
        return (arguments[i++].Is<Parameters>() && ...);
    }
    template <class Call>
    static auto Apply(std::span<const Value> arguments, Call call) {
        std::size_t i = 0;
        // Braces fix the order in which the arguments are taken.
        std::tuple<Parameters...> taken{arguments[i++].As<Parameters>()...};
        return std::apply(call, std::move(taken));
    }
};
template <class T>
struct SignatureOf;
template <class R, class... Parameters>
struct SignatureOf<R(Parameters...)> {
    using Type = Signature<std::decay_t<Parameters>...>;
};
template <class R, class C, class... Parameters>
struct SignatureOf<R (C::*)(Parameters...)> : SignatureOf<R(Parameters...)> {};
template <class R, class C, class... Parameters>
struct SignatureOf<R (C::*)(Parameters...) const> : SignatureOf<R(Parameters...)> {};

template <class T, class Call, class... Parameters>
void AddMethod(LifecycleMethods& into, std::size_t place, std::uint64_t narrower, Signature<Parameters...>) {
    using Result = decltype(Call()(std::declval<T&>(), std::declval<Parameters>()...));
    using Its = Signature<Parameters...>;
    LifecycleMethods::Method method{place, narrower, &Its::Fits, nullptr, nullptr};
    if constexpr (IsTask<Result>::value) {
        method.Start = [](Object& target, std::span<const Value> arguments) {
            T& object = dynamic_cast<T&>(target);
            return BoxResult(Its::Apply(arguments, [&](auto&&... a) { return Call()(object, std::move(a)...); }));
        };
    } else {
        method.Call = [](Object& target, std::span<const Value> arguments) {
            T& object = dynamic_cast<T&>(target);
            if constexpr (std::is_void_v<Result>) {
                Its::Apply(arguments, [&](auto&&... a) { Call()(object, std::move(a)...); });
                return Value();
            } else {
                return Value(Its::Apply(arguments, [&](auto&&... a) { return Call()(object, std::move(a)...); }));
            }
        };
    }
    into.Add(method);
}

template <class T, class Call, class... Parameters>
constexpr bool CanCall(Signature<Parameters...>) {
    return std::is_invocable_v<Call, T&, Parameters...>;
}

template <class T, class Name, class... Signatures>
void AddMethods(LifecycleMethods& into) {
    std::size_t place = 0;
    (
        [&]<class One>(One signature) {
            static_assert(CanCall<T, typename Name::Plain>(One()) || CanCall<T, typename Name::Async>(One()),
                          "The class has no public method for one of the listed signatures");
            std::uint64_t narrower = 0, bit = 1;
            ((narrower |= One::template NarrowerThan<Signatures> ? bit : 0, bit <<= 1), ...);
            if constexpr (CanCall<T, typename Name::Plain>(One())) {
                AddMethod<T, typename Name::Plain>(into, place, narrower, signature);
            }
            if constexpr (CanCall<T, typename Name::Async>(One())) {
                AddMethod<T, typename Name::Async>(into, place, narrower, signature);
            }
            ++place;
        }(Signatures()),
        ...);
}

/// Finds `Name` and `NameAsync` of a class by itself while there is one of each; overloads are listed by hand.
template <class T, class Name, class... Listed>
void FindMethods(LifecycleMethods& into) {
    if constexpr (sizeof...(Listed) > 0) {
        AddMethods<T, Name, typename SignatureOf<Listed>::Type...>(into);
    } else {
        constexpr bool plain = Name::template IsSingle<T>, async = Name::template IsSingleAsync<T>;
        static_assert(plain || !Name::template Has<T>,
                      "Entry, Show or Hide is not public, or has overloads: list their signatures");
        static_assert(async || !Name::template HasAsync<T>,
                      "EntryAsync, ShowAsync or HideAsync is not public, or has overloads: list their signatures");
        if constexpr (plain && async) {
            using A = typename Name::template SignatureOfPlain<T>;
            using B = typename Name::template SignatureOfAsync<T>;
            if constexpr (std::is_same_v<A, B>) AddMethods<T, Name, A>(into);
            else AddMethods<T, Name, A, B>(into);
        } else if constexpr (plain) {
            AddMethods<T, Name, typename Name::template SignatureOfPlain<T>>(into);
        } else if constexpr (async) {
            AddMethods<T, Name, typename Name::template SignatureOfAsync<T>>(into);
        }
    }
}

// A name cannot be a template argument, so each gets a struct of its own. `Has` is true for overloads and private
// methods too: a class that inherits the name twice cannot name it.
#define ENGINE_LIFECYCLE(NAME)                                                                            \
    struct NAME##Name {                                                                                   \
        struct Plain {                                                                                    \
            template <class T, class... A>                                                                \
            auto operator()(T& target, A&&... a) -> decltype(target.NAME(std::forward<A>(a)...)) {        \
                return target.NAME(std::forward<A>(a)...);                                                \
            }                                                                                             \
        };                                                                                                \
        struct Async {                                                                                    \
            template <class T, class... A>                                                                \
            auto operator()(T& target, A&&... a) -> decltype(target.NAME##Async(std::forward<A>(a)...)) { \
                return target.NAME##Async(std::forward<A>(a)...);                                         \
            }                                                                                             \
        };                                                                                                \
        struct Second {                                                                                   \
            void NAME();                                                                                  \
            void NAME##Async();                                                                           \
        };                                                                                                \
        template <class T>                                                                                \
        struct Both : T, Second {};                                                                       \
        template <class T>                                                                                \
        static constexpr bool IsSingle = requires { &T::NAME; };                                          \
        template <class T>                                                                                \
        static constexpr bool IsSingleAsync = requires { &T::NAME##Async; };                              \
        template <class T>                                                                                \
        static constexpr bool Has = !requires { &Both<T>::NAME; };                                        \
        template <class T>                                                                                \
            requires(std::is_final_v<T>)                                                                  \
        static constexpr bool Has<T> = IsSingle<T>;                                                       \
        template <class T>                                                                                \
        static constexpr bool HasAsync = !requires { &Both<T>::NAME##Async; };                            \
        template <class T>                                                                                \
            requires(std::is_final_v<T>)                                                                  \
        static constexpr bool HasAsync<T> = IsSingleAsync<T>;                                             \
        template <class T>                                                                                \
        using SignatureOfPlain = typename SignatureOf<decltype(&T::NAME)>::Type;                          \
        template <class T>                                                                                \
        using SignatureOfAsync = typename SignatureOf<decltype(&T::NAME##Async)>::Type;                   \
    };
ENGINE_LIFECYCLE(Entry)
ENGINE_LIFECYCLE(Show)
ENGINE_LIFECYCLE(Hide)
ENGINE_LIFECYCLE(Install)
#undef ENGINE_LIFECYCLE

}   // namespace detail
}   // namespace engine
