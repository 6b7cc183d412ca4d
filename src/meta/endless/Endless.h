#pragma once
// The endless mode as the rest of the game sees it.
#include <string>

#include "base/Object.h"
#include "meta/Fwd.h"

namespace meta {

class IEndlessDungeonService : public virtual Object {
public:
    virtual bool IsUnlocked() const = 0;
    /// Empty: no dungeon opens it, and no lesson leads there.
    virtual std::string DungeonIdWhenUnlock() const = 0;
    virtual void HandleUncompletedBattle() = 0;   // on every arrival in the lobby
};

/// The tower is shut.
class NoEndless final : public virtual IEndlessDungeonService {
public:
    bool IsUnlocked() const override { return false; }
    std::string DungeonIdWhenUnlock() const override { return {}; }
    void HandleUncompletedBattle() override {}
};

}   // namespace meta
