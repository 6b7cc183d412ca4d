#pragma once
// More for dictionaries: of one type of value, and of fields without a type, as foreign data brings them. Include it in
// .cpp files.
#include <any>
#include <typeinfo>

#include "base/Collections.h"
#include "base/text/ConvertExtensions.h"
#include "base/text/SettingText.h"
#include "kit/Guid.h"

namespace base {

/// Fields by name. A value may be a number, a flag, a text, a moment, a `Guid`, a list or further fields; an empty one
/// counts as missing.
using AnyFields = ZKDictionary<std::string, std::any>;
using AnyList = ZKList<std::any>;

/// A field is missing or of another kind.
class FieldError : public std::bad_cast {
public:
    const char* what() const noexcept override { return "something wrong"; }
};

class IDictionaryExtensions {
public:
    /// Ends with an error at a key that is there already; those before it stay.
    template <class Dictionary, class Range>
    static void AddRange(Dictionary& dictionary, const Range& range) {
        for (const auto& [key, value] : range) dictionary.Add(key, value);
    }
    /// Raises `std::out_of_range` with the key as its text.
    template <class TKey, class TValue>
    static const TValue& GetValue(const ZKDictionary<TKey, TValue>& dictionary, const std::type_identity_t<TKey>& key) {
        if (const TValue* value = dictionary.Find(key)) return *value;
        if constexpr (std::is_arithmetic_v<TKey>) throw std::out_of_range(std::to_string(key));
        else throw std::out_of_range(std::string(key));
    }
    template <class Dictionary, class Action>
    static void ForEach(Dictionary& dictionary, Action action) {
        for (auto& [key, value] : dictionary) action(key, value);
    }
    /// The first for which `condFunc(key, value)` is true; a default one if there is none.
    template <class TKey, class TValue, class Condition>
    static TKey FindKey(const ZKDictionary<TKey, TValue>& dictionary, Condition condFunc) {
        for (const auto& [key, value] : dictionary)
            if (condFunc(key, value)) return key;
        return TKey();
    }
    template <class TKey, class TValue, class Condition>
    static TValue FindValue(const ZKDictionary<TKey, TValue>& dictionary, Condition condFunc) {
        for (const auto& [key, value] : dictionary)
            if (condFunc(key, value)) return value;
        return TValue();
    }

    /// A field as a T, converted if its value allows it:
    ///
    ///     AnyList, AnyFields, std::string, Guid   must be one
    ///     Bytes                                   a text in Base64
    ///     bool                                    a number, "true" or "false"
    ///     32 or 64 bits, with a sign or without   a number, whose fraction is dropped, or the text of a whole number
    ///     float, double                           a number or its text
    ///     DateTime                                one, or its text: "2024-07-01", "07/01/2024 10:00:00" or ISO 8601
    ///     TimeSpan                                its text, or a whole number of days
    ///     an enumeration                          a text with names or a number
    ///
    /// Raises a `FieldError`; text that is no Base64 or names no such value raises `std::invalid_argument`.
    template <class T>
    static T Get(const AnyFields& fields, const std::string& name) {
        T value{};
        if (!GetTry(fields, name, value)) throw FieldError();
        return value;
    }
    /// False, and a default value, in place of a `FieldError`.
    template <class T>
    static bool GetTry(const AnyFields& fields, const std::string& name, T& value) {
        value = T();
        const std::any* field = fields.Find(name);
        if (!field || !field->has_value()) return false;
        if constexpr (std::is_enum_v<T>) {
            const auto* text = std::any_cast<std::string>(field);
            if (!text) return false;
            const auto parsed = ParseEnum<T>(*text, LetterCase::Exact);
            if (!parsed) throw std::invalid_argument("\"" + *text + "\" in " + name + " names no value");
            value = *parsed;
            return true;
        } else {
            return Convert(*field, value);
        }
    }

private:
    static bool Convert(const std::any& field, AnyList& value);
    static bool Convert(const std::any& field, AnyFields& value);
    static bool Convert(const std::any& field, std::string& value);
    static bool Convert(const std::any& field, Guid& value);
    static bool Convert(const std::any& field, Bytes& value);
    static bool Convert(const std::any& field, bool& value);
    static bool Convert(const std::any& field, std::int32_t& value);
    static bool Convert(const std::any& field, std::uint32_t& value);
    static bool Convert(const std::any& field, std::int64_t& value);
    static bool Convert(const std::any& field, std::uint64_t& value);
    static bool Convert(const std::any& field, double& value);
    static bool Convert(const std::any& field, float& value);
    static bool Convert(const std::any& field, DateTime& value);
    static bool Convert(const std::any& field, TimeSpan& value);
};

}   // namespace base
