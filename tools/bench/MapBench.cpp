/*
 * Times four questions put to a tile map: a path to a free tile, a path to a taken one, the
 * closest target to strike, and the areas of a whole hand of cards. Each benchmark builds its room
 * and its calculators before the loop, so only the questions are timed. The results go to
 * DoNotOptimize, because the compiler could otherwise drop work that nobody reads.
 */
#include <benchmark/benchmark.h>

#include "rules/map/AbilityAreas.h"
#include "rules/map/TileMap.h"

using namespace battle;

namespace {

/// Only takes up its tile.
class Standing final : public virtual ITileMapObject {
public:
    Standing(ITileMap& map, battle::Faction faction, int x, int z)
        : _faction(faction), _transform({float(x), float(z)}, {1, 1}) {
        // Tells the map its place while it is still being constructed. This works because the
        // initialiser list above has already filled _transform.
        map.OnSetTransform(*this, _transform);
    }
    ITileMapObjectView* View() const override { return nullptr; }
    battle::Faction Faction() const override { return _faction; }
    battle::CombatType CombatType() const override { return {}; }
    GridSize Size() const override { return {1, 1}; }
    const TileMapRectTransform& Transform() const override { return _transform; }
    void LookAt(const TileMapRectTransform&) override {}
    void LookAt(TilePosition) override {}
    void Place(const TileMapRectTransform&) override {}
    Task<> PlaceAsync(TileMapRectTransform, CancellationToken) override { return Task<>::Done(); }
    TileMapRectTransform GetTransformForPosition(TilePosition) const override { return _transform; }
    void FreeTransform() override {}

private:
    battle::Faction _faction;
    TileMapRectTransform _transform;
};

/// A usual room: 7 by 9 tiles, the hero, six enemies and some walls.
struct Room {
    Room() {
        // Tiles are given as x and z, counted from 0, so they must stay below 7 and 9. The second
        // villain, on 3,7, is the one whose place Room::Enemy repeats.
        for (const auto& [x, z] : {std::pair{1, 7}, {3, 7}, {5, 7}, {2, 5}, {4, 5}, {0, 4}}) {
            New<Standing>(*Map, Faction::Villain, x, z);
        }
        for (const auto& [x, z] : {std::pair{2, 3}, {3, 3}, {4, 3}, {6, 5}}) New<Standing>(*Map, Faction::None, x, z);
        New<Standing>(*Map, Faction::Hero, 3, 1);
    }
    // The destructor's body runs before the members go, so Random is still alive while the map is
    // disposed.
    ~Room() { Map->Dispose(); }

    // Must stand before Map: members are initialised in the order of their declaration, and Map's
    // constructor takes it.
    base::Random Random{1};
    Ref<TileMap> Map = New<TileMap>(GridSize{7, 9}, Random);
    TileMapRectTransform Hero{{3, 1}, {1, 1}}, Enemy{{3, 7}, {1, 1}};
};

void FindPath(benchmark::State& state) {
    const Room room;
    // The tile 3,2 lies between the hero on 3,1 and the row of walls from 2,3 to 4,3, so the path
    // from 3,7 has to go round the end of that row.
    const TileMapRectTransform beside({3, 2}, {1, 1});
    for (auto _ : state) benchmark::DoNotOptimize(room.Map->GetPath(room.Enemy, beside));
}
BENCHMARK(FindPath)->Unit(benchmark::kMicrosecond);

/// To a tile that is taken: the whole room is searched.
void FindPathToTakenTile(benchmark::State& state) {
    const Room room;
    for (auto _ : state) benchmark::DoNotOptimize(room.Map->GetPath(room.Enemy, room.Hero));
}
BENCHMARK(FindPathToTakenTile)->Unit(benchmark::kMicrosecond);

void FindTargetToStrike(benchmark::State& state) {
    const Room room;
    const auto neighbours = New<XorCrossAreaCalculator>(1);
    for (auto _ : state) benchmark::DoNotOptimize(room.Map->GetClosestTarget(room.Enemy, Faction::Hero, *neighbours));
}
BENCHMARK(FindTargetToStrike)->Unit(benchmark::kMicrosecond);

/// What the player sees when he looks through his hand: where four cards go, and what each hits on one target.
void AreasOfHand(benchmark::State& state) {
    const Room room;
    const auto blast = New<AroundTargetAffectedAreaCalculator>(New<CircleAreaCalculator>(3));
    const Ref<AbilityAreaCalculator> hand[] = {
        New<XorCrossAbilityAreaCalculator>(1, true),
        New<CrossAreaEndsOnObjectAbilityCalculator>(10, true),
        New<AbilityAreaCalculator>(New<RangeAreaCalculator>(4), blast, AimRules{.DamageCenterInAimArea = true}),
        AbilityCalculator::AllMap(),
    };
    // One iteration covers all four cards, so the reported time is that of the whole hand. Both
    // areas are worked out first because the check of validity takes them.
    for (auto _ : state) {
        for (const auto& card : hand) {
            const TileMapArea useArea = card->GetUseArea(*room.Map, room.Hero);
            const TileMapArea affected = card->GetAffectedArea(*room.Map, room.Hero, room.Enemy);
            benchmark::DoNotOptimize(card->IsValidToUse(*room.Map, useArea, affected));
        }
    }
}
BENCHMARK(AreasOfHand)->Unit(benchmark::kMicrosecond);

}   // namespace
