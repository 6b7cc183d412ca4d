/*
 * Holds the state of the endless mode as plain records, whose members are listed for
 * Boost.Describe so that generic code can walk them by name.
 */
#pragma once
#include "meta/State.h"

namespace meta {

struct EndlessBattleState : ISingletonState {
    // Has no fields: whether the optional below holds one is all it tells.
    struct EndlessBattleInProgressState {
        BOOST_DESCRIBE_CLASS(EndlessBattleInProgressState, (), (), (), ())
    };
    std::optional<EndlessBattleInProgressState> InProgressState;   // there while a battle is unfinished
    BOOST_DESCRIBE_CLASS(EndlessBattleState, (), (InProgressState), (), ())
};
struct EndlessRewardState : ISingletonState {
    Ticks Timestamp = 0;
    int NumberOfWins = 0;
    std::string BoosterToOpen;
    bool OnCooldownBeforeFightOpened = false;
    // A new field must be added to this list too, or code that walks the described members will
    // not see it.
    BOOST_DESCRIBE_CLASS(EndlessRewardState, (), (Timestamp, NumberOfWins, BoosterToOpen, OnCooldownBeforeFightOpened),
                         (), ())
};

}   // namespace meta
