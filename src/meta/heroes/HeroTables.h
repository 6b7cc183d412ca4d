/*
 * Rows of the tables for heroes, skins and skills, tied to each other by ids and status types.
 * BOOST_DESCRIBE_CLASS makes the members visible to generic code by name: a new field must also be
 * put into its list, or such code does not see it.
 */
#pragma once
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "base/ContentName.h"
#include "meta/Enums.h"
#include "meta/Fwd.h"
#include "rules/Enums.h"
#include "rules/StatusType.h"

namespace meta {

struct HeroDef {
    std::string Id, DefaultSkin;   // the skin comes with the hero
    TextName Name;
    // The type is qualified because the member bears the same name and would otherwise hide it
    // within the struct.
    meta::CostType CostType{};
    int CostValue = 0;
    std::vector<StatusType> Skills;
    BOOST_DESCRIBE_CLASS(HeroDef, (), (Id, Name, DefaultSkin, CostType, CostValue, Skills), (), ())
};
struct SkinDef {
    std::string Id, HeroId;
    meta::CostType CostType{};
    int CostValue = 0;
    BOOST_DESCRIBE_CLASS(SkinDef, (), (Id, HeroId, CostType, CostValue), (), ())
};
struct SkillDef {
    StatusType Type{};
    TextName Description;
    std::string Status;   // a StatusDef as JSON
    BOOST_DESCRIBE_CLASS(SkillDef, (), (Type, Description, Status), (), ())
};

}   // namespace meta
