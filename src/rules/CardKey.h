#pragma once
#include <boost/describe/class.hpp>

#include "rules/Enums.h"

namespace battle {

inline constexpr CardType kAnyCard{-1};   // CardType::None

/// A card at a level.
struct CardKey {
    CardType Type = kAnyCard;
    int Level = 1;
    bool operator==(const CardKey&) const noexcept = default;
    BOOST_DESCRIBE_CLASS(CardKey, (), (Type, Level), (), ())
};

}   // namespace battle
