/*
 * Wraps calls of `BinaryReader` in constant function objects without state, so that a read can be
 * handed on as a value with no overload to pick. Private templates forward the call, and the
 * public constants fix the type it asks for. The place in the data is kept by the reader, so calls
 * must follow the order in which the values were written.
 */
#pragma once
#include "base/serialization/BinaryReader.h"
#include "kit/maths/Vectors.h"

namespace base {

/// What a `BinaryReader` reads, by name: `ReadInt32List(reader)` gives a new list, `ReadInt32List(reader, list)` fills
/// one and gives it back.
class BinaryReaderExt {
    template <class T>
    struct Reads {
        T operator()(BinaryReader& reader) const { return reader.Read<T>(); }
    };
    // The using line is needed because the operator declared here would hide the inherited one,
    // and the form that gives a new list would no longer compile.
    template <class T>
    struct ReadsList : Reads<ZKList<T>> {
        using Reads<ZKList<T>>::operator();
        ZKList<T>& operator()(BinaryReader& reader, ZKList<T>& list) const { return reader.ReadList(list); }
    };
    template <class T>
    struct ReadsNullable {
        std::optional<T> operator()(BinaryReader& reader) const { return reader.ReadNullable<T>(); }
    };

public:
    // The result is a `StampedTime`, not a `DateTime`.
    static constexpr Reads<StampedTime> ReadDateTime{};
    static constexpr Reads<Vector2f> ReadVector2f{};
    static constexpr Reads<Vector2i> ReadVector2i{};
    static constexpr Reads<Vector3f> ReadVector3f{};
    static constexpr Reads<Vector3i> ReadVector3i{};
    static constexpr Reads<Quaternion> ReadQuaternion{};
    static constexpr Reads<IPAddress> ReadIPAddress{};

    static constexpr ReadsList<std::uint8_t> ReadByteList{};
    static constexpr ReadsList<std::string> ReadStringList{};
    static constexpr ReadsList<std::int32_t> ReadInt32List{};
    static constexpr ReadsList<std::int64_t> ReadInt64List{};
    static constexpr ReadsList<std::uint16_t> ReadUInt16List{};
    static constexpr ReadsList<std::uint32_t> ReadUInt32List{};
    static constexpr ReadsList<std::uint64_t> ReadUInt64List{};
    static constexpr ReadsList<float> ReadSingleList{};
    static constexpr ReadsList<Decimal> ReadDecimalList{};
    static constexpr ReadsList<IPAddress> ReadIPAddressList{};
    template <IBinaryData T>
    static constexpr ReadsList<T> ReadIBinaryDataList{};

    static constexpr ReadsNullable<std::int32_t> ReadNullableInt32{};
    static constexpr ReadsNullable<std::int64_t> ReadNullableInt64{};
    static constexpr ReadsNullable<std::string> ReadNullableString{};

    /// With `canBeNull` a flag says whether there is one.
    template <IBinaryData T>
    static std::optional<T> ReadIBinaryData(BinaryReader& reader, bool canBeNull = false) {
        // Without the flag the result always holds a value. `canBeNull` must match how the data
        // was written, or the flag and the object's bytes are mistaken for each other.
        return canBeNull ? reader.ReadIfAny<T>() : reader.Read<T>();
    }
    // Gives back the caller's own dictionary, not a copy.
    template <IBinaryData T>
    static ZKDictionary<std::int32_t, T>& ReadIBinaryDataDictionary(BinaryReader& reader,
                                                                    ZKDictionary<std::int32_t, T>& dictionary) {
        reader.ReadDictionary(dictionary);
        return dictionary;
    }
};

}   // namespace base
