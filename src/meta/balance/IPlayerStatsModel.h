#pragma once
#include "base/Object.h"
#include "meta/Fwd.h"

namespace meta {

/// The player's level and what it brings.
class IPlayerStatsModel : public virtual Object {
public:
    virtual int CurrentLevel() const = 0;   // from 1
};

}   // namespace meta
