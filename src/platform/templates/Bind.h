/*
 * Generates, from the descriptions inside classes, the functions that read attributes and elements
 * of templates into members and copy members between objects. ComponentTable::Add registers a
 * class with its MembersOf, a list of one binding per described member. A binding calls ReadText
 * for an attribute, ReadElement for an element and CopyValue for a copy. These choose their way by
 * the member's type at compile time and call each other for nested types. Handles are filled late:
 * ReadText only records them with Filling::Refer, so their object must stay where it is until
 * ResolveReferences has run.
 */
#pragma once
// Makes the bindings of described classes. Costs compile time: include it in the .cpp files that fill a ComponentTable.
#include <array>
#include <boost/describe/enumerators.hpp>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <glm/glm.hpp>
#include <optional>

#include "base/Container.h"
#include "base/Text.h"
#include "platform/templates/Filling.h"

namespace platform {
namespace binding {

template <class T>
concept Described = boost::describe::has_describe_members<T>::value;
template <class T>
concept Parsed = requires(std::string_view text) {
    { T::Parse(text) } -> std::convertible_to<std::optional<T>>;
};
// What converts to std::string_view is kept out, so that text is not taken for a list.
template <class T>
concept List = !std::is_convertible_v<T, std::string_view> && requires(T& list) {
    list.emplace_back();
    list.clear();
};
template <class T>
struct IsHandle : std::false_type {};
template <class T>
struct IsHandle<Handle<T>> : std::true_type {};
// Has no `value` for other types; by that ReadText tells content names from the rest.
template <class T>
struct KindOf {};
template <ContentKind K>
struct KindOf<ContentName<K>> : std::integral_constant<ContentKind, K> {};
// Fits glm vectors, whose length() is static. That of std::string needs an object and does not
// fit.
template <class T>
concept Vector = requires {
    { T::length() } -> std::convertible_to<int>;
    typename T::value_type;
};

// Declared ahead of its body because ReadElement and CopyValue use it, while the bindings it makes
// call both of them.
template <class T>
std::span<const MemberBinding> MembersOf();

/// Names in code are UpperCamel or _lowerCamel; in templates they begin with a small letter.
template <class Member>
std::string_view AuthoredName() {
    // Made once and kept until the program ends, because the bindings hold only a view of it.
    static const std::string name = [] {
        std::string text = Member::name;
        if (text[0] == '_') text.erase(0, 1);
        if (text[0] >= 'A' && text[0] <= 'Z') text[0] = static_cast<char>(text[0] - 'A' + 'a');
        return text;
    }();
    return name;
}

// Compares the text with each enumerator and gathers their names for the error text. Sizes are
// compared first, so an empty text does not get as far as its first letter. Setting the bit 32
// makes "M" (77) equal to "m" (109); the other letters must match exactly.
template <class T>
void ReadEnum(const AuthoredText& text, T& value) {
    std::string names;
    bool found = false;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<T>>([&](auto one) {
        const std::string_view name = one.name;
        names.append(names.empty() ? "" : ", ").append(name);
        // "middle" is as good as "Middle".
        if (name.size() != text.Text.size() || (name[0] | 32) != (text.Text[0] | 32) ||
            name.substr(1) != text.Text.substr(1)) {
            return;
        }
        value = one.value;
        found = true;
    });
    if (!found) Filling::FailExpected(text, "one of " + names);
}

// The order of the branches counts: bool is an arithmetic type too and must be caught before the
// numbers, and a type with its own Parse is read by that even if it would also pass for a vector
// or a list. FailExpected does not return, so an optional is opened only when it holds a value.
template <class T>
void ReadText(Filling& filling, const AuthoredText& text, T& value) {
    if constexpr (requires { KindOf<T>::value; }) {
        value = text.Text;
        // An empty name is allowed and mentions nothing.
        if (!value.empty()) filling.Mention(KindOf<T>::value, text);
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = text.Text;
    } else if constexpr (std::is_same_v<T, bool>) {
        if (text.Text != "true" && text.Text != "false") Filling::FailExpected(text, "true or false");
        value = text.Text == "true";
    } else if constexpr (std::is_enum_v<T>) {
        ReadEnum(text, value);
    } else if constexpr (std::is_arithmetic_v<T>) {
        const auto number = base::ParseNumber<T>(text.Text);
        if (!number) Filling::FailExpected(text, std::is_integral_v<T> ? "a whole number" : "a number");
        value = *number;
    } else if constexpr (Parsed<T>) {
        const std::optional<T> parsed = T::Parse(text.Text);
        if (!parsed) {
            std::string_view expected = "a value of its kind";
            if constexpr (requires { T::kExpected; }) expected = T::kExpected;
            else if (text.Name.find("olour") != std::string::npos)
                expected = "a colour such as \"#FFF3DC\" or one of the palette's names";
            Filling::FailExpected(text, expected);
        }
        value = *parsed;
    } else if constexpr (Vector<T>) {
        std::array<float, T::length()> numbers{};
        const int count = ParseNumbers(text.Text, numbers);
        // ParseNumbers gives 0 for an empty text and -1 for a wrong one, and both fail here. With
        // three components, "2" gives 2, 2, 2.
        if (count != 1 && count != T::length()) {
            Filling::FailExpected(text, "one number or " + std::to_string(T::length()) + " with blanks between them");
        }
        for (int i = 0; i < T::length(); ++i) {
            value[i] = static_cast<typename T::value_type>(numbers[count == 1 ? 0 : static_cast<std::size_t>(i)]);
        }
    } else if constexpr (IsHandle<T>::value) {
        using Target = std::remove_reference_t<decltype(*value)>;
        // Runs in ResolveReferences and writes through the address of `value`. A class name as the
        // answer means that the object lacks such a component; an empty answer means success.
        filling.Refer(text, [&value](SceneObject& object) -> std::string_view {
            if constexpr (std::is_same_v<Target, SceneObject>) {
                value = object;
            } else {
                Target* component = object.Get<Target>();
                if (!component) return base::TypeName<Target>();
                value = component;
            }
            return {};
        });
    } else if constexpr (List<T>) {
        const std::vector<AuthoredText> words = Split(text);
        value.clear();
        value.resize(words.size());   // first, because references keep the addresses of their items
        for (std::size_t i = 0; i < words.size(); ++i) ReadText(filling, words[i], value[i]);
    } else {
        // The condition depends on T, so it stops the build only for types that no branch above
        // takes and that are not described.
        static_assert(Described<T>,
                      "Templates cannot fill this type. Describe it with BOOST_DESCRIBE_CLASS inside it, or give "
                      "it a static `std::optional<T> Parse(std::string_view)`");
        text.Place.Fail("\"" + text.Name + "\" has members of its own; write it as an element");
    }
}

// A described class with its own Parse counts as text here and needs the attribute "value", as a
// number does. In a list each child element is one item, whatever it is called.
template <class T>
void ReadElement(Filling& filling, const Element& element, T& value) {
    if constexpr (Described<T> && !Parsed<T>) {
        filling.ReadMembers(element, MembersOf<T>(), &value);
    } else if constexpr (List<T>) {
        value.clear();
        value.resize(element.Children.size());
        for (std::size_t i = 0; i < element.Children.size(); ++i) ReadElement(filling, element.Children[i], value[i]);
    } else {
        const AuthoredText* text = element.Find("value");
        if (!text) element.Place.Fail("<" + element.Name + "> needs an attribute \"value\"");
        ReadText(filling, *text, value);
    }
}

// Tells at compile time whether a handle lies anywhere in T: in the items of a list or in
// described members, inherited ones included. For such types CopyValue cannot use plain
// assignment, which would leave the copy pointing into the original.
template <class T>
constexpr bool HoldsHandles() {
    if constexpr (IsHandle<T>::value) {
        return true;
    } else if constexpr (List<T>) {
        return HoldsHandles<typename T::value_type>();
    } else if constexpr (Described<T>) {
        bool found = false;
        boost::mp11::mp_for_each<
            boost::describe::describe_members<T, boost::describe::mod_any_access | boost::describe::mod_inherited>>(
            [&](auto member) {
                found = found || HoldsHandles<std::remove_reference_t<decltype(std::declval<T&>().*member.pointer)>>();
            });
        return found;
    } else {
        return false;
    }
}

// If a handle in the original points to B, and B has the counterpart B2, the handle in the copy
// points to B2. A target without a counterpart is kept.
template <class T>
void CopyValue(const Counterparts& counterparts, const T& from, T& to) {
    if constexpr (!HoldsHandles<T>()) {
        to = from;
    } else if constexpr (IsHandle<T>::value) {
        using Target = std::remove_reference_t<decltype(*from)>;
        Target* target = from.Get();
        // Components are paired as Component pointers, so the target is cast to that for the
        // lookup and back to its own class afterwards. Null stays null.
        if constexpr (std::is_same_v<Target, SceneObject>) to = counterparts.Of(target);
        else to = target ? dynamic_cast<Target*>(counterparts.Of(dynamic_cast<Component*>(target))) : nullptr;
    } else if constexpr (List<T>) {
        to.resize(from.size());
        for (std::size_t i = 0; i < from.size(); ++i) CopyValue(counterparts, from[i], to[i]);
    } else {
        // Copies described members only; others keep what `to` already holds.
        for (const MemberBinding& member : MembersOf<T>()) member.Copy(counterparts, &from, &to);
    }
}

template <class T>
std::span<const MemberBinding> MembersOf() {
    // Built at the first call and not changed afterwards, so spans of it stay valid. A class
    // without a description gets an empty list.
    static const std::vector<MemberBinding> members = [] {
        std::vector<MemberBinding> made;
        if constexpr (Described<T>) {
            boost::mp11::mp_for_each<
                boost::describe::describe_members<T, boost::describe::mod_any_access | boost::describe::mod_inherited>>(
                [&](auto member) {
                    using Member = decltype(member);
                    // The member's pointer is part of its type, so the functions capture nothing
                    // and fit plain function pointers. They cast `object` to T without a check:
                    // the caller must pass the address of the T itself.
                    made.push_back({AuthoredName<Member>(),
                                    [](Filling& filling, const AuthoredText& text, void* object) {
                                        ReadText(filling, text, static_cast<T*>(object)->*Member::pointer);
                                    },
                                    [](Filling& filling, const Element& element, void* object) {
                                        ReadElement(filling, element, static_cast<T*>(object)->*Member::pointer);
                                    },
                                    [](const Counterparts& counterparts, const void* from, void* to) {
                                        CopyValue(counterparts, static_cast<const T*>(from)->*Member::pointer,
                                                  static_cast<T*>(to)->*Member::pointer);
                                    }});
                });
        }
        return made;
    }();
    return members;
}

}   // namespace binding

// Making and injecting are separate steps: Make runs the constructor without Inject, which can
// follow later with its own overrides. Self exists because a T may have another address than its
// Component base, and the bindings need that of the T.
template <class T>
void ComponentTable::Add() {
    Add(ComponentType{
        std::string(base::WithoutNamespace(base::TypeName<T>())), typeid(T), binding::MembersOf<T>(),
        [](base::Container& container) -> base::Ref<Component> { return container.MakeWithoutInject<T>(); },
        [](Component& component) -> void* { return &static_cast<T&>(component); },
        [](Component& component, base::Container& container, const base::Overrides& overrides) {
            container.Inject(static_cast<T&>(component), overrides);
        }});
}

}   // namespace platform
