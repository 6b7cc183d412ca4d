/*
 * Turns a parsed document into C++ values and back, choosing the form at compile time from the
 * type of the value. ReadJsonInto and ReadAuthoredJsonInto set up a JsonReader; its Read takes one
 * branch per type and comes back to itself through ReadMember and ReadItem, so the path grows and
 * shrinks with the descent. Writing keeps no such state: ToJson has matching branches and builds
 * the document from the inside out. Pointers go through a TypeTable in both directions where the
 * class offers one. A change to the form of a type has to be made in Read and ToJson together, or
 * written text no longer reads back.
 */
#pragma once
// Reads and writes described types as JSON. Costs seconds of compile time: include it in .cpp files only; headers take
// "base/JsonFwd.h".
//
//   a described struct   an object, members by name. Missing ones keep their default; unknown ones are ignored in
//                        saved text and refused in authored text (ReadAuthoredJson)
//   an enumeration       its number; read from a number or a name, in authored text from a name only. As the key of a
//                        map, its name
//   a map                an object in the map's own order
//   a vector, list ...   a list; of pairs too
//   a pair               {"Item1": ..., "Item2": ...}
//   an optional          null or the value
//   a date-time          ISO 8601 text
//   a pointer            the object, with "$type" where its class is not the declared one (see TypeTable)
#include <boost/describe/enumerators.hpp>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <cstdint>
#include <limits>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "base/Clock.h"
#include "base/ContentName.h"
#include "base/JsonFwd.h"
#include "base/Object.h"
#include "base/Text.h"
#include "base/TypeName.h"

namespace base {

using Json = nlohmann::ordered_json;

/// `source` is the name of the file, for errors.
template <class T>
T ReadJson(std::string_view text, std::string_view source) {
    // The braces give numbers and pointers a zero to start from, because members that the text
    // leaves out are not touched afterwards.
    T value{};
    ReadJsonInto(value, text, source);
    return value;
}
// Stands ahead of its body because WriteJson and TypeTable::Add call it further up.
template <class T>
Json ToJson(const T& value);
/// The text of a document, indented by `indent` blanks; in one line if it is negative.
std::string TextOf(const Json& document, int indent = 2);
// The default for `indent` stands at the declaration in JsonFwd.h; C++ does not allow it to be
// repeated here.
template <class T>
std::string WriteJson(const T& value, int indent) {
    return TextOf(ToJson(value), indent);
}

/// A parsed text, and the way down to what is being read, so that an error can say where it is.
class JsonReader {
public:
    // Saved is the tolerant default. Authored changes two branches of Read: enumerations refuse
    // numbers, and described structs have their member names checked.
    enum class Origin { Saved, Authored };
    JsonReader(std::string_view text, std::string_view source, Origin origin = Origin::Saved);

    // The nodes that Read hands down are references into this document, so the reader must live
    // until the reading is done.
    const Json& Root() const noexcept { return _root; }
    bool IsAuthored() const noexcept { return _origin == Origin::Authored; }
    /// Raises an error if an authored object has a member beside those.
    void CheckMembers(const Json& object, const std::vector<std::string_view>& known);
    /// Tells the content check, if it is listening.
    void Note(ContentKind kind, const std::string& name) const;
    template <class T>
    void Read(const Json& node, T& value);
    /// The member or item one step down.
    template <class T>
    void ReadMember(std::string_view name, const Json& node, T& value) {
        _path.push_back({name, 0});
        Read(node, value);
        // Not reached when Read throws. Fail needs the steps still standing to tell the place, and
        // they stay there afterwards, so a reader is finished after its first error.
        _path.pop_back();
    }
    template <class T>
    void ReadItem(std::size_t index, const Json& node, T& value) {
        _path.push_back({{}, index});
        Read(node, value);
        _path.pop_back();
    }

    /// Raises a JsonError at the place that is being read.
    [[noreturn]] void Fail(const std::string& problem) const;
    [[noreturn]] void FailExpected(std::string_view expected, const Json& found) const;

private:
    // One step of the way from the root. The name is only borrowed: from the description of a
    // class, or from a key of the document while its value is being read.
    struct Step {
        std::string_view Name;   // empty: an item of a list
        std::size_t Index;
    };
    int LineOfPath() const;

    // Views, not copies: the text and the name of the source must outlive the reader.
    std::string_view _text, _source;
    Origin _origin;
    Json _root;
    std::vector<Step> _path;
};

// Maps names to classes for reading and classes to names for writing. Each entry keeps two plain
// functions that know the concrete class, so that code which knows only `Base` can make, fill and
// write it.
template <class Base>
class TypeTable {
public:
    /// Objects with an identity are held by Ref, all others alone.
    using Holder = std::conditional_t<std::is_base_of_v<Object, Base>, Ref<Base>, std::unique_ptr<Base>>;
    struct Entry {
        std::string Name;
        const std::type_info* Type;
        Holder (*Read)(JsonReader& reader, const Json& node);
        Json (*Write)(const Base& value);
    };

    // Works on a temporary only, so tables are built in one chain such as
    // `TypeTable<Base>().Add<A>("A").Add<B>("B")` and a finished, named one cannot grow by
    // accident. The result refers to that same temporary: move it into a variable or return it by
    // value, do not bind a reference to it.
    template <class T>
    TypeTable&& Add(std::string name) && {
        _entries.push_back({std::move(name), &typeid(T),
                            [](JsonReader& reader, const Json& node) -> Holder {
                                if constexpr (std::is_base_of_v<Object, Base>) {
                                    // Held by a Ref before it is filled, so the object has an
                                    // owner while its members are read and also when reading
                                    // throws.
                                    Ref<T> made = New<T>();
                                    reader.Read(node, *made);
                                    return made;
                                } else {
                                    auto made = std::make_unique<T>();
                                    reader.Read(node, *made);
                                    return made;
                                }
                            },
                            [](const Base& value) { return ToJson(dynamic_cast<const T&>(value)); }});
        return std::move(*this);
    }

    // The first entry wins if a name was added twice. The pointer leads into the table and is good
    // for as long as the table lives.
    const Entry* Find(std::string_view name) const noexcept {
        for (const Entry& entry : _entries) {
            if (entry.Name == name) return &entry;
        }
        return nullptr;
    }
    // Compares the exact class. An object of a class derived from a listed one is not found and
    // needs an entry of its own.
    const Entry* Find(const std::type_info& type) const noexcept {
        for (const Entry& entry : _entries) {
            if (*entry.Type == type) return &entry;
        }
        return nullptr;
    }

private:
    std::vector<Entry> _entries;
};

namespace detail {

struct EnumName {
    std::string_view Name;
    std::int64_t Value;
};
// Lists the enumerators in the order of their description, with each value widened to 64 bits so
// that the functions below need no template.
template <class T>
std::vector<EnumName> EnumNames() {
    static_assert(boost::describe::has_describe_enumerators<T>::value,
                  "The names of this enumeration are not known here: include the header that describes it");
    std::vector<EnumName> names;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<T>>([&](auto d) {
        names.push_back({d.name, static_cast<std::int64_t>(d.value)});
    });
    return names;
}
std::int64_t ReadEnumName(const JsonReader& reader, std::string_view text, const std::vector<EnumName>& names,
                          std::string_view typeName);
[[noreturn]] void RefuseNumber(const JsonReader& reader, std::int64_t value, const std::vector<EnumName>& names);
std::string WriteEnumName(std::int64_t value, const std::vector<EnumName>& names);
// The callers cast the result to their own type without another check, so it has to lie within the
// bounds they pass: -128 to 127 for a std::int8_t.
std::int64_t ReadInteger(const JsonReader& reader, const Json& node, std::int64_t lowest, std::int64_t highest);
double ReadReal(const JsonReader& reader, const Json& node);
Json WriteReal(double value);

// JsonForm has no general body, so this holds only where a specialisation offers Write. The
// specialisation must be visible before T is first read or written, and it needs Read as well as
// soon as T is read.
template <class T>
concept HasForm = requires(const T& value) { JsonForm<T>::Write(value); };
// Asks for emplace_back, which std::string and std::array lack; both have branches of their own.
template <class T>
concept List = requires(T& list, const T& constant) {
    list.emplace_back();
    list.clear();
    constant.begin();
};
// A vector of pairs also has `begin()->second`. Excluding lists first keeps it a list of Item1 and
// Item2 objects.
template <class T>
concept Map = !List<T> && requires(const T& map) { map.begin()->second; };
template <class T>
struct IsPointer : std::false_type {};
template <class T>
struct IsPointer<Ref<T>> : std::true_type {};
template <class T>
struct IsPointer<std::unique_ptr<T>> : std::true_type {};
template <class T>
struct IsPointer<std::shared_ptr<T>> : std::true_type {};
template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};
template <class T>
struct IsContentName : std::false_type {};
template <ContentKind K>
struct IsContentName<ContentName<K>> : std::true_type {
    static constexpr ContentKind kKind = K;
};
template <class T>
struct IsPair : std::false_type {};
template <class A, class B>
struct IsPair<std::pair<A, B>> : std::true_type {};
template <class T>
concept Described = boost::describe::has_describe_members<T>::value;
// Takes in the public members of described base classes too. Private and protected ones are
// neither read nor written.
template <class T>
using MembersOf = boost::describe::describe_members<T, boost::describe::mod_public | boost::describe::mod_inherited>;
template <class T>
const std::vector<std::string_view>& MemberNames() {
    // Built once per type and kept to the end of the program, so the reference that is returned
    // stays good.
    static const std::vector<std::string_view> names = [] {
        std::vector<std::string_view> made;
        boost::mp11::mp_for_each<MembersOf<T>>([&](auto member) { made.push_back(member.name); });
        return made;
    }();
    return names;
}
// False for every T, but it depends on T: the static_assert in Read fires only when a type really
// ends in that last branch.
template <class T>
constexpr bool kUnknown = false;

// True where a function TypesOf accepts a pointer to T. It is found through the namespace of the
// class, so it must be declared there, beside the class.
template <class T>
concept HasTypes = requires(const T* object) { TypesOf(object); };

// Keys of an object are always text, so a number has to be parsed: "12" becomes 12. Fail does not
// return, which is why no value follows it.
template <class Key>
Key ReadKey(const JsonReader& reader, const std::string& text) {
    if constexpr (std::is_enum_v<Key>) {
        return static_cast<Key>(ReadEnumName(reader, text, EnumNames<Key>(), TypeName<Key>()));
    } else if constexpr (std::is_integral_v<Key>) {
        if (const auto number = ParseNumber<Key>(text)) return *number;
        reader.Fail("the key \"" + text + "\" must be a whole number");
    } else {
        return Key(text);
    }
}
// The counterpart of ReadKey, and its text must be one that ReadKey takes back: 12 becomes "12",
// an enumerator its name.
template <class Key>
std::string WriteKey(const Key& key) {
    if constexpr (std::is_enum_v<Key>) return WriteEnumName(static_cast<std::int64_t>(key), EnumNames<Key>());
    else if constexpr (std::is_integral_v<Key>) return NumberText(static_cast<std::int64_t>(key));
    else return std::string(key);
}

template <class T>
void ReadMap(JsonReader& reader, const Json& node, T& map) {
    using Key = std::remove_const_t<typename T::value_type::first_type>;
    if (!node.is_object()) reader.FailExpected("an object", node);
    // Starts from an empty map, so default entries do not mix with those of the text. They survive
    // only where the whole member is missing.
    map = T();
    for (const auto& item : node.items()) {
        // The marker of a class is no entry, and where the keys are numbers or enumerators it
        // could not be read as one.
        if (item.key() == "$type") continue;
        typename T::value_type::second_type value{};
        reader.ReadMember(item.key(), item.value(), value);
        // Maps with a Set of their own are filled through it; the others take insert_or_assign,
        // where a later entry with an equal key replaces the earlier one.
        if constexpr (requires { map.Set(ReadKey<Key>(reader, item.key()), std::move(value)); }) {
            map.Set(ReadKey<Key>(reader, item.key()), std::move(value));
        } else {
            map.insert_or_assign(ReadKey<Key>(reader, item.key()), std::move(value));
        }
    }
}

template <class T>
void ReadList(JsonReader& reader, const Json& node, T& list) {
    // A list that once stood behind an interface was written as an object around its items.
    const Json& items = node.is_object() && node.contains("$values") ? node["$values"] : node;
    if (!items.is_array()) reader.FailExpected("a list", items);
    // Replaces a default list and does not append to it: a default of {1, 2} read from [3] becomes
    // {3}.
    list.clear();
    for (std::size_t i = 0; i < items.size(); ++i) {
        typename T::value_type item{};
        reader.ReadItem(i, items[i], item);
        list.push_back(std::move(item));
    }
}

// Makes a new object for anything but null. What the pointer held before is replaced, so missing
// members get the defaults of the class and not the old values.
template <class Pointer>
void ReadPointer(JsonReader& reader, const Json& node, Pointer& pointer) {
    using T = std::remove_reference_t<decltype(*pointer)>;
    if (node.is_null()) {
        pointer = nullptr;
        return;
    }
    if constexpr (HasTypes<T>) {
        if (const auto marked = node.find("$type"); node.is_object() && marked != node.end()) {
            // A marker that is no text is dumped as it stands, so that the error below can show
            // it: 5 appears as "5".
            const std::string name = marked->is_string() ? marked->template get<std::string>() : marked->dump();
            const auto* entry = TypesOf(static_cast<const T*>(nullptr)).Find(std::string_view(name));
            if (!entry) reader.Fail("unknown \"$type\" \"" + name + "\"");
            // The entry gets the same node, marker included, and adds no step to the path.
            pointer = entry->Read(reader, node);
            return;
        }
    }
    // Without a marker the declared class itself is made, which is impossible for an abstract one.
    if constexpr (std::is_abstract_v<T>) {
        reader.Fail("needs a \"$type\" that says which kind it is");
    } else {
        if constexpr (std::is_base_of_v<Object, T>) pointer = New<T>();
        else pointer = std::make_unique<T>();
        reader.Read(node, *pointer);
    }
}

template <class T>
Json WritePointed(const T& object) {
    if constexpr (HasTypes<T>) {
        // The marker is left out where the object is exactly of the declared class, since
        // ReadPointer makes that class when it finds none.
        if (typeid(object) != typeid(T)) {
            const auto* entry = TypesOf(&object).Find(typeid(object));
            if (!entry) {
                throw JsonError("a class that is missing in the type table of " + std::string(TypeName<T>()) +
                                " cannot be written; add it there");
            }
            // The marker goes in first and the members follow, because an ordered document keeps
            // the order of insertion. The entry must write an object, as update accepts nothing
            // else.
            Json marked = {{"$type", entry->Name}};
            marked.update(entry->Write(object));
            return marked;
        }
    }
    if constexpr (std::is_abstract_v<T>)
        throw JsonError(std::string(TypeName<T>()) + " needs a type table to be written");
    else return ToJson(object);
}

}   // namespace detail

// The order of the branches matters. JsonForm goes first and overrides everything; bool stands
// before the integers, which would take it too; a content name, being a string underneath, and a
// pair are caught before the general forms; a described class is read by its members even if it
// can be iterated like a list.
template <class T>
void JsonReader::Read(const Json& node, T& value) {
    if constexpr (detail::HasForm<T>) {
        JsonForm<T>::Read(*this, node, value);
    } else if constexpr (std::is_same_v<T, Json>) {
        value = node;
    } else if constexpr (std::is_same_v<T, bool>) {
        if (!node.is_boolean()) FailExpected("true or false", node);
        value = node.get<bool>();
    } else if constexpr (std::is_enum_v<T>) {
        using Number = std::underlying_type_t<T>;
        if (node.is_string()) {
            value = static_cast<T>(
                detail::ReadEnumName(*this, node.get_ref<const std::string&>(), detail::EnumNames<T>(), TypeName<T>()));
        } else {
            // The number is read in authored text as well, because RefuseNumber is given it for
            // the error.
            value = static_cast<T>(detail::ReadInteger(*this, node, std::numeric_limits<Number>::lowest(),
                                                       std::numeric_limits<Number>::max()));
            if (IsAuthored()) detail::RefuseNumber(*this, static_cast<std::int64_t>(value), detail::EnumNames<T>());
        }
    } else if constexpr (std::is_integral_v<T>) {
        // The bounds travel as std::int64_t. The largest unsigned 64-bit number would arrive there
        // as -1 and leave an empty range.
        static_assert(std::is_signed_v<T> || sizeof(T) < 8, "store 64 bits as a signed number");
        value = static_cast<T>(
            detail::ReadInteger(*this, node, std::numeric_limits<T>::lowest(), std::numeric_limits<T>::max()));
    } else if constexpr (std::is_floating_point_v<T>) {
        value = static_cast<T>(detail::ReadReal(*this, node));
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (node.is_null()) value.clear();
        else if (node.is_string()) value = node.get_ref<const std::string&>();
        else FailExpected("a text", node);
    } else if constexpr (detail::IsContentName<T>::value) {
        Read(node, static_cast<std::string&>(value));
        // Comes after the text is read, since it passes the name on. A null counts as an empty
        // name and is noted too.
        Note(detail::IsContentName<T>::kKind, value);
    } else if constexpr (std::is_same_v<T, DateTime>) {
        // Anything but a text, and a text that ParseIso does not take, end in the same error.
        const auto moment = node.is_string() ? ParseIso(node.get_ref<const std::string&>()) : std::nullopt;
        if (!moment) FailExpected("a date and time such as \"2024-05-31T18:30:00\"", node);
        value = *moment;
    } else if constexpr (detail::IsOptional<T>::value) {
        if (node.is_null()) value.reset();
        else Read(node, value.emplace());
    } else if constexpr (detail::IsPointer<T>::value) {
        detail::ReadPointer(*this, node, value);
    } else if constexpr (detail::IsPair<T>::value) {
        if (!node.is_object() || !node.contains("Item1") || !node.contains("Item2")) {
            FailExpected("an object with Item1 and Item2", node);
        }
        ReadMember("Item1", node["Item1"], value.first);
        ReadMember("Item2", node["Item2"], value.second);
    } else if constexpr (detail::Described<T>) {
        // A null leaves the struct as it is, defaults included, whereas it empties a text, list or
        // map.
        if (node.is_null()) return;
        if (!node.is_object()) FailExpected("an object", node);
        if (IsAuthored()) CheckMembers(node, detail::MemberNames<T>());
        boost::mp11::mp_for_each<detail::MembersOf<T>>([&](auto member) {
            // Goes by the description and not by the text, so the order of members in the file
            // does not matter, and the first error is that of the member described first.
            if (const auto found = node.find(member.name); found != node.end()) {
                ReadMember(member.name, *found, value.*member.pointer);
            }
        });
    } else if constexpr (detail::Map<T>) {
        if (node.is_null()) value = T();
        else detail::ReadMap(*this, node, value);
    } else if constexpr (detail::List<T>) {
        if (node.is_null()) value.clear();
        else detail::ReadList(*this, node, value);
    } else if constexpr (requires { std::tuple_size<T>::value; }) {
        // An array of fixed size takes neither fewer nor more items: three places refuse [1, 2].
        if (!node.is_array() || node.size() != value.size()) {
            FailExpected("a list of " + std::to_string(value.size()), node);
        }
        for (std::size_t i = 0; i < value.size(); ++i) ReadItem(i, node[i], value[i]);
    } else {
        static_assert(detail::kUnknown<T>,
                      "Nobody describes this type. Write BOOST_DESCRIBE_CLASS(Name, (Bases), (Members), (), ()) "
                      "inside it (BOOST_DESCRIBE_STRUCT works only behind it), or specialise JsonForm");
    }
}

template <class T>
void ReadJsonInto(T& value, std::string_view text, std::string_view source) {
    // Reads straight into `value`. After an error it keeps the members that were read until then,
    // so a caller who goes on must not take it for unchanged.
    JsonReader reader(text, source);
    reader.Read(reader.Root(), value);
}
template <class T>
void ReadAuthoredJsonInto(T& value, std::string_view text, std::string_view source) {
    JsonReader reader(text, source, JsonReader::Origin::Authored);
    reader.Read(reader.Root(), value);
}
template <class T>
T ReadAuthoredJson(std::string_view text, std::string_view source) {
    T value{};
    ReadAuthoredJsonInto(value, text, source);
    return value;
}

template <class T>
Json ToJson(const T& value) {
    if constexpr (detail::HasForm<T>) {
        return JsonForm<T>::Write(value);
    } else if constexpr (std::is_same_v<T, Json> || std::is_same_v<T, bool> || std::is_same_v<T, std::string> ||
                         std::is_integral_v<T>) {
        return Json(value);
    } else if constexpr (detail::IsContentName<T>::value) {
        return Json(static_cast<const std::string&>(value));
    } else if constexpr (std::is_enum_v<T>) {
        // Written by number, which only the tolerant reading accepts; output of WriteJson with
        // enumerations in it does not pass as authored text.
        return Json(static_cast<std::int64_t>(value));
    } else if constexpr (std::is_same_v<T, float>) {
        // The shortest text that reads back as the same float: 0.1 and not 0.10000000149011612.
        return detail::WriteReal(std::isfinite(value) ? *ParseNumber<double>(NumberText(value)) : double{value});
    } else if constexpr (std::is_floating_point_v<T>) {
        return detail::WriteReal(value);
    } else if constexpr (std::is_same_v<T, DateTime>) {
        return Json(FormatIso(value));
    } else if constexpr (detail::IsOptional<T>::value) {
        return value ? ToJson(*value) : Json();
    } else if constexpr (detail::IsPointer<T>::value) {
        return value ? detail::WritePointed(*value) : Json();
    } else if constexpr (detail::IsPair<T>::value) {
        return Json{{"Item1", ToJson(value.first)}, {"Item2", ToJson(value.second)}};
    } else if constexpr (detail::Described<T>) {
        // Begins as an object so that a struct without members gives {} and not null. Members at
        // their default are written too.
        Json object = Json::object();
        boost::mp11::mp_for_each<detail::MembersOf<T>>(
            [&](auto member) { object[member.name] = ToJson(value.*member.pointer); });
        return object;
    } else if constexpr (detail::Map<T>) {
        Json object = Json::object();
        for (const auto& [key, item] : value) object[detail::WriteKey(key)] = ToJson(item);
        return object;
    } else {
        // An empty list is written as [], not null. Arrays of fixed size come here as well.
        Json list = Json::array();
        for (const auto& item : value) list.push_back(ToJson(item));
        return list;
    }
}

}   // namespace base
