#pragma once
#include "base/Object.h"

namespace battle {

/// Whether a kind of battle lets the hero fight alone. Without one in the battle's container the player must fight.
class IAutoBattleAvailableSource : public virtual base::Object {
public:
    virtual bool Available() const = 0;
};

}   // namespace battle
