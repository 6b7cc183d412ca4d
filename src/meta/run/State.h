/*
 * Keeps the revivals of a run across restarts.
 */
#pragma once
#include "meta/State.h"

namespace meta {

struct ResurrectionState : ISingletonState {
    bool Resurrected = false;
    int ResurrectionCount = 0;
    // A field missing from this list is invisible to Boost.Describe.
    BOOST_DESCRIBE_CLASS(ResurrectionState, (), (Resurrected, ResurrectionCount), (), ())
};

}   // namespace meta
