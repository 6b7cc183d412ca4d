#pragma once
#include <span>
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "rules/Enums.h"
#include "rules/records/Status.h"

namespace battle {

/// A status as tables write it.
struct StatusDef {
    battle::StatusType StatusType{};
    std::vector<std::string> Params;
    BOOST_DESCRIBE_CLASS(StatusDef, (), (StatusType, Params), (), ())
};

namespace StatusUtils {
/// A new record. Raises `std::invalid_argument` for a kind that tables cannot give, or for parameters that don't fit.
Ref<IStatus> GetStatus(StatusType type, std::span<const std::string> params);
inline Ref<IStatus> GetStatus(const StatusDef& def) { return GetStatus(def.StatusType, def.Params); }
/// Whether there is a record of that class, such as "StunStatus".
bool HasRecord(std::string_view className);
}   // namespace StatusUtils

namespace StatusTypeUtils {
/// The effect that shows it: "ultimate_magic".
std::string ToEffectName(StatusType type);
}   // namespace StatusTypeUtils

}   // namespace battle
