/*
 * Declares the records for stuns and skipped turns: two carry a duration in turns, two add no
 * fields and tell something by their type alone.
 */
#pragma once
#include "rules/records/Tunable.h"

namespace battle {

class StunStatus : public TunableRecord<StunStatus> {
public:
    using TunableRecord::TunableRecord;
    // Duration is inherited, but no base is listed here, so it is named among the members.
    BOOST_DESCRIBE_CLASS(StunStatus, (), (Duration), (), ())
};
class StunResistanceStatus : public StatusRecord<StunResistanceStatus, IStatus> {
public:
    BOOST_DESCRIBE_CLASS(StunResistanceStatus, (), (), (), ())
};
class IgnoreStunStatus : public StatusRecord<IgnoreStunStatus, IStatus> {
public:
    BOOST_DESCRIBE_CLASS(IgnoreStunStatus, (), (), (), ())
};
class SkipTurnStatus : public TunableRecord<SkipTurnStatus> {
public:
    using TunableRecord::TunableRecord;
    BOOST_DESCRIBE_CLASS(SkipTurnStatus, (), (Duration), (), ())
};

}   // namespace battle
