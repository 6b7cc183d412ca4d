#pragma once
// How records say which table and columns of a database they belong to.
#include <cstdint>
#include <string_view>
#include <typeinfo>

#include "kit/serialization/StoredMember.h"

namespace base {

/// What may be asked of a table. Flags.
enum class DBQueryType : std::int32_t {
    None = 0,
    DeleteAll = 1,
    DeleteByKey = 2,
    Insert = 4,
    SelectAll = 8,
    SelectAllByKey = 16,
    UpdateSingleByKey = 32,
    MultipleInsert = 64,
    MultipleUpdateByKey = 128,
    MultipleDeleteByKey = 256,
    MultipleUpsertByKey = 512,
    Any = 1023
};
constexpr bool HasFlag(DBQueryType q, DBQueryType flag) {
    return (static_cast<int>(q) & static_cast<int>(flag)) == static_cast<int>(flag);
}
constexpr bool IsNone(DBQueryType q) { return q == DBQueryType::None; }
constexpr bool IsAny(DBQueryType q) { return q == DBQueryType::Any; }
constexpr bool HasDeleteAll(DBQueryType q) { return HasFlag(q, DBQueryType::DeleteAll); }
constexpr bool HasDeleteByKey(DBQueryType q) { return HasFlag(q, DBQueryType::DeleteByKey); }
constexpr bool HasInsert(DBQueryType q) { return HasFlag(q, DBQueryType::Insert); }
constexpr bool HasSelectAll(DBQueryType q) { return HasFlag(q, DBQueryType::SelectAll); }
constexpr bool HasSelectSingleByKey(DBQueryType q) { return HasFlag(q, DBQueryType::SelectAllByKey); }
constexpr bool HasUpdateSingleByKey(DBQueryType q) { return HasFlag(q, DBQueryType::UpdateSingleByKey); }
constexpr bool HasMultipleInsert(DBQueryType q) { return HasFlag(q, DBQueryType::MultipleInsert); }
constexpr bool HasMultipleUpdateByKey(DBQueryType q) { return HasFlag(q, DBQueryType::MultipleUpdateByKey); }

/// The type of a column. 0 is none; 47 and 48 have no name.
// clang-format off
enum class DBType : std::int32_t {
    Bigint = 1, Boolean, Box, Bytea, Circle, Char, Date, Double, Integer, Line, LSeg, Money, Numeric, Path, Point,
    Polygon, Real, Smallint, Text, Time, Timestamp, Varchar, Refcursor, Inet, Bit, TimestampTZ, Uuid, Xml, Oidvector,
    Interval, TimeTZ, Name, Abstime, MacAddr, Json, Jsonb, Hstore, InternalChar, Varbit, Unknown, Oid, Xid, Cid, Cidr,
    TsVector, TsQuery,
    Regtype = 49, Geometry, Citext, Int2Vector, Tid, MacAddr8, Geography,
    TimestampTz = TimestampTZ, TimeTz = TimeTZ,
    // They come on top of a type: an array of whole numbers is Array and Integer.
    Range = 0x40000000, Array = INT32_MIN
};
// clang-format on
constexpr bool IsGenericArray(DBType t) { return static_cast<std::int32_t>(t) < 0; }
/// Bytes are an array too.
constexpr bool IsArray(DBType t) { return t == DBType::Bytea || IsGenericArray(t); }
constexpr DBType GetGenericArrayType(DBType t) { return static_cast<DBType>(static_cast<std::int32_t>(t) & INT32_MAX); }
/// The column that fits a type of this program. False, and 0, when none is known.
bool GetDBType(const std::type_info& type, DBType& dbtype);

struct DBTableAttribute {
    std::string_view TableName;
    DBQueryType AllowedQueries = DBQueryType::None;
};
struct DBFieldAttribute {
    std::string_view FieldName;   // the column's name
    DBType FieldType{};
    bool IsKey = false;      // the column belongs to the table's key
    bool IsSerial = false;   // the database numbers it
};

/// The mark of one member, a field or a `Property`. A record carries its marks so:
///
///     struct Account {
///         std::int32_t Id = 0;
///         std::string Name;
///         BOOST_DESCRIBE_CLASS(Account, (), (Id, Name), (), ())
///         static constexpr DBTableAttribute DBTable{"accounts", DBQueryType::Any};
///         using DBFields = boost::mp11::mp_list<DBField<&Account::Id, "id", DBType::Integer, true>,
///                                               DBField<&Account::Name, "nick", DBType::Text>>;
///     };
template <auto Marked, FixedText FieldName, DBType FieldType, bool IsKey = false, bool IsSerial = false>
struct DBField {
    static constexpr auto kMember = Marked;
    static constexpr DBFieldAttribute kAttribute{FieldName.Text, FieldType, IsKey, IsSerial};
};

/// The mark counts for derived records too.
template <class T>
concept IsTableDesc = requires { DBTableAttribute(T::DBTable); };

/// Calls `visit(accessor, attribute)` for each marked member: those of the class, then those of its base classes.
template <class T, class F>
void ForEachDBField(F&& visit) {
    if constexpr (requires { typename T::DBFields; }) {
        boost::mp11::mp_for_each<typename T::DBFields>([&]<class Field>(Field) {
            const auto visitMarked = [&](const auto& member) { visit(member, Field::kAttribute); };
            VisitOwnMember<T, Field::kMember>(visitMarked);
        });
    }
    boost::mp11::mp_for_each<boost::describe::describe_bases<T, boost::describe::mod_any_access>>(
        [&](auto base) { ForEachDBField<typename decltype(base)::type>(visit); });
}

}   // namespace base
