/*
 * Chooses the generator for a kind of room and examines finished rooms for faults.
 * LevelGeneratorService makes a new generator at each call and lends it the settings, rooms and
 * source of chance that it holds. The grid helpers serve both making and examining rooms.
 * FindFault works in two stages: it first gives each thing its own tiles, and then walks the floor
 * from each of the hero's places.
 */
#include "meta/run/LevelGenerators.h"

#include <algorithm>
#include <cmath>

#include "rules/EnemyType.h"
#include "rules/EnumText.h"

namespace meta {

NotFoundGeneratorException::NotFoundGeneratorException(GeneratorType type)
    : invalid_argument("Not found generator of " + EnumText(type) + " type") {}

// A rating fight needs no run, so it is answered first. The type is tested before the run, so an
// unknown one raises NotFoundGeneratorException even when no run is there. That exception is also
// a `std::invalid_argument`, so a handler for the latter catches both.
Ref<ILevelGenerator> LevelGeneratorService::GetLevelGenerator(GeneratorType type) {
    if (type == GeneratorType::RatingFight) return New<RatingFightLevelGenerator>(_user, _settings, _random);
    if (type != GeneratorType::FirstPassCampaign && type != GeneratorType::Campaign &&
        type != GeneratorType::HardCampaign) {
        throw NotFoundGeneratorException(type);
    }
    const auto run = _progress.CurrentDungeon();
    // No run and a run without a next floor both leave `floor` empty, and so end in the same
    // exception.
    const auto floor = run ? run->GetNextFloor() : std::nullopt;
    if (!floor) throw std::invalid_argument("There is no floor to make a room for");
    // The generator keeps a reference to the floor, not a copy, so the dungeon's template must
    // outlive it.
    return New<CampaignLevelGenerator>(type == GeneratorType::FirstPassCampaign,
                                       run->DungeonInfo().Template().Floors.at(static_cast<std::size_t>(*floor)),
                                       type == GeneratorType::HardCampaign, _rooms, _constants, _random);
}

// Here the room gives the floor, and whether this is the first pass comes from the dungeon and not
// from a GeneratorType. There must be a present run, as it is used without a test.
Ref<ILevelGenerator> LevelGeneratorService::GetRoomGenerator(const IDungeonLevelModel& room, bool isHard) {
    const bool isFirstPass = !_progress.CurrentDungeon()->DungeonInfo().Passed();
    return New<CampaignLevelGenerator>(isFirstPass, room.Floor(), isHard, _rooms, _constants, _random);
}

std::vector<TilePosition> LevelGeneratorUtils::GeneratePositions(GridSize size) {
    std::vector<TilePosition> tiles;
    for (int z = size.Z - 1; z >= 0; --z) {
        for (int x = 0; x < size.X; ++x) tiles.push_back({.Z = z, .X = x});
    }
    return tiles;
}

// `at` is the corner from which a large enemy spreads to the right and up. Another large kind has
// to be named here, or it will be placed and examined as if it covered one tile.
std::vector<TilePosition> LevelGeneratorUtils::TilesOf(EnemyType type, TilePosition at) {
    const bool isLarge =
        type == EnemyType::UndeadKing || type == EnemyType::MineLord || type == EnemyType::DemonFattyBoss;
    if (!isLarge) return {at};
    return {at, at + TilePosition::Right, at + TilePosition::One, at + TilePosition::Up};
}

std::string LevelGeneratorUtils::FindFault(const LevelTemplate& room) {
    auto free = GeneratePositions(room.Size);
    std::vector<TilePosition> blocked, ice;
    // `std::erase` returns how many tiles it removed. The first thing on a tile gets 1 and no
    // fault; a second one there, or one outside the grid, gets 0 and the message.
    const auto take = [&free](const std::string& who, TilePosition tile) -> std::string {
        return std::erase(free, tile) ? "" : who + " stands on a taken tile or outside, at " + tile.ToString();
    };
    if (room.HeroSpawns.empty()) return "the hero has no place";
    for (const auto tile : room.HeroSpawns) {
        if (auto fault = take("the hero", tile); !fault.empty()) return fault;
    }
    for (const auto* list : {&room.SpawnInfos, &room.SpecialObjectSpawns}) {
        for (const auto& spawn : *list) {
            for (const auto tile : TilesOf(spawn.EnemyType, spawn.TilePosition)) {
                if (auto fault = take(EnumText(spawn.EnemyType), tile); !fault.empty()) return fault;
            }
        }
    }
    for (const auto& obstacle : room.ObstaclesSpawns) {
        if (auto fault = take(EnumText(obstacle.ObstacleType), obstacle.TilePosition); !fault.empty()) return fault;
        const auto type = obstacle.ObstacleType;
        // Such obstacles still use up their tile in `free`, but they don't block the way.
        const bool canBeWalkedOn =
            type == ObstacleType::Trap || type == ObstacleType::Mine || type == ObstacleType::Ice;
        if (!canBeWalkedOn) blocked.push_back(obstacle.TilePosition);
        if (type == ObstacleType::Ice) ice.push_back(obstacle.TilePosition);
    }

    // Enemies and barrels give way in the end, so only obstacles can shut somebody in.
    const auto all = GeneratePositions(room.Size);
    const auto isOpen = [&](TilePosition tile) {
        return std::ranges::count(all, tile) && !std::ranges::count(blocked, tile);
    };
    // A breadth-first walk in which `reached` is both result and queue. It grows inside the loop,
    // hence the index: an iterator could be invalidated by push_back. An empty `slippery` makes it
    // plain walking.
    const auto reach = [&](TilePosition start, std::span<const TilePosition> slippery) {
        std::vector<TilePosition> reached{start};
        for (std::size_t i = 0; i < reached.size(); ++i) {
            for (const auto step : kNeighbours) {
                // On slippery tiles the step goes on until the ice ends or the way is closed. From
                // X 0 with ice on 1 and 2 and open floor on 3, a step to the right ends on 3; were
                // 3 blocked, it would end on 2.
                auto tile = reached[i] + step;
                if (!isOpen(tile)) continue;
                while (std::ranges::count(slippery, tile) && isOpen(tile + step)) tile = tile + step;
                if (!std::ranges::count(reached, tile)) reached.push_back(tile);
            }
        }
        return reached;
    };
    for (const auto start : room.HeroSpawns) {
        const auto reached = reach(start, {});
        for (const auto& spawn : room.SpawnInfos) {
            if (!std::ranges::count(reached, spawn.TilePosition))
                return "the hero cannot reach an enemy. " + spawn.ToString();
        }
        // For ice that can be walked to, a second walk, now with sliding, must lead back to the
        // start.
        for (const auto tile : ice) {
            if (std::ranges::count(reached, tile) && !std::ranges::count(reach(tile, ice), start))
                return "the hero never gets off the ice at " + tile.ToString();
        }
    }
    return "";
}

}   // namespace meta
