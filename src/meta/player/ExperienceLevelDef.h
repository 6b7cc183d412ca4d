#pragma once
#include <boost/describe/class.hpp>

namespace meta {

/// A level of the player. The first row is how he begins.
struct ExperienceLevelDef {
    int Level = 0, Hp = 0;
    int Experience = 0;   // from the level before
    int HardRewardValue = 0;
    BOOST_DESCRIBE_CLASS(ExperienceLevelDef, (), (Level, Hp, Experience, HardRewardValue), (), ())
};

}   // namespace meta
