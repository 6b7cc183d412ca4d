/*
 * Tests conditions, numbers, collections, texts, references and types in static functions that
 * keep no state, so they can be called in any order. Once a test has failed, the guard of a kind
 * turns the values into `ShownValue`s, picks the words for what was expected and hands both to
 * `Guard::FailValue` or `Guard::FailValues`. Those build the sentence and end in `Guard::Fail`,
 * which throws. `MemberGuard` and the `Verify` with texts go straight to `Guard::Fail`, and the
 * soft forms end in the log instead.
 */
#pragma once
#include <algorithm>
#include <concepts>
#include <cstdint>
#include <optional>
#include <ranges>
#include <string>
#include <string_view>

#include "base/Collections.h"
#include "base/checks/AssertBuild.h"

namespace base {

/// Checks of arguments and state. One that holds costs its test alone; one that fails raises an `AssertionException`
/// that names the value, its type and what it should be. The names and the reason (`because`) may be left out.
class Guard {
public:
    // The texts are made by the caller before the test runs, so this form suits literals. A text
    // that has to be put together is better left to the form that takes a function.
    static void Verify(bool condition, std::string_view assertion, std::string_view because = {},
                       std::string_view additionalInfo = {}) {
        if (!condition) Fail(assertion, because, additionalInfo);
    }
    /// The function makes the whole message, and only when it is needed.
    template <std::invocable MessageConstructor>
    static void Verify(bool condition, MessageConstructor message) {
        // `FailWith` splits the finished message: "A because b." arrives in the exception as the
        // assertion "A" and the reason "b".
        if (!condition) FailWith(message());
    }

    /// The soft forms log a warning and go on.
    static void VerifySoft(bool condition, std::string_view assertion, std::string_view because = {},
                           std::string_view additionalInfo = {}, std::string_view layer = {}) {
        if (!condition) LogWarning(assertion, because, additionalInfo, layer);
    }
    // The function runs only if the condition is false, and its message is logged whole, not split
    // into assertion and reason as in `Verify`.
    template <std::invocable MessageConstructor>
    static void VerifySoft(bool condition, MessageConstructor message, std::string_view layer = {}) {
        if (!condition) WarnWith(message(), layer);
    }
    // Tests nothing: the caller has already decided that there is something to report. The same
    // holds for `LogError`.
    static void LogWarning(std::string_view assertion, std::string_view because = {},
                           std::string_view additionalInfo = {}, std::string_view layer = {});
    static void LogError(std::string_view assertion, std::string_view because = {},
                         std::string_view additionalInfo = {}, std::string_view layer = {});

    // `T` comes from the first argument alone and the second is converted to it. A `std::string`
    // can thus be compared with a literal, which would otherwise make the deduction of `T`
    // ambiguous.
    template <class T>
    static void ShouldEqual(const T& value, const std::type_identity_t<T>& other, std::string_view valueName = {},
                            std::string_view otherValueName = {}, std::string_view because = {}) {
        // Written with `==` alone, so a type needs no `!=` of its own. A floating-point NaN equals
        // nothing, itself included, and so fails here.
        if (!(value == other))
            FailValues(ShownValue::Of(value), valueName, "equal", ShownValue::Of(other), otherValueName, because);
    }
    template <class T>
    static void ShouldNotEqual(const T& value, const std::type_identity_t<T>& other, std::string_view valueName = {},
                               std::string_view otherValueName = {}, std::string_view because = {}) {
        // The exact opposite of the test in `ShouldEqual`: for one pair of values, one of the two
        // guards passes and the other fails.
        if (value == other)
            FailValues(ShownValue::Of(value), valueName, "not equal", ShownValue::Of(other), otherValueName, because);
    }

    /// What the guards of single kinds end in.
    [[noreturn]] static void Fail(std::string_view assertion, std::string_view because,
                                  std::string_view additionalInfo = {});
    // `[[noreturn]]` is a promise that callers build on: functions with a result, such as
    // `GetValueWithGuard` and `CastWithGuard`, end in a failing call and have no `return` after
    // it.
    [[noreturn]] static void FailValue(const ShownValue& value, std::string_view valueName, std::string_view should,
                                       std::string_view because);
    [[noreturn]] static void FailValues(const ShownValue& value, std::string_view valueName, std::string_view should,
                                        const ShownValue& other, std::string_view otherName, std::string_view because);

private:
    // Private, since a whole message comes only from the `Verify` that takes a function.
    [[noreturn]] static void FailWith(const std::string& message);
    static void WarnWith(const std::string& message, std::string_view layer);
};

class BooleanGuard {
public:
    // The message can only show "False" as the value, so the name is what tells the reader which
    // condition was broken.
    static void ShouldBeTrue(bool value, std::string_view valueName = {}, std::string_view because = {}) {
        if (!value) Guard::FailValue(ShownValue::Of(value), valueName, "be true", because);
    }
    static void ShouldBeFalse(bool value, std::string_view valueName = {}, std::string_view because = {}) {
        if (value) Guard::FailValue(ShownValue::Of(value), valueName, "be false", because);
    }
};

/// Comparisons of one type with itself. The minimum of a range is tested first, and both bounds belong to it.
template <class T>
class ComparableGuard {
public:
    static void ShouldBeGreater(const T& value, const T& minValue, std::string_view valueName = {},
                                std::string_view minValueName = {}, std::string_view because = {}) {
        // Uses `<` alone, the one operator that this class asks of `T`. Equal values fail: 5 is
        // not greater than 5. The negated form also refuses values without an order, such as NaN.
        if (!(minValue < value)) Fail(value, valueName, "be greater", minValue, minValueName, because);
    }
    static void ShouldBeLess(const T& value, const T& maxValue, std::string_view valueName = {},
                             std::string_view maxValueName = {}, std::string_view because = {}) {
        // The bound itself fails here too: with a maximum of 10, 9 passes and 10 does not.
        if (!(value < maxValue)) Fail(value, valueName, "be less", maxValue, maxValueName, because);
    }
    // The message names only the bound that was broken: for 0 in the range 1 to 10 it shows the
    // minimum 1 and says nothing of the 10.
    static void ShouldBeInRange(const T& value, const T& minValue, const T& maxValue, std::string_view valueName = {},
                                std::string_view minValueName = {}, std::string_view maxValueName = {},
                                std::string_view because = {}) {
        if (value < minValue) Fail(value, valueName, "be greater or equals", minValue, minValueName, because);
        if (maxValue < value) Fail(value, valueName, "be less or equals", maxValue, maxValueName, because);
    }

private:
    // Called only after a failed test, so values that pass are never turned into text.
    [[noreturn]] static void Fail(const T& value, std::string_view valueName, std::string_view should, const T& other,
                                  std::string_view otherName, std::string_view because) {
        Guard::FailValues(ShownValue::Of(value), valueName, should, ShownValue::Of(other), otherName, because);
    }
};

template <std::integral T>
class IntegerGuard {
public:
    static void ShouldBePositive(T value, std::string_view valueName = {}, std::string_view because = {}) {
        // For integers "less than 1" means the same as "not positive", and it works for unsigned
        // types as well, where only 0 fails.
        if (value < 1) Guard::FailValue(ShownValue::Of(value), valueName, "be positive", because);
    }
    // Offered for signed types only. An unsigned value is never below 0, so the check would hold
    // for every value; such a call does not compile.
    static void ShouldNotBeNegative(T value, std::string_view valueName = {}, std::string_view because = {})
        requires std::is_signed_v<T>
    {
        if (value < 0) Guard::FailValue(ShownValue::Of(value), valueName, "not be negative", because);
    }
    // Unlike `ComparableGuard`, this class tests the broken case directly, as integers always have
    // an order. The bound itself fails: 5 is not less than 5.
    static void ShouldBeLess(T value, T other, std::string_view valueName = {}, std::string_view otherValueName = {},
                             std::string_view because = {}) {
        if (value >= other) Fail(value, valueName, "be less than", other, otherValueName, because);
    }
    // Here the bound passes: with 5 as the limit, 5 is accepted and 6 fails.
    static void ShouldBeLessOrEqual(T value, T other, std::string_view valueName = {},
                                    std::string_view otherValueName = {}, std::string_view because = {}) {
        if (value > other) Fail(value, valueName, "be less or equal", other, otherValueName, because);
    }
    static void ShouldBeGreater(T value, T other, std::string_view valueName = {}, std::string_view otherValueName = {},
                                std::string_view because = {}) {
        if (value <= other) Fail(value, valueName, "be greater than", other, otherValueName, because);
    }
    static void ShouldBeGreaterOrEqual(T value, T other, std::string_view valueName = {},
                                       std::string_view otherValueName = {}, std::string_view because = {}) {
        if (value < other) Fail(value, valueName, "be greater or equal", other, otherValueName, because);
    }
    /// Both bounds belong to the range; the minimum is tested first.
    static void ShouldBeInRange(T value, T minValue, T maxValue, std::string_view valueName = {},
                                std::string_view minValueName = {}, std::string_view maxValueName = {},
                                std::string_view because = {}) {
        // Both calls get the same name and reason, and the first throws before the second can run.
        // With swapped bounds no value passes: for 5 to 3, a 4 fails the minimum and a 6 fails the
        // maximum.
        ShouldBeGreaterOrEqual(value, minValue, valueName, minValueName, because);
        ShouldBeLessOrEqual(value, maxValue, valueName, maxValueName, because);
    }

private:
    [[noreturn]] static void Fail(T value, std::string_view valueName, std::string_view should, T other,
                                  std::string_view otherName, std::string_view because) {
        Guard::FailValues(ShownValue::Of(value), valueName, should, ShownValue::Of(other), otherName, because);
    }
};
using Int32Guard = IntegerGuard<std::int32_t>;
using Int64Guard = IntegerGuard<std::int64_t>;
using UInt32Guard = IntegerGuard<std::uint32_t>;

/// For every container of the standard library, for `ZKList` and `ZKDictionary`.
class CollectionGuard {
public:
    // The message shows a container by its type and not by its elements. Something that converts
    // to a `string_view` is shown with its text.
    template <class T>
    static void ShouldBeEmpty(const T& value, std::string_view valueName = {}, std::string_view because = {}) {
        if (!std::empty(value)) Guard::FailValue(ShownValue::Of(value), valueName, "be empty", because);
    }
    template <class T>
    static void ShouldNotBeEmpty(const T& value, std::string_view valueName = {}, std::string_view because = {}) {
        if (std::empty(value)) Guard::FailValue(ShownValue::Of(value), valueName, "not be empty", because);
    }
    /// For a pointer, a `Ref` or an `optional`.
    template <class T>
    static void ShouldNotBeNullOrEmpty(const T& value, std::string_view valueName = {}, std::string_view because = {}) {
        using Collection = std::remove_cvref_t<decltype(*value)>;
        // A missing collection has no object to ask for its type, so the name comes from the type
        // that `*value` would have; `decltype` works that out without dereferencing anything.
        if (!value) Guard::FailValue(ShownValue::Null<Collection>(), valueName, "not be null", because);
        // Reached only with a collection present, because the failing call above does not return.
        // Null and empty thus give different messages.
        ShouldNotBeEmpty(*value, valueName, because);
    }
};
using ReadOnlyCollectionGuard = CollectionGuard;

class ReadOnlyDictionaryGuard {
public:
    template <class TKey, class TValue>
    static const TValue& GetValueWithGuard(const ZKDictionary<TKey, TValue>& dictionary,
                                           const std::type_identity_t<TKey>& key, std::string_view dictionaryName = {},
                                           std::string_view keyName = {}, std::string_view because = {}) {
        // One lookup serves as both test and result. The caller gets a reference to what `Find`
        // points at, not a copy, so it must not be used after that value is gone.
        if (const TValue* value = dictionary.Find(key)) return *value;
        Guard::FailValues(ShownValue::Of(dictionary), dictionaryName, "contain key", ShownValue::Of(key), keyName,
                          because);
    }
    template <class TKey, class TValue>
    static void ShouldContainKey(const ZKDictionary<TKey, TValue>& dictionary, const std::type_identity_t<TKey>& key,
                                 std::string_view dictionaryName = {}, std::string_view keyName = {},
                                 std::string_view because = {}) {
        // The value found is dropped; only the exception for a missing key matters here.
        GetValueWithGuard(dictionary, key, dictionaryName, keyName, because);
    }
};

/// For pointers, `Ref`, and functions that may be missing.
class ReferenceTypeGuard {
public:
    template <class T>
    static void ShouldBeNull(const T& value, std::string_view valueName = {}, std::string_view because = {}) {
        // The message describes the object that was found and not its address, since `Shown` looks
        // behind the pointer.
        if (value != nullptr) Guard::FailValue(Shown(value), valueName, "be null", because);
    }
    template <class T>
    static void ShouldNotBeNull(const T& value, std::string_view valueName = {}, std::string_view because = {}) {
        // Names the type of the reference itself, such as the pointer type, whereas
        // `CollectionGuard` names the collection behind it.
        if (value == nullptr) Guard::FailValue(ShownValue::Null<T>(), valueName, "not be null", because);
    }
    // Compares the references and not what they refer to: two pointers to separate strings that
    // both hold "a" fail, and the message then shows the same text twice. Two null references
    // count as the same.
    template <class T>
    static void ShouldBeSame(const T& reference, const std::type_identity_t<T>& other,
                             std::string_view referenceName = {}, std::string_view otherReferenceName = {},
                             std::string_view because = {}) {
        if (!(reference == other))
            Guard::FailValues(Shown(reference), referenceName, "be same as", Shown(other), otherReferenceName, because);
    }
    template <class T>
    static void ShouldNotBeSame(const T& reference, const std::type_identity_t<T>& other,
                                std::string_view referenceName = {}, std::string_view otherReferenceName = {},
                                std::string_view because = {}) {
        // Two null references fail here, as they compare equal.
        if (reference == other)
            Guard::FailValues(Shown(reference), referenceName, "be not same as", Shown(other), otherReferenceName,
                              because);
    }

private:
    template <class T>
    static ShownValue Shown(const T& value) {
        // Must come before the dereference below, as either side of a comparison may be null.
        if (value == nullptr) return ShownValue::Null<T>();
        // What can be dereferenced is shown by its target. Other values, such as a
        // `std::function`, have no `*` and are shown themselves.
        if constexpr (requires { *value; }) return ShownValue::Of(*value);
        else return ShownValue::Of(value);
    }
};

/// An empty `optional` is a text that is missing.
class StringGuard {
    using OptionalText = std::optional<std::string_view>;

public:
    static void ShouldNotBeNullOrEmpty(const OptionalText& value, std::string_view valueName = {},
                                       std::string_view because = {}) {
        // A missing text and an empty one are told apart: the first reads "not be null", the
        // second "not be empty". The test must come first, since the next line reads the
        // `optional`.
        if (!value) Guard::FailValue(Missing(), valueName, "not be null", because);
        ShouldNotBeEmpty(*value, valueName, because);
    }
    static void ShouldBeNullOrEmpty(const OptionalText& value, std::string_view valueName = {},
                                    std::string_view because = {}) {
        // Both a missing text and "" pass. A single blank counts as text and fails.
        if (value && !value->empty()) Guard::FailValue(ShownValue::Of(*value), valueName, "be null or empty", because);
    }
    static void ShouldNotBeEmpty(std::string_view value, std::string_view valueName = {},
                                 std::string_view because = {}) {
        if (value.empty()) Guard::FailValue(ShownValue::Of(value), valueName, "not be empty", because);
    }
    static void ShouldBeEmpty(std::string_view value, std::string_view valueName = {}, std::string_view because = {}) {
        if (!value.empty()) Guard::FailValue(ShownValue::Of(value), valueName, "be empty", because);
    }

private:
    // Uses the type name that `ShownValue::Of` gives to texts, so missing and present ones are
    // described alike.
    static ShownValue Missing() { return {"std::string", std::nullopt}; }
};

/// What a type is, where only the running program knows it.
class TypeGuard {
public:
    // Asks for exactly this type; one derived from it does not pass.
    static void ShouldBe(const std::type_info& type, const std::type_info& expectedType,
                         std::string_view valueName = {}, std::string_view because = {}) {
        if (type != expectedType)
            Guard::FailValues(ShownValue::Of(type), valueName, "be", ShownValue::Of(expectedType), {}, because);
    }
    /// `expectedTypes` are pointers, for references cannot stand in a list.
    template <std::ranges::input_range Types>
    static void ShouldBeOneOf(const std::type_info& type, const Types& expectedTypes, std::string_view valueName = {},
                              std::string_view because = {}) {
        // Compares the `type_info` objects and not their addresses, because one type may have
        // several such objects in a program. No entry of the list may be null.
        const auto isType = [&type](const std::type_info* expected) { return *expected == type; };
        // An empty list matches nothing, so every type fails against it.
        if (std::ranges::any_of(expectedTypes, isType)) return;
        std::string names;
        for (const std::type_info* expected : expectedTypes)
            names += (names.empty() ? "" : ", ") + TypeNameOf(*expected);
        // The joined names, such as "A, B", are passed as the text of one made-up value of type
        // "types", so a list fits the sentence for two values.
        Guard::FailValues(ShownValue::Of(type), valueName, "be on of", {"types", names}, {}, because);
    }
};

/// The run-time type of the object behind a pointer. A missing object is of no type.
class ObjectGuard {
public:
    // The caller names `T`, and `U` follows from the argument. The result refers to the same
    // object, and ownership does not change.
    template <class T, class U>
    static T& CastWithGuard(U* value, std::string_view valueName = {}, std::string_view because = {}) {
        // `dynamic_cast` gives null both for an object of another type and for a null pointer, so
        // both fail. Objects of types derived from `T` pass.
        if (T* cast = dynamic_cast<T*>(value)) return *cast;
        Fail<T>(value, valueName, "be of type", because);
    }
    /// As `CastWithGuard`, but a missing object stays a missing one.
    template <class T, class U>
    static T* CastNullableWithGuard(U* value, std::string_view valueName = {}, std::string_view because = {}) {
        // Null is sorted out first because `CastWithGuard` refuses it. An object of the wrong type
        // still raises the exception.
        return value ? &CastWithGuard<T>(value, valueName, because) : nullptr;
    }
    template <class T, class U>
    static void ShouldBeOfType(U* value, std::string_view valueName = {}, std::string_view because = {}) {
        CastWithGuard<T>(value, valueName, because);
    }
    template <class T, class U>
    static void ShouldNotBeOfType(U* value, std::string_view valueName = {}, std::string_view because = {}) {
        // A null pointer passes, as it is of no type. An object of a type derived from `T` fails,
        // since it can be cast to `T`.
        if (dynamic_cast<T*>(value)) Fail<T>(value, valueName, "not be of type", because);
    }
    template <class T, class U>
    static void ShouldBeExactlyOfType(U* value, std::string_view valueName = {}, std::string_view because = {}) {
        // Null is tested first because `typeid` of a dereferenced null pointer to a polymorphic
        // type throws `std::bad_typeid`. A derived object that passes `ShouldBeOfType` for its
        // base fails here.
        if (!value || typeid(*value) != typeid(T)) Fail<T>(value, valueName, "be exactly of type", because);
    }

private:
    template <class T, class U>
    [[noreturn]] static void Fail(const U* value, std::string_view valueName, std::string_view should,
                                  std::string_view because) {
        // For a polymorphic object `ShownValue::Of` names the run-time type and not `U`, so the
        // message tells what was really there. Null is shown with neither type nor text.
        Guard::FailValues(value ? ShownValue::Of(*value) : ShownValue{}, valueName, should, ShownValue::Of(typeid(T)),
                          {}, because);
    }
};

// For conditions on a member where the message should name the member but show no value.
class MemberGuard {
public:
    static void Verify(bool condition, std::string_view memberName = {}, std::string_view should = {},
                       std::string_view because = {}) {
        // The sentence is put together only after the condition has failed; the reason goes along
        // separately and is joined when the message is read.
        if (!condition) Guard::Fail(AssertBuild::MemberAssertion(memberName, should), because);
    }
};

}   // namespace base
