#pragma once
#include <boost/describe/class.hpp>

#include "meta/Fwd.h"
#include "rules/CardKey.h"

namespace meta {

/// So many copies of a card, or so much currency.
struct CardReward {
    battle::CardType CardType = battle::kAnyCard;
    int Count = 0;
    BOOST_DESCRIBE_CLASS(CardReward, (), (CardType, Count), (), ())
};

}   // namespace meta
