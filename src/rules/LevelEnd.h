#pragma once
#include "base/tasks/Task.h"
#include "rules/Enums.h"
#include "rules/Fwd.h"

namespace battle {

/// Asked after every action that can end the battle.
class ILevelCompleteHandler : public virtual Object {
public:
    /// True when the battle is over or ending. Offers a dead hero his resurrection first; who asks meanwhile shares
    /// that answer.
    virtual Task<bool> TryCompleteLevelAsync() = 0;
};

/// The mode's rule of how a battle ends.
class ILevelRule : public virtual Object {
public:
    virtual Task<> AllEnemyDead() = 0;
    virtual void HeroDead() = 0;
    virtual bool TryComplete() = 0;   // while both sides live; true: it is over
};

/// The one way to end a battle.
class IBattleCompleter : public virtual Object {
public:
    /// Only the first call counts. It stops both sides at once, plays the ending (not for an exit) and hands over the
    /// result. Awaiting it from a routine of the battle is safe: the battle's objects stay until that routine has
    /// ended.
    virtual Task<> LevelComplete(LevelResult result, bool exit) = 0;
    virtual bool IsEnding() const = 0;   // `LevelComplete` has been called
};

/// Told by the hero.
class IHeroObserver : public virtual Object {
public:
    virtual Task<> HeroDeath() = 0;
    virtual Task<> HeroDamage() = 0;   // after each hit that he survives
};

}   // namespace battle
