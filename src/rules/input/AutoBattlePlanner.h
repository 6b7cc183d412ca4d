#pragma once
#include <stdexcept>
#include <string>

#include "base/tasks/Frames.h"
#include "rules/abilities/AbilityController.h"
#include "rules/map/Path.h"

namespace battle {

/// One way to play one card: walk there, aim it so.
struct AutoBattleAction {
    Ref<IHandSlot> Slot;   // none: no card is worth playing
    TileMapArea AffectedArea;
    battle::Path Path;                           // to the standing tile; empty when the hero stands there
    battle::TilePosition TilePosition;           // where he stands then
    battle::TilePosition UseAreaTilesPosition;   // where he aims
    float TotalDamage = 0;                       // damage, health and points in one number
    float ApCost = 0;                            // of walk and card, estimated
    std::string EffectInfo;                      // a remark for the text below

    /// What the choice goes by.
    float EffectPerCost() const noexcept { return ApCost == 0 ? TotalDamage * 2 : TotalDamage / ApCost; }
    std::string ToString() const;
};

/// The way to an action was cut short, so it has to be chosen anew.
class AutoBattleActionException : public std::runtime_error {
public:
    AutoBattleActionException() : AutoBattleActionException("An action of the auto battle was interrupted") {}
    explicit AutoBattleActionException(const std::string& message) : std::runtime_error(message) {}
};

/// Chooses what the hero does next when the player lets him fight alone. There is no chance in it.
class AutoBattlePlanner final : public virtual Object {
public:
    AutoBattlePlanner(HeroPresenter& hero, ITileMap& tileMap, AbilitiesHandler& abilitiesHandler, Frames& frames);

    /// The card use with the most effect for its points, over all cards, standing tiles and aims; of equal ones the
    /// first in that order. Takes a few frames, so that none of them is long.
    Task<AutoBattleAction> ChooseAsync(CancellationToken ct);
    /// Where to go when no card is worth playing: to an archer whom no fighter guards, or away from the nearest
    /// fighter, or to whoever is left. No path when there is nobody or he is beside them.
    Path ChooseWalk() const;

private:
    struct Card;
    float Value(const Card& card, const TileMapArea& area, TilePosition standing) const;
    float Effect(const AbilityUseInfo& use, const TileMapArea& area, TilePosition standing, bool stuns) const;
    float EnemyValue(const EnemyController& enemy, const DamageInfo& damage) const;
    float MagicInHand() const;
    bool IsFighterNear() const;
    float ApCost(const Card& card, int steps) const;

    HeroPresenter& _hero;
    ITileMap& _tileMap;
    AbilitiesHandler& _abilitiesHandler;
    Frames& _frames;
    Ref<IAffectedAreaCalculator> _bombArea;   // what it hits when it goes off; its controller tells only where it lies
};

}   // namespace battle
