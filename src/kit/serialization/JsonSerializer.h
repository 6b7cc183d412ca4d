#pragma once
// Objects as JSON by their stored members. It builds on "base/Json.h" and differs from it in what a text holds: stored
// members only, private ones too; enumerations by name; a record with a database table by its columns' members. Nothing
// names a class: what is filled must be of the class that was written. Include it in .cpp files.
#include <istream>
#include <ostream>

#include "base/Json.h"
#include "base/serialization/BinaryForms.h"
#include "base/text/IPAddressUtils.h"
#include "kit/serialization/DatabaseMarks.h"
#include "kit/serialization/Streams.h"

namespace base {

enum class JsonSettingsType : std::int32_t {
    Default,        // a moment is the number of its ticks in UTC; one that may be absent is a text all the same
    PreserveDate,   // a moment is a text that keeps its time zone
};

/// A value with the settings by which `base::ToJson` and `JsonReader::Read` deal with it.
template <class T>
struct StoredJson {
    T& Value;
    JsonSettingsType Settings = JsonSettingsType::Default;
};
template <class T>
struct JsonForm<StoredJson<T>> {
    static void Read(JsonReader& reader, const Json& node, StoredJson<T>& stored);
    static Json Write(const StoredJson<T>& stored);
};

/// Marks a converter for tools. The program itself does not read it.
struct DefaultJsonConverterAttribute {};

class JsonSerializer {
public:
    template <class T>
    static std::string ToJson(const T& source, JsonSettingsType settingsType = JsonSettingsType::Default) {
        return TextOf(base::ToJson(StoredJson<const T>{source, Checked(settingsType)}));
    }
    template <class T>
    static T FromJson(std::string_view jsonString, JsonSettingsType settingsType = JsonSettingsType::Default) {
        T value{};
        Populate(value, jsonString, settingsType);
        return value;
    }
    /// Fills the object. Lists, dictionaries and records with a `DBTable` lose what they held; other records keep the
    /// members that the text does not have.
    template <class T>
    static T& Populate(T& target, std::string_view jsonString,
                       JsonSettingsType settingsType = JsonSettingsType::Default) {
        StoredJson<T> stored{target, Checked(settingsType)};
        ReadJsonInto(stored, jsonString, TypeName<T>());
        return target;
    }

    /// A mark, and the member that bears it.
    struct PropertyAttribute {
        DBFieldAttribute Attribute;
        std::string_view Property;
    };
    /// None for a type without a table.
    template <class T>
    static const std::vector<PropertyAttribute>& GetTableDescProperties() {
        static const std::vector<PropertyAttribute> found = [] {
            std::vector<PropertyAttribute> listed;
            if constexpr (IsTableDesc<T>) {
                ForEachDBField<T>([&](const auto& member, const DBFieldAttribute& attribute) {
                    listed.push_back({attribute, member.Name()});
                });
            }
            return listed;
        }();
        return found;
    }

    /// In UTF-8 and without a mark in front. It reads to the end of the stream, and leaves the stream open.
    template <class T>
    class JsonStreamSerializer final : public ISerializatorBase<T> {
    public:
        void Serialize(const T& source, std::ostream& stream) override {
            WriteBytes(stream, ToBytesFromUTF8(ToJson(source)));
        }
        T& Deserialize(T& target, std::istream& stream) override {
            return Populate(target, ToUTF8String(ReadToEnd(stream)));
        }
    };

private:
    static JsonSettingsType Checked(JsonSettingsType settingsType);
};

namespace detail {

Json WriteMoment(StampedTime moment, JsonSettingsType settings);
StampedTime ReadMoment(const JsonReader& reader, const Json& node, JsonSettingsType settings);
IPAddress ReadAddress(const JsonReader& reader, const Json& node);
/// As a text, which keeps all digits: "-12.50".
Json WriteDecimal(Decimal value);
Decimal ReadDecimal(const JsonReader& reader, const Json& node);

/// What "base/Json.h" writes in the same way.
template <class T>
concept AsElsewhere = HasForm<T> || std::is_arithmetic_v<T> || std::same_as<T, std::string> || std::same_as<T, Json> ||
                      IsContentName<T>::value;

template <class T>
JsonSettingsType SettingsWithin(JsonSettingsType settings) {
    const bool isMoment = std::same_as<T, std::optional<StampedTime>> || std::same_as<T, std::optional<DateTime>>;
    return isMoment ? JsonSettingsType::PreserveDate : settings;
}

template <class T, class F>
void ForEachJsonMember(F visit) {
    if constexpr (IsTableDesc<T>)
        ForEachDBField<T>([&](const auto& member, const DBFieldAttribute&) { visit(member); });
    else ForEachStored<T>(visit);
}

}   // namespace detail

template <class Given>
Json JsonForm<StoredJson<Given>>::Write(const StoredJson<Given>& stored) {
    using T = std::remove_const_t<Given>;
    const T& value = stored.Value;
    const auto write = [&]<class Item>(const Item& item) {
        return base::ToJson(StoredJson<const Item>{item, detail::SettingsWithin<T>(stored.Settings)});
    };
    if constexpr (detail::AsElsewhere<T>) {
        return base::ToJson(value);
    } else if constexpr (std::is_enum_v<T>) {
        return Json(detail::WriteEnumName(static_cast<std::int64_t>(value), detail::EnumNames<T>()));
    } else if constexpr (std::same_as<T, StampedTime>) {
        return detail::WriteMoment(value, stored.Settings);
    } else if constexpr (std::same_as<T, DateTime>) {
        return detail::WriteMoment({value, DateTimeKind::Local}, stored.Settings);
    } else if constexpr (std::same_as<T, IPAddress>) {
        return Json(value.ToText());
    } else if constexpr (std::same_as<T, Decimal>) {
        return detail::WriteDecimal(value);
    } else if constexpr (detail::IsOptional<T>::value) {
        return value ? write(*value) : Json();
    } else if constexpr (detail::IsPointer<T>::value) {
        Json object;
        if (value) VisitAsRunTimeType(std::as_const(*value), [&](const auto& exact) { object = write(exact); });
        return object;
    } else if constexpr (detail::Map<T>) {
        Json object = Json::object();
        for (const auto& [key, item] : value) object[detail::WriteKey(key)] = write(item);
        return object;
    } else if constexpr (detail::List<T>) {
        Json list = Json::array();
        for (const auto& item : value) list.push_back(write(item));
        return list;
    } else {
        static_assert(detail::Described<T>,
                      "Describe this class with BOOST_DESCRIBE_CLASS, and name its StoredMembers");
        Json object = Json::object();
        detail::ForEachJsonMember<T>(
            [&](const auto& member) { object[std::string(member.Name())] = write(member.GetValue(value)); });
        return object;
    }
}

template <class T>
void JsonForm<StoredJson<T>>::Read(JsonReader& reader, const Json& node, StoredJson<T>& stored) {
    T& value = stored.Value;
    const auto as = [&]<class Item>(Item& item) {
        return StoredJson<Item>{item, detail::SettingsWithin<T>(stored.Settings)};
    };
    if constexpr (detail::AsElsewhere<T> || std::is_enum_v<T>) {
        reader.Read(node, value);
    } else if constexpr (std::same_as<T, StampedTime>) {
        value = detail::ReadMoment(reader, node, stored.Settings);
    } else if constexpr (std::same_as<T, DateTime>) {
        const StampedTime moment = detail::ReadMoment(reader, node, stored.Settings);
        // "Never" is so in every time zone.
        value = moment.Kind == DateTimeKind::Utc && moment.Time != DateTime{} ? ToLocal(moment.Time) : moment.Time;
    } else if constexpr (std::same_as<T, IPAddress>) {
        value = detail::ReadAddress(reader, node);
    } else if constexpr (std::same_as<T, Decimal>) {
        value = detail::ReadDecimal(reader, node);
    } else if constexpr (detail::IsOptional<T>::value || detail::IsPointer<T>::value) {
        using Held = std::remove_reference_t<decltype(*value)>;
        if (node.is_null()) {
            value = T();
            return;
        }
        if (!value) {
            if constexpr (detail::IsOptional<T>::value) value.emplace();
            else if constexpr (std::is_abstract_v<Held>) reader.Fail("can only fill an object that is there");
            else if constexpr (std::is_base_of_v<Object, Held>) value = New<Held>();
            else value = T(new Held());
        }
        VisitAsRunTimeType(*value, [&](auto& exact) {
            auto held = as(exact);
            reader.Read(node, held);
        });
    } else if constexpr (detail::Map<T>) {
        if (!node.is_object()) reader.FailExpected("an object", node);
        value = T();
        for (const auto& item : node.items()) {
            typename T::value_type::second_type read{};
            auto into = as(read);
            reader.ReadMember(item.key(), item.value(), into);
            auto key = detail::ReadKey<std::remove_const_t<typename T::value_type::first_type>>(reader, item.key());
            if constexpr (requires { value.Set(std::move(key), std::move(read)); }) {
                value.Set(std::move(key), std::move(read));
            } else {
                value.insert_or_assign(std::move(key), std::move(read));
            }
        }
        NotifyFilled(value);
    } else if constexpr (detail::List<T>) {
        if (!node.is_array()) reader.FailExpected("a list", node);
        value.clear();
        for (std::size_t i = 0; i < node.size(); ++i) {
            typename T::value_type item{};
            auto into = as(item);
            reader.ReadItem(i, node[i], into);
            value.push_back(std::move(item));
        }
        NotifyFilled(value);
    } else {
        if (!node.is_object()) reader.FailExpected("an object", node);
        if constexpr (IsTableDesc<T>) value = T();   // a row is read anew
        detail::ForEachJsonMember<T>([&](const auto& member) {
            const auto found = node.find(member.Name());
            if (found == node.end()) return;
            bool isRead = false;
            try {
                member.Fill(value, [&](auto& held) {
                    auto into = as(held);
                    reader.ReadMember(member.Name(), *found, into);
                    isRead = true;
                });
            } catch (...) {
                if (!isRead) throw;
                std::throw_with_nested(std::invalid_argument("Failed in setting value to property " +
                                                             std::string(member.Name()) + " for " +
                                                             std::string(TypeName<T>())));
            }
        });
        NotifyFilled(value);
    }
}

}   // namespace base
