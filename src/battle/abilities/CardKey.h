#pragma once
#include <boost/describe/class.hpp>

#include "battle/Enums.h"

namespace battle {

/// A card at a level.
struct CardKey {
    CardType Type = CardType::None;
    int Level = 1;
    bool operator==(const CardKey&) const noexcept = default;
    BOOST_DESCRIBE_CLASS(CardKey, (), (Type, Level), (), ())
};

}   // namespace battle
