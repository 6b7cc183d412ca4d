#pragma once
// What a header needs to name JSON without paying for it. The work is done by "base/Json.h", in .cpp files.
#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <stdexcept>
#include <string>
#include <string_view>

namespace base {

/// A text that is no JSON or does not fit the type it is read into. The sentence names file, line, record and member:
/// balance/CardDef.json:2: Type BasicAttack: RarityValue: unknown rarity value "Comon"; use one of Common, Rare, ...
class JsonError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class JsonReader;

// A template that calls these can stand in a light header; whoever makes an object of it includes "base/Json.h".
template <class T>
void ReadJsonInto(T& value, std::string_view text, std::string_view source);
template <class T>
T ReadJson(std::string_view text, std::string_view source);
template <class T>
std::string WriteJson(const T& value, int indent = 2);

// The same for what people write, all of content/. What the type does not know is an error here: a misspelt member, a
// kind by its number, a member that stands twice. What the program has saved is read tolerantly: its members come and
// go with the versions.
template <class T>
void ReadAuthoredJsonInto(T& value, std::string_view text, std::string_view source);
template <class T>
T ReadAuthoredJson(std::string_view text, std::string_view source);

/// The classes that may stand where `Base` is declared, each with the name that marks it in the text. A base class
/// offers its table through a function beside it, which the reader and the writer find by themselves:
///     const base::TypeTable<IStatus>& TypesOf(const IStatus*);
template <class Base>
class TypeTable;

/// Specialise it for a type that has a form of its own:
///     static void Read(JsonReader& reader, const Json& node, T& value);
///     static Json Write(const T& value);
template <class T>
struct JsonForm;

}   // namespace base
