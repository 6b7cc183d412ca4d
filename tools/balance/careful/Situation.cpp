/*
 * Turns the state of a battle into expected damage by tile and prices the places where the hero
 * could end his turn. The constructor fills one table from the marks of hazards and, through Read,
 * one for each living foe. Danger adds these tables up, and BestRest weighs the sum against the
 * distance to the foes and the promised post. The tables and the lists kept by EndsFrom are not
 * renewed, so a move or a death calls for a new object.
 */
#include "Situation.h"

#include <algorithm>
#include <cmath>

#include "Marks.h"
#include "rules/EnemyType.h"
#include "rules/enemies/IAIController.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/ITileMap.h"
#include "rules/records/Stun.h"
#include "rules/turns/TurnController.h"

namespace battle {

namespace {

constexpr float kDeathCosts = 15;        // more than the hit that brings it
constexpr float kLostTurnCosts = 1.5f;   // of the blow that follows
constexpr float kStepCosts = 0.05f;      // of two equal places the nearer one
constexpr float kLeavingPostCosts = 4;
constexpr float kWayToFoesCosts = 0.35f;   // for each tile, so that he goes to them when nothing else is to do
// Where Approach starts and the most it can find, so it also stands for the distance when no
// fighter is left.
constexpr float kFarthest = 20;
constexpr float kNear = 2;
// Also the width of a key in _ends: each tile owns 16 keys in a row, for 0 to 15 steps.
constexpr int kMostSteps = 15;

}   // namespace

// _ground gets its size before the body runs, because Read copies that size for each foe. Patience
// grows by 0.08 a round: 0.8 in round 10, and the limit of 3 from round 38 on.
Situation::Situation(Container& battle, float caution, std::optional<TilePosition> post)
    : _map(battle.Get<ITileMap>()),
      _hero(battle.Get<HeroPresenter>()),
      _caution(caution),
      _patience(std::min(3.f, 0.08f * static_cast<float>(battle.Get<TurnController>().HeroTurn().RoundNumber()))),
      _post(post),
      _ground(static_cast<std::size_t>(_map.Width() * _map.Length())) {
    for (const auto& foe : battle.Get<EnemyLifecycleController>().Enemies()) {
        if (!foe->IsDead()) _threats.push_back(Read(foe));
    }
    for (const auto& hazard : battle.Get<MarkedScene>().Obstacles) {
        for (const auto tile : hazard->Marked) Mark(_ground, tile, static_cast<float>(hazard->Damage));
    }
}

// Keeps the greatest damage instead of adding, because one foe can reach a tile from many places
// but is counted with one blow. Tiles beyond the edge are dropped, so callers may pass whole
// areas.
void Situation::Mark(std::vector<float>& tiles, TilePosition at, float damage) const {
    if (!_map.PositionIsValid(at)) return;
    float& known = tiles[Index(at)];
    known = std::max(known, damage);
}

Threat Situation::Read(const Ref<EnemyController>& foe) const {
    const auto attack = static_cast<float>(foe->Damage().Value());
    Threat threat{.Foe = foe, .Attack = attack, .Reach = std::vector<float>(_ground.size())};
    if (const auto* view = As<MarkedEnemyView>(&foe->EnemyView())) {
        for (const auto tile : view->Marked) Mark(threat.Reach, tile, attack);
    }
    const StrikeReach strikes = foe->Mind().Strikes();
    // The marks he has already set stay in the table even if he cannot act. Comes stays false
    // then, so WalkOf foresees no steps for him.
    if (!strikes.Area || foe->HasStatus<StunStatus>() || foe->HasStatus<SkipTurnStatus>()) return threat;

    threat.Comes = strikes.Walks;
    std::vector<TilePosition> places;
    if (strikes.Walks) _map.GetReachableArea(foe->Transform(), foe->Model().Speed(), places);
    // His own tile is added apart, so that one who does not walk has a place to strike from too.
    places.push_back(foe->Transform().Tiles().First());
    for (const auto place : places) {
        const auto area = strikes.Area->GetArea(_map, foe->GetTransformForPosition(place), true);
        for (const auto tile : area.TilesPositions) Mark(threat.Reach, tile, attack);
    }
    if (foe->Model().Type() == EnemyType::MineLord) {   // he stuns whoever keeps away
        for (const auto& tile : _map.Tiles()) {
            const auto place = _hero.GetTransformForPosition(tile->Position());
            // With an attack of 10 the far tiles get 15. Mark keeps the greater value, so this
            // replaces the plain 10 there.
            if (_map.GetDistance(foe->Transform(), place) >= static_cast<float>(foe->Model().Range()))
                Mark(threat.Reach, tile->Position(), kLostTurnCosts * attack);
        }
    }
    return threat;
}

// A foe in `gone` is left out with his marks as well. With 12 health, 5 from the ground and 8 from
// a foe, the sum of 13 would kill, so the answer is 28. The tile has to be on the map.
float Situation::Danger(TilePosition at, const Gone& gone) const {
    float sum = _ground[Index(at)];
    for (const auto& threat : _threats) {
        if (!std::ranges::count(gone, threat.Foe.Get())) sum += threat.Reach[Index(at)];
    }
    return sum >= static_cast<float>(_hero.CurrentHp()) ? sum + kDeathCosts : sum;
}

// The foe has to be one of those who lived when this object was built, for the entry found is used
// at once.
float Situation::DangerOf(const EnemyController& foe, TilePosition at) const {
    const auto own = std::ranges::find(_threats, &foe, [](const Threat& threat) { return threat.Foe.Get(); });
    return own->Reach[Index(at)];
}

bool Situation::IsFoeNear(const TileMapRectTransform& place) const {
    return std::ranges::any_of(_threats, [&](const Threat& threat) {
        return threat.IsFighter() && _map.GetDistance(threat.Foe->Transform(), place) <= kNear;
    });
}

std::vector<Situation::Stand> Situation::Stands() const {
    const int points = _hero.ActionPointsService().Point();
    std::vector<Stand> stands{{_hero.Transform().ToTile()}};
    std::vector<TilePosition> reach;
    // Without points or the ability to move, the only stand left is his own tile with 0 steps.
    if (points > 0 && _hero.CanMove()) _map.GetReachableArea(_hero.Transform(), points, reach);
    for (const auto tile : reach) {
        const Path way = _map.GetPath(_hero.Transform(), _hero.GetTransformForPosition(tile));
        // A tile counts by the one path that GetPath gives: a hazard on any step of it rules the
        // tile out.
        const bool isHurt = std::ranges::any_of(way.Points, [&](const auto& step) { return HasHazard(step.ToTile()); });
        if (way.Valid && !isHurt) stands.push_back({tile, static_cast<int>(way.Points.size())});
    }
    return stands;
}

/// How far the nearest foe is. One who comes by himself needs nobody to go there.
float Situation::Approach(TilePosition at) const {
    float nearest = kFarthest;
    for (const auto& threat : _threats) {
        if (!threat.IsFighter()) continue;
        const GridPoint foe = threat.Foe->Transform().FloatPosition;
        const float way = std::abs(foe.X - static_cast<float>(at.X)) + std::abs(foe.Z - static_cast<float>(at.Z));
        // Of two foes 4 tiles away, the melee one counts as 5 and the other as 4.
        nearest = std::min(nearest, way + (threat.Foe->CombatType() == CombatType::Melee ? 1.f : 0.f));
    }
    // In round 10 each tile costs 0.35 + 0.8 = 1.15, so danger keeps him away less and less as the
    // fight drags on.
    return nearest * (kWayToFoesCosts + _patience);
}

const std::vector<TilePosition>& Situation::EndsFrom(TilePosition from, int steps) const {
    // Has to come before the key is made, or more than 15 steps would run into the keys of the
    // next tile. Tile 7 with 3 steps has the key 7 * 16 + 3 = 115.
    steps = std::clamp(steps, 0, kMostSteps);
    const auto [found, isNew] = _ends.try_emplace(Index(from) * (kMostSteps + 1) + static_cast<std::size_t>(steps));
    auto& ends = found->second;
    if (isNew) {
        if (steps > 0) _map.GetReachableArea(_hero.GetTransformForPosition(from), steps, ends);
        std::erase_if(ends, [this](TilePosition tile) { return HasHazard(tile); });
        // Added after the hazards are removed, so the list is never empty and BestRest can always
        // choose to stay.
        ends.push_back(from);
    }
    return ends;
}

Situation::Rest Situation::BestRest(TilePosition from, int steps, const Gone& gone) const {
    Rest best{.Cost = std::numeric_limits<float>::max(), .Tile = from};
    for (const auto tile : EndsFrom(from, steps)) {
        float cost = _caution * Danger(tile, gone) + Approach(tile);
        // Charged once, however far he walks. It only decides between places that are otherwise
        // almost equal.
        if (tile != from) cost += kStepCosts;
        if (_post && tile != *_post) cost += kLeavingPostCosts;
        if (cost < best.Cost) best = {cost, tile};
    }
    return best;
}

std::vector<TilePosition> Situation::WalkOf(const Threat& threat, TilePosition stand) const {
    if (!threat.Comes) return {};
    const EnemyController& foe = *threat.Foe;
    // Read sets Comes only after it has found a strike area, so it is not asked about again here.
    const auto area = foe.Mind().Strikes().Area;
    const auto reaches = [&](TilePosition place) {
        return area->GetArea(_map, foe.GetTransformForPosition(place), true).Contains(stand);
    };
    const TilePosition here = foe.Transform().Tiles().First();
    if (reaches(here)) return {};
    std::vector<TilePosition> places;   // nearest first
    _map.GetReachableArea(foe.Transform(), foe.Model().Speed(), places);
    const auto place = std::ranges::find_if(places, reaches);
    // If he can strike from nowhere within his speed, he is taken to come as close as he can, on
    // the way to the hero.
    const Path way = place == places.end() ? _map.GetBestPath(foe.Transform(), _hero.GetTransformForPosition(stand))
                                           : _map.GetPath(foe.Transform(), foe.GetTransformForPosition(*place));
    std::vector<TilePosition> walk;
    for (const auto& step : way.Points) {
        // With a speed of 3, only the first 3 points of a path of 7 are kept.
        if (static_cast<int>(walk.size()) < foe.Model().Speed()) walk.push_back(step.ToTile());
    }
    return walk;
}

bool Touches(const TileMapRectTransform& body, TilePosition tile) {
    // A body on (3, 3) touches (4, 4) but not (5, 3).
    return std::ranges::any_of(body.Tiles(), [tile](TilePosition own) {
        return std::abs(own.X - tile.X) <= 1 && std::abs(own.Z - tile.Z) <= 1;
    });
}

}   // namespace battle
