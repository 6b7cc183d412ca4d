#pragma once
// Objects whose bytes say what they are. Include it in .cpp files.
#include <sstream>
#include <variant>

#include "base/checks/Guards.h"
#include "kit/serialization/BinarySerializator.h"
#include "kit/serialization/JsonSerializer.h"

namespace base {

/// Nothing, or an object of one of these classes. Bytes from outside can bring no other into being.
template <class... Types>
using AnyOf = std::variant<std::monostate, Types...>;

/// A class as stored bytes name it.
struct StoredName {
    std::string_view Module, Type;
    bool operator==(const StoredName&) const = default;

    /// "base" and "base::Vector2i": the part of the program is its outermost namespace.
    template <class T>
    static constexpr StoredName Of() {
        return {TypeName<T>().substr(0, TypeName<T>().find("::")), TypeName<T>()};
    }
};

namespace detail {

/// Makes an object of the class at that place of the list.
template <class... Types>
void EmplaceAt(AnyOf<Types...>& object, std::size_t index) {
    std::size_t at = 0;
    ((at++ == index ? static_cast<void>(object.template emplace<Types>()) : void()), ...);
}

/// Where a class stands in the list; warns and gives nothing when it does not.
std::optional<std::size_t> FindType(const StoredName& stored, std::span<const StoredName> known);
void WarnOfDifferentTypes(std::string_view destination, std::string_view inFile);
std::string UnknownKind(std::int32_t kind);

}   // namespace detail

/// A file with one object: a mark, the part of the program and the name of the class, the kind of what follows, and the
/// object itself. It holds and makes objects of the listed classes only. All operations close the stream, also when
/// they raise an error.
template <class... Types>
class FileSerializator {
public:
    enum class SerializatorType : std::int32_t { Binary = 0, Json = 1 };

    /// Writes nothing if it does not know the object's class or the kind.
    template <class T>
    static void Serialize(const T& objSrc, std::ostream& stream, SerializatorType type = SerializatorType::Json) {
        ThenClose(stream, [&] {
            VisitAsRunTimeType(objSrc, [&]<class Exact>(const Exact& object) {
                TypeGuard::ShouldBeOneOf(typeid(Exact), std::initializer_list<const std::type_info*>{&typeid(Types)...},
                                         "objSrc", "this format holds no others");
                const auto serializator = SerializatorOf<Exact>(type);
                if (!serializator) throw std::invalid_argument(detail::UnknownKind(static_cast<std::int32_t>(type)));
                std::ostringstream payload;
                serializator->Serialize(object, payload);
                constexpr StoredName name = StoredName::Of<Exact>();
                BinaryWriter head;
                for (const std::uint8_t byte : kHeader) head.Write(byte);
                head.WriteAll(name.Module, name.Type, static_cast<std::int32_t>(type));
                WriteBytes(stream, head.Data());
                WriteBytes(stream, ToBytesFromUTF8(payload.view()));
            });
        });
    }

    /// A new object, or nothing, and a warning that says why, when the file names a class or kind that is not known. A
    /// file of another format gives nothing silently; damaged bytes raise an error.
    static AnyOf<Types...> Deserialize(std::istream& stream) {
        AnyOf<Types...> object;
        ThenClose(stream, [&] {
            const Bytes data = ReadToEnd(stream);
            BinaryReader reader(data);
            const auto type = ReadType(reader);
            if (!type) return;
            detail::EmplaceAt(object, *type);
            const bool isRead = std::visit([&](auto& made) { return ReadObject(reader, made); }, object);
            if (!isRead) object = {};
        });
        return object;
    }
    /// Fills an object of the very class that the file names. Nothing: it was left as it is.
    template <class T>
    static T* Deserialize(std::istream& stream, T& objDest) {
        T* result = nullptr;
        ThenClose(stream, [&] {
            const Bytes data = ReadToEnd(stream);
            BinaryReader reader(data);
            const auto type = ReadType(reader);
            if (!type) return;
            VisitAsRunTimeType(objDest, [&]<class Exact>(Exact& object) {
                if (StoredName::Of<Exact>() != kNames[*type]) {
                    detail::WarnOfDifferentTypes(TypeName<Exact>(), kNames[*type].Type);
                } else if (ReadObject(reader, object)) {
                    result = &objDest;
                }
            });
        });
        return result;
    }

private:
    static constexpr std::uint8_t kHeader[] = {0xFF, 'Z', 'K', '_', 'F', 'S', 0xFF};
    static constexpr StoredName kNames[] = {StoredName::Of<Types>()...};

    template <class T>
    static std::unique_ptr<ISerializatorBase<T>> SerializatorOf(SerializatorType type) {
        if (type == SerializatorType::Binary) return std::make_unique<BinarySerializator<T>>();
        if (type == SerializatorType::Json) return std::make_unique<JsonSerializer::JsonStreamSerializer<T>>();
        return nullptr;
    }
    static std::optional<std::size_t> ReadType(BinaryReader& reader) {
        if (!reader.StartsWith(kHeader)) return std::nullopt;
        reader.Take(std::size(kHeader));
        const auto module = reader.Read<std::string>(), type = reader.Read<std::string>();
        return detail::FindType({module, type}, kNames);
    }
    static bool ReadObject(BinaryReader&, std::monostate) { return false; }
    template <class T>
    static bool ReadObject(BinaryReader& reader, T& object) {
        const auto kind = reader.Read<std::int32_t>();
        const auto serializator = SerializatorOf<T>(static_cast<SerializatorType>(kind));
        if (!serializator) {
            Logger::LogWarning(detail::UnknownKind(kind));
            return false;
        }
        const auto rest = reader.TakeRest();
        std::istringstream payload(std::string(rest.begin(), rest.end()));
        serializator->Deserialize(object, payload);
        return true;
    }
};

/// For objects among other values. With `canBeNull` a flag says whether there is one.
template <class... Types>
void WriteObject(BinaryWriter& writer, const AnyOf<Types...>& obj, bool canBeNull) {
    const bool isThere = obj.index() != 0;
    if (canBeNull) writer.Write(isThere);
    else if (!isThere) throw std::invalid_argument("WriteObject: obj must not be missing");
    std::visit(
        [&]<class T>(const T& object) {
            if constexpr (!std::is_same_v<T, std::monostate>) {
                writer.Write(TypeName<T>());
                SerializationInfo<T>::Serialize(writer, object);
            }
        },
        obj);
}
/// False: the bytes are damaged, and the log says how.
template <class... Types>
bool ReadObject(BinaryReader& reader, AnyOf<Types...>& obj, bool canBeNull) {
    obj = {};
    try {
        if (canBeNull && !reader.Read<bool>()) return true;
        const auto name = reader.Read<std::string>();
        constexpr std::string_view known[] = {TypeName<Types>()...};
        detail::EmplaceAt(obj, static_cast<std::size_t>(std::ranges::find(known, name) - known));
        std::visit(
            [&]<class T>(T& object) {
                if constexpr (std::is_same_v<T, std::monostate>) reader.Fail("there is no class " + name);
                else SerializationInfo<T>::Deserialize(reader, object);
            },
            obj);
        return true;
    } catch (const std::exception& error) {
        obj = {};
        Logger::Log("ReadObject failed. Exception: " + std::string(error.what()));
        return false;
    }
}

}   // namespace base
