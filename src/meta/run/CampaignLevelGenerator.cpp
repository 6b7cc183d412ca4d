/*
 * Builds the room for a floor of a campaign dungeon from an authored template, and adds random
 * enemies unless the floor's fixed template is used. GetTemplate passes a shrinking list of free
 * tiles from step to step: hero, authored enemies and objects, obstacles, then random enemies.
 * Reserve takes tiles off that list, so two things cannot share a tile. The draws share one random
 * source, so reordering them changes the rooms that the same random sequence yields.
 */
#include <algorithm>

#include "base/Numbers.h"
#include "base/RandomUtils.h"
#include "base/log/EngineLog.h"
#include "meta/run/LevelGenerators.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

int Distance(TilePosition a, TilePosition b) { return std::abs(a.X - b.X) + std::abs(a.Z - b.Z); }

// Throws when a tile is not in the list, which means it lies outside the room or is already taken.
void Reserve(std::vector<TilePosition>& free, const std::vector<TilePosition>& tiles, const std::string& room) {
    for (const auto tile : tiles) {
        if (!std::erase(free, tile))
            throw std::runtime_error("Not correct generation: room " + room + ", " + tile.ToString());
    }
}

}   // namespace

CampaignLevelGenerator::CampaignLevelGenerator(bool useFixedTemplate, const DungeonFloor& floor, bool isHard,
                                               const LevelTemplates& rooms, const IConstantBalanceService& constants,
                                               Random& random)
    : _useFixedTemplate(useFixedTemplate && !floor.FirstLevelTemplate.empty()),
      _floor(floor),
      _isHard(isHard),
      _rooms(rooms),
      _maxSimilarEnemyCount(constants.Values().MaxSimilarEnemyCount),
      _random(random) {}

LevelTemplate CampaignLevelGenerator::GetTemplate() {
    LevelTemplate room = _rooms.Get(_useFixedTemplate ? _floor.FirstLevelTemplate
                                                      : RandomUtils::GetRandomElement(_random, _floor.LevelTemplates));
    // Narrowed to one spawn before anything is reserved, so the tiles of the spawns not drawn stay
    // free for enemies.
    room.HeroSpawns = {RandomUtils::GetRandomElement(_random, room.HeroSpawns)};

    auto free = LevelGeneratorUtils::GeneratePositions(room.Size);
    Reserve(free, room.HeroSpawns, room.Id);
    // The fixed template keeps its authored levels; elsewhere they are offsets, so an authored 1
    // on a floor of level 3 becomes 4.
    const int harder = _useFixedTemplate ? 0 : _floor.DefaultEnemyLevel;
    for (auto* list : {&room.SpawnInfos, &room.SpecialObjectSpawns}) {
        for (auto& spawn : *list) {
            spawn.Level += harder;
            Reserve(free, LevelGeneratorUtils::TilesOf(spawn.EnemyType, spawn.TilePosition), room.Id);
        }
    }
    for (auto& obstacle : room.ObstaclesSpawns) {
        obstacle.Level += harder;
        Reserve(free, {obstacle.TilePosition}, room.Id);
    }
    if (!_useFixedTemplate) AddRandomEnemies(room, free);
    return room;
}

std::vector<EnemyType> CampaignLevelGenerator::DrawKinds() const {
    const int count = _floor.RandomEnemyCount;
    if (count <= 0) return {};
    // The cap limits how many enemies of one kind may come. It is dropped for the whole draw when
    // the kinds cannot fill the count: 5 enemies of 2 kinds with a cap of 2 do not fit, since 5 >
    // 4.
    const int cap = CeilPercent(count, static_cast<float>(_maxSimilarEnemyCount));
    const bool capFits = count <= cap * static_cast<int>(_floor.EnemyTypes.size());
    std::vector<EnemyType> kinds;
    while (static_cast<int>(kinds.size()) < count) {
        auto open = _floor.EnemyTypes;
        if (capFits) std::erase_if(open, [&](EnemyType type) { return std::ranges::count(kinds, type) >= cap; });
        // A kind listed twice counts twice in capFits, so the open list can still run empty; the
        // full list is used then.
        kinds.push_back(RandomUtils::GetRandomElement(_random, open.empty() ? _floor.EnemyTypes : open));
    }
    return kinds;
}

void CampaignLevelGenerator::AddRandomEnemies(LevelTemplate& room, std::vector<TilePosition>& free) const {
    // Copied before random enemies are appended, so the distance rule holds towards authored
    // enemies and not among the random ones.
    const auto authored = room.SpawnInfos;
    const TilePosition hero = room.HeroSpawns.front();
    const auto isFarEnough = [&](TilePosition tile) {
        // Distances are counted in steps without diagonals: at least 3 from the hero and 2 from an
        // authored enemy, so a diagonal neighbour of the latter is allowed.
        return Distance(tile, hero) > 2 && std::ranges::none_of(authored, [tile](const SpawnInfo& enemy) {
                   return Distance(tile, enemy.TilePosition) < 2;
               });
    };
    const auto kinds = DrawKinds();
    // On a hard level one index becomes the elite; -1 matches no index.
    const int elite = _isHard && !kinds.empty() ? _random.Below(static_cast<int>(kinds.size())) : -1;
    for (int i = 0; i < static_cast<int>(kinds.size()); ++i) {
        const EnemyType kind = kinds[static_cast<std::size_t>(i)];
        std::vector<TilePosition> places;
        // A place fits only if all tiles that the kind would cover there are free and far enough.
        std::ranges::copy_if(free, std::back_inserter(places), [&](TilePosition at) {
            return std::ranges::all_of(LevelGeneratorUtils::TilesOf(kind, at), [&](TilePosition tile) {
                return isFarEnough(tile) && std::ranges::count(free, tile) == 1;
            });
        });
        if (places.empty()) {
            EngineLog::Warning("room " + room.Id + ": no place is left for " + EnumText(kind));
            // The room goes on with fewer enemies; a later kind may still fit.
            continue;
        }
        const TilePosition place = RandomUtils::GetRandomElement(_random, places);
        Reserve(free, LevelGeneratorUtils::TilesOf(kind, place), room.Id);
        const int level = _floor.DefaultEnemyLevel + 1;
        const bool isElite = i == elite;
        // With a floor level of 5 a random enemy has level 6, and the elite has 6 + ceil(1.2) = 8.
        room.SpawnInfos.push_back({.EnemyType = kind,
                                   .EnemyMode = isElite ? EnemyMode::Elite : EnemyMode::Default,
                                   .TilePosition = place,
                                   .Level = isElite ? level + CeilToInt(static_cast<float>(level) * 0.2f) : level});
    }
}

}   // namespace meta
