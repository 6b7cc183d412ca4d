#pragma once
// Objects as bytes: the stored members, one behind the other, without names, types or lengths. Writer and reader must
// agree on the classes. Include it in .cpp files.
//
//   int32, float, double, bool, text, Decimal   as BinaryWriter writes them
//   an enumeration                              its number
//   a moment                                    64 bits of ticks in UTC
//   a list, a dictionary                        a 32-bit count and the items, keys before their values
//   a record                                    its stored members, those of derived classes first
//   an optional, a pointer                      what it holds; it must hold something, when reading too
//
// A member that is a whole number of another size is left out, which the log tells once; it keeps its value when the
// rest is read.
#include <istream>
#include <ostream>

#include "base/Object.h"
#include "base/log/Logger.h"
#include "base/serialization/BinaryReader.h"
#include "kit/serialization/StoredMember.h"
#include "kit/serialization/Streams.h"

namespace base {

/// How values of one type are written and read. The compiler makes it once for each.
template <class T>
struct SerializationInfo {
    static void Serialize(BinaryWriter& writer, const T& value);
    /// Fills the value that is there.
    static void Deserialize(BinaryReader& reader, T& value);
};

namespace detail {

template <class T>
concept PlainInBinary = std::same_as<T, std::int32_t> || std::same_as<T, float> || std::same_as<T, double> ||
                        std::same_as<T, bool> || std::same_as<T, std::string> || std::same_as<T, Decimal>;
/// Numbers for which the format has no form.
template <class T>
concept LeftOut = std::is_integral_v<T> && !PlainInBinary<T>;
template <class T>
concept Held = requires(const T& holder) {
    *holder;
    static_cast<bool>(holder);
};
template <class T>
concept StoredDictionary = requires(const T& map) { map.begin()->second; };
template <class T>
concept StoredList = !StoredDictionary<T> && requires(T& list) {
    list.emplace_back();
    list.clear();
};
template <class T>
constexpr bool kIsRecord = boost::describe::has_describe_members<T>::value;

// Items without bytes would come back empty, and a damaged count would bring billions of them.
template <class T>
constexpr bool kTakesBytes = !LeftOut<T> && (!kIsRecord<T> || requires { typename T::StoredMembers; });

template <class T>
void ReportLeftOut() {
    static const bool isReported = [] {
        Logger::LogWarning("Members of type " + std::string(TypeName<T>()) + " are not stored; use 32 bits");
        return true;
    }();
    static_cast<void>(isReported);
}

/// An item that can be read into.
template <class T>
T NewItem() {
    if constexpr (!Held<T>) {
        return T{};
    } else {
        using Value = std::remove_cvref_t<decltype(*std::declval<T&>())>;
        if constexpr (std::is_base_of_v<Object, Value>) return New<Value>();
        else if constexpr (std::is_same_v<T, std::optional<Value>>) return Value{};
        else return T(new Value());
    }
}

}   // namespace detail

template <class T>
void SerializationInfo<T>::Serialize(BinaryWriter& writer, const T& value) {
    const auto write = []<class Item>(BinaryWriter& to, const Item& item) {
        static_assert(detail::kTakesBytes<Item>, "Nothing of these items would be stored");
        SerializationInfo<Item>::Serialize(to, item);
    };
    if constexpr (detail::PlainInBinary<T>) {
        writer.Write(value);
    } else if constexpr (detail::LeftOut<T>) {
        detail::ReportLeftOut<T>();
    } else if constexpr (std::is_enum_v<T>) {
        static_assert(std::is_same_v<std::underlying_type_t<T>, std::int32_t>,
                      "Only enumerations of 32 bits are stored");
        writer.Write(static_cast<std::int32_t>(value));
    } else if constexpr (std::same_as<T, StampedTime>) {
        writer.Write(value.ToUtc().Ticks);
    } else if constexpr (std::same_as<T, DateTime>) {
        writer.Write(StampedTime{value}.ToUtc().Ticks);
    } else if constexpr (detail::Held<T>) {
        if (!value) throw std::invalid_argument("Nothing stands where a " + std::string(TypeName<T>()) + " is stored");
        VisitAsRunTimeType(*value,
                           [&]<class Kind>(const Kind& object) { SerializationInfo<Kind>::Serialize(writer, object); });
    } else if constexpr (detail::StoredDictionary<T>) {
        writer.WriteDictionary(value, write, write);
    } else if constexpr (detail::StoredList<T>) {
        writer.WriteCollection(value, write);
    } else {
        static_assert(detail::kIsRecord<T>,
                      "Describe this class with BOOST_DESCRIBE_CLASS, and name its StoredMembers");
        ForEachStored<T>([&]<class A>(const A& member) {
            SerializationInfo<typename A::DataType>::Serialize(writer, member.GetValue(value));
        });
    }
}

template <class T>
void SerializationInfo<T>::Deserialize(BinaryReader& reader, T& value) {
    const auto read = []<class Item>(std::type_identity<Item>) {
        return [](BinaryReader& from) {
            static_assert(detail::kTakesBytes<Item>, "Nothing of these items would be stored");
            Item item = detail::NewItem<Item>();
            SerializationInfo<Item>::Deserialize(from, item);
            return item;
        };
    };
    if constexpr (detail::PlainInBinary<T>) {
        value = reader.Read<T>();
    } else if constexpr (detail::LeftOut<T>) {
        detail::ReportLeftOut<T>();
    } else if constexpr (std::is_enum_v<T>) {
        value = static_cast<T>(reader.Read<std::int32_t>());
    } else if constexpr (std::same_as<T, StampedTime>) {
        value = {reader.ReadTicks(), DateTimeKind::Utc};
    } else if constexpr (std::same_as<T, DateTime>) {
        const DateTime utc = reader.ReadTicks();
        value = utc == DateTime{} ? utc : ToLocal(utc);   // "never" is so in every time zone
    } else if constexpr (detail::Held<T>) {
        if (!value) throw std::invalid_argument("A " + std::string(TypeName<T>()) + " must hold what is to be filled");
        VisitAsRunTimeType(*value,
                           [&]<class Kind>(Kind& object) { SerializationInfo<Kind>::Deserialize(reader, object); });
    } else if constexpr (detail::StoredDictionary<T>) {
        using Key = std::remove_const_t<decltype(value.begin()->first)>;
        reader.ReadDictionary(value, read(std::type_identity<Key>()),
                              read(std::type_identity<decltype(value.begin()->second)>()));
        NotifyFilled(value);
    } else if constexpr (detail::StoredList<T>) {
        reader.ReadCollection(value, read(std::type_identity<typename T::value_type>()));
        NotifyFilled(value);
    } else {
        ForEachStored<T>([&]<class A>(const A& member) {
            member.Fill(value, [&](typename A::DataType& held) {
                SerializationInfo<typename A::DataType>::Deserialize(reader, held);
            });
        });
        NotifyFilled(value);
    }
}

/// Both operations close the stream if it is a file, unless they raise an error.
template <class T>
class BinarySerializator final : public ISerializatorBase<T> {
public:
    void Serialize(const T& objSrc, std::ostream& stream) override {
        BinaryWriter writer;
        VisitAsRunTimeType(objSrc,
                           [&]<class Kind>(const Kind& object) { SerializationInfo<Kind>::Serialize(writer, object); });
        WriteBytes(stream, writer.Data());
        Close(stream);
    }
    T& Deserialize(T& objDest, std::istream& stream) override {
        const Bytes data = ReadToEnd(stream);
        BinaryReader reader(data);
        VisitAsRunTimeType(objDest,
                           [&]<class Kind>(Kind& object) { SerializationInfo<Kind>::Deserialize(reader, object); });
        Close(stream);
        return objDest;
    }
};

}   // namespace base
