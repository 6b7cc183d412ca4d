#pragma once
#include <optional>
#include <unordered_map>
#include <vector>

#include "base/Container.h"
#include "rules/Fwd.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemyModel.h"

namespace battle {

/// Foes of whom he would be rid in the turn to come: dead or stunned.
using Gone = std::vector<const EnemyController*>;

/// One foe, as he looks from the hero's place.
struct Threat {
    Ref<EnemyController> Foe;
    float Attack = 0;
    bool Comes = false;              // walks up to the hero in his turn
    std::vector<float> Reach = {};   // what he would hit with, by tile

    bool IsFighter() const { return !Foe->Model().IsSpecialObject(); }   // has to fall before the fight is won
};

/// What a careful player sees before he moves: the marked tiles, how far each foe reaches, and where it hurts least.
/// Costs are in points of health. Read it anew after each move.
class Situation {
public:
    /// With a `post` he has promised himself to end the turn there.
    Situation(Container& battle, float caution, std::optional<TilePosition> post);

    const ITileMap& Map() const noexcept { return _map; }
    HeroPresenter& Hero() const noexcept { return _hero; }
    const std::vector<Threat>& Threats() const noexcept { return _threats; }

    /// What marks and foes would take from him on that tile.
    float Danger(TilePosition at, const Gone& gone) const;
    float DangerOf(const EnemyController& foe, TilePosition at) const;
    bool HasHazard(TilePosition at) const { return _map[at].EnvironmentObject() != nullptr; }
    bool IsFoeNear(const TileMapRectTransform& place) const;   // a blow or a step away

    struct Stand {
        TilePosition Tile;
        int Steps = 0;
    };
    /// Where he can go now without stepping on a hazard; first where he stands.
    std::vector<Stand> Stands() const;

    struct Rest {
        float Cost = 0;
        TilePosition Tile;
    };
    /// The best end of a turn from there with so many steps left.
    Rest BestRest(TilePosition from, int steps, const Gone& gone) const;

    /// The tiles on which the foe will step if the hero ends his turn there.
    std::vector<TilePosition> WalkOf(const Threat& threat, TilePosition stand) const;

    /// Grows with the turns, so that nobody waits for ever.
    float Patience() const noexcept { return _patience; }

private:
    std::size_t Index(TilePosition tile) const { return static_cast<std::size_t>(tile.Z * _map.Width() + tile.X); }
    void Mark(std::vector<float>& tiles, TilePosition at, float damage) const;
    Threat Read(const Ref<EnemyController>& foe) const;
    float Approach(TilePosition at) const;
    const std::vector<TilePosition>& EndsFrom(TilePosition from, int steps) const;

    ITileMap& _map;
    HeroPresenter& _hero;
    float _caution, _patience;
    std::optional<TilePosition> _post;
    std::vector<Threat> _threats;
    std::vector<float> _ground;   // what marks of hazards cost, by tile
    mutable std::unordered_map<std::size_t, std::vector<TilePosition>> _ends;
};

/// Whether the tile is part of it or beside it, corners included.
bool Touches(const TileMapRectTransform& body, TilePosition tile);

}   // namespace battle
