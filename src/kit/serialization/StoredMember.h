#pragma once
// Which members of a class are stored, for all serializers.
#include <algorithm>
#include <boost/describe/bases.hpp>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <concepts>
#include <iosfwd>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "base/TypeName.h"

namespace base {

/// Which members of a described class its serializers store, private ones too, in this order. A class without this list
/// stores none of its own, and each class speaks for its own members only:
///
///     class Door {
///         std::int32_t _width = 1, _drawn = 0;
///         bool IsOpen() const;
///         void SetOpen(bool isOpen);   // moves its wings
///         BOOST_DESCRIBE_CLASS(Door, (), (), (), (_width, _drawn))
///     public:
///         using StoredMembers =
///             base::StoredMember<&Door::_width, base::Property<"IsOpen", &Door::IsOpen, &Door::SetOpen>{}>;
///     };
template <auto... Members>
struct StoredMember {
    std::string_view FieldName;   // for tools: serializers store a member under its own name
};

/// A text as a template's argument.
template <std::size_t N>
struct FixedText {
    consteval FixedText(const char (&text)[N]) { std::copy_n(text, N, Text); }
    char Text[N];
};

/// A value that only functions of its class give and take.
template <FixedText Name, auto Getter, auto Setter>
struct Property {
    template <class Owner, class Value>
    static std::type_identity<Owner> OwnerOf(Value (Owner::*)() const);
    template <class T>
    static constexpr bool kBelongsTo = std::is_same_v<decltype(OwnerOf(Getter)), std::type_identity<T>>;

    static constexpr std::string_view kName = Name.Text;
    static constexpr auto kGetter = Getter;
    static constexpr auto kSetter = Setter;
};

/// One stored field of a class. `PropertyAccessor` offers the same.
template <class Owner, class Value>
class FieldAccessor {
public:
    using DataType = Value;

    constexpr FieldAccessor(std::string_view name, Value Owner::*member) noexcept : _name(name), _member(member) {}

    constexpr std::string_view Name() const noexcept { return _name; }
    constexpr auto MemberInfo() const noexcept { return _member; }
    const Value& GetValue(const Owner& object) const noexcept { return object.*_member; }
    void SetValue(Owner& object, Value value) const { object.*_member = std::move(value); }
    /// Lets `fill(value)` change it where it stands.
    template <class F>
    void Fill(Owner& object, F fill) const {
        fill(object.*_member);
    }
    /// "FieldAccessor for Door _width (int)"
    std::string ToString() const {
        return "FieldAccessor for " + std::string(TypeName<Owner>()) + " " + std::string(_name) + " (" +
               std::string(TypeName<Value>()) + ")";
    }

private:
    std::string_view _name;
    Value Owner::*_member;
};

template <class Owner, class Described>
class PropertyAccessor {
public:
    using DataType = std::decay_t<std::invoke_result_t<decltype(Described::kGetter), const Owner&>>;

    constexpr std::string_view Name() const noexcept { return Described::kName; }
    constexpr Described MemberInfo() const noexcept { return {}; }
    DataType GetValue(const Owner& object) const { return (object.*Described::kGetter)(); }
    void SetValue(Owner& object, DataType value) const { (object.*Described::kSetter)(std::move(value)); }
    /// Lets `fill(value)` change a copy. The setter is called only if that made a difference.
    template <class F>
    void Fill(Owner& object, F fill) const {
        DataType value = GetValue(object);
        fill(value);
        if (!IsHeld(object, value)) SetValue(object, std::move(value));
    }
    std::string ToString() const {
        return "PropertyAccessor for " + std::string(TypeName<Owner>()) + " " + std::string(Name()) + " (" +
               std::string(TypeName<DataType>()) + ")";
    }

private:
    bool IsHeld(const Owner& object, const DataType& value) const {
        if constexpr (requires { value.Equals(value); }) return value.Equals(GetValue(object));   // exact, unlike ==
        else if constexpr (std::equality_comparable<DataType>) return value == GetValue(object);
        else return false;
    }
};

namespace detail {

template <class Owner, class Value>
std::type_identity<Owner> OwnerOf(Value Owner::*);

/// As the class is described.
template <class T, auto Member>
constexpr std::string_view NameOfMember() {
    std::string_view name;
    boost::mp11::mp_for_each<boost::describe::describe_members<T, boost::describe::mod_any_access>>([&](auto known) {
        if constexpr (std::is_same_v<std::remove_cv_t<decltype(known.pointer)>, std::remove_cv_t<decltype(Member)>>)
            if (known.pointer == Member) name = known.name;
    });
    return name;
}

}   // namespace detail

/// Calls `visit(accessor)` for a member in a list of `T`, unless `T` has inherited that list.
template <class T, auto Member, class F>
void VisitOwnMember(F& visit) {
    using M = std::remove_const_t<decltype(Member)>;
    if constexpr (!std::is_member_object_pointer_v<M>) {
        if constexpr (M::template kBelongsTo<T>) visit(PropertyAccessor<T, M>());
    } else if constexpr (std::is_same_v<decltype(detail::OwnerOf(Member)), std::type_identity<T>>) {
        constexpr std::string_view name = detail::NameOfMember<T, Member>();
        static_assert(!name.empty(), "A stored member must stand in BOOST_DESCRIBE_CLASS, too");
        visit(FieldAccessor(name, Member));
    }
}

/// Calls `visit(accessor)` for each stored member: those of the class, then those of its base classes.
template <class T, class F>
void ForEachStored(F&& visit) {
    if constexpr (requires { typename T::StoredMembers; }) {
        [&]<auto... Members>(StoredMember<Members...>) {
            (VisitOwnMember<T, Members>(visit), ...);
        }(typename T::StoredMembers());
    }
    boost::mp11::mp_for_each<boost::describe::describe_bases<T, boost::describe::mod_any_access>>(
        [&](auto base) { ForEachStored<typename decltype(base)::type>(visit); });
}

/// Calls `visit(object)` with the object as what it is, if its class has derived ones. They must be known:
///     using StoredKinds = boost::mp11::mp_list<class Door, class Window>;
template <class T, class F>
void VisitAsRunTimeType(T& object, F visit) {
    if constexpr (std::is_polymorphic_v<T>) {
        if (typeid(object) != typeid(T)) {
            bool isKnown = false;
            if constexpr (requires { typename T::StoredKinds; }) {
                boost::mp11::mp_for_each<boost::mp11::mp_transform<std::type_identity, typename T::StoredKinds>>(
                    [&]<class Kind>(std::type_identity<Kind>) {
                        using Exact = std::conditional_t<std::is_const_v<T>, const Kind, Kind>;
                        if (typeid(object) != typeid(Kind)) return;
                        isKnown = true;
                        visit(dynamic_cast<Exact&>(object));
                    });
            }
            if (isKnown) return;
            throw std::invalid_argument("A class that StoredKinds of " + std::string(TypeName<T>()) +
                                        " does not name cannot be stored; add it there");
        }
    }
    visit(object);
}

/// Tells an object that it has been filled, if it has an `OnDeserialization`.
template <class T>
void NotifyFilled(T& object) {
    if constexpr (requires { object.OnDeserialization(); }) object.OnDeserialization();
}

/// Writes a whole object to a stream of bytes and fills one from it.
template <class T>
class ISerializatorBase {
public:
    virtual ~ISerializatorBase() = default;
    virtual void Serialize(const T& objSrc, std::ostream& stream) = 0;
    /// Returns the object that holds the result.
    virtual T& Deserialize(T& objDest, std::istream& stream) = 0;
};

}   // namespace base
