#pragma once
#include <boost/describe/bases.hpp>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/TypeName.h"

namespace base {

/// Which members of a described class its serializers store, private ones too. A class without this list stores none
/// of its own, and each class speaks for its own members only:
///
///     class Vector2i {
///         int X = 0, Y = 0, _length = 0;
///         BOOST_DESCRIBE_CLASS(Vector2i, (), (), (), (X, Y, _length))
///         using StoredMembers = base::StoredMember<&Vector2i::X, &Vector2i::Y>;
///     };
template <auto... Members>
struct StoredMember {
    template <class M>
    static constexpr bool Has(M member) {
        return (IsSame(Members, member) || ...);
    }

private:
    template <class A, class B>
    static constexpr bool IsSame(A a, B b) {
        if constexpr (std::is_same_v<A, B>) return a == b;
        else return false;
    }
};

/// One stored member of a class.
template <class Owner, class Value>
class Accessor {
public:
    using DataType = Value;

    constexpr Accessor(std::string_view name, Value Owner::*member) noexcept : _name(name), _member(member) {}

    constexpr std::string_view Name() const noexcept { return _name; }
    const Value& GetValue(const Owner& object) const noexcept { return object.*_member; }
    Value& Of(Owner& object) const noexcept { return object.*_member; }
    void SetValue(Owner& object, Value value) const { object.*_member = std::move(value); }
    /// "FieldAccessor for Vector2i X (int)"
    std::string ToString() const {
        return "FieldAccessor for " + std::string(TypeName<Owner>()) + " " + std::string(_name) + " (" +
               std::string(TypeName<Value>()) + ")";
    }

private:
    std::string_view _name;
    Value Owner::*_member;
};

namespace detail {

template <class T, class F>
void ForEachStoredOf(F& visit) {
    // A derived class inherits the name of the list; only its own members count for it.
    if constexpr (requires { typename T::StoredMembers; }) {
        boost::mp11::mp_for_each<boost::describe::describe_members<T, boost::describe::mod_any_access>>(
            [&](auto member) {
                if constexpr (T::StoredMembers::Has(decltype(member)::pointer))
                    visit(Accessor(decltype(member)::name, decltype(member)::pointer));
            });
    }
}

}   // namespace detail

/// Calls `visit(accessor)` for each stored member: those of the base classes first, then in the order of description.
template <class T, class F>
void ForEachStored(F&& visit) {
    boost::mp11::mp_for_each<boost::describe::describe_bases<T, boost::describe::mod_any_access>>(
        [&](auto base) { ForEachStored<typename decltype(base)::type>(visit); });
    detail::ForEachStoredOf<T>(visit);
}

/// Where an editor shows a member. Flags.
enum class ShowType : std::uint8_t {
    None = 0,
    ShowInspector = 1,
    ZKCoreSerialization = 2,
    EngineSerialization = 4,
    ZKCoreDBSerialization = 8,
    All = 15
};
constexpr ShowType AddFlag(ShowType type, ShowType flag) {
    return static_cast<ShowType>(static_cast<int>(type) | static_cast<int>(flag));
}
constexpr bool HasFlag(ShowType type, ShowType flag) { return AddFlag(type, flag) == type; }
constexpr bool HasAny(ShowType type, ShowType flag) { return (static_cast<int>(type) & static_cast<int>(flag)) != 0; }

/// How an editor shows a member.
struct ShownInEditor {
    std::string_view FieldName, ToolTip;
    bool ReadOnly = false, StaticArraySize = false;
    ShowType ShowInspectorType = ShowType::ShowInspector;
};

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
