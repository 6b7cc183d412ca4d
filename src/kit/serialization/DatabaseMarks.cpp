/*
 * Finds the column for a C++ type by searching a fixed table for an exact match, so an enumeration
 * or an optional finds none.
 */
#include "kit/serialization/DatabaseMarks.h"

#include "base/serialization/BinaryForms.h"
#include "base/text/IPAddressUtils.h"
#include "kit/Guid.h"

namespace base {

bool GetDBType(const std::type_info& type, DBType& dbtype) {
    // An unsigned 32-bit number gets the 64-bit column, as 3000000000 would not fit a signed
    // 32-bit one.
    const struct {
        const std::type_info& Type;
        DBType Column;
    } columns[] = {
        {typeid(std::string), DBType::Text},     {typeid(bool), DBType::Boolean},
        {typeid(std::int32_t), DBType::Integer}, {typeid(std::uint32_t), DBType::Bigint},
        {typeid(std::int64_t), DBType::Bigint},  {typeid(std::uint64_t), DBType::Bigint},
        {typeid(DateTime), DBType::Timestamp},   {typeid(StampedTime), DBType::Timestamp},
        {typeid(IPAddress), DBType::Inet},       {typeid(float), DBType::Real},
        {typeid(double), DBType::Double},        {typeid(Guid), DBType::Uuid},
    };
    // Clears what the caller passed in, so that 0 after the loop means no match.
    dbtype = {};
    for (const auto& known : columns)
        if (known.Type == type) dbtype = known.Column;
    return dbtype != DBType{};
}

}   // namespace base
