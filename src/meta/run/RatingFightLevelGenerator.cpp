/*
 * Makes rooms for the endless mode by drawing tiles from a shrinking list. Choose picks the
 * settings once, at construction, and Strength turns the player's rating into the number from
 * which the levels are worked out. GetTemplate then places the hero, the obstacles, the special
 * objects and the enemies in that order, each on a tile that is removed from `free`, so no two
 * share one.
 */
#include <cmath>

#include "base/Numbers.h"
#include "base/RandomUtils.h"
#include "meta/run/LevelGenerators.h"
#include "rules/EnemyType.h"

namespace meta {
namespace {

// Both ends of a range count as inside. Where ranges overlap, chance decides; where none fits, the
// last entry is used, even for a rating below all ranges, so the order of the list matters.
const RatingFightLevelGeneratorSettings& Choose(const std::vector<RatingFightLevelGeneratorSettings>& all, int rating,
                                                Random& random) {
    if (all.empty()) throw std::invalid_argument("The endless mode has no settings for its rooms");
    std::vector<const RatingFightLevelGeneratorSettings*> fitting;
    for (const auto& one : all) {
        const auto points = static_cast<float>(rating);
        if (one.Rating.Lowest <= points && points <= one.Rating.Highest) fitting.push_back(&one);
    }
    return fitting.empty() ? all.back() : *RandomUtils::GetRandomElement(random, fitting);
}

}   // namespace

// The settings are fixed here, but `_rating` refers to the live property. If the rating changes
// later, the levels follow it while the settings stay.
RatingFightLevelGenerator::RatingFightLevelGenerator(const IUserService& user,
                                                     const LevelGeneratorSettingsContainer& settings, Random& random)
    : _rating(user.Rating()),
      _settings(Choose(settings.RatingFights, user.Rating().Value(), random)),
      _random(random) {}

float RatingFightLevelGenerator::Strength() const {
    return static_cast<float>(_rating.Value()) / _settings.Constant + static_cast<float>(_settings.NumberOfMobs);
}
// With the default settings and a rating of 100, Strength is 100 / 20 + 7 = 12, and 12 / 7 is
// about 1.71, so this gives 2. SpecialObjectsLevel rounds the same number down to 1.
int RatingFightLevelGenerator::Level() const {
    return CeilToInt(Strength() / static_cast<float>(_settings.NumberOfMobs));
}
int RatingFightLevelGenerator::SpecialObjectsLevel() const {
    return FloorToInt(Strength() / static_cast<float>(_settings.NumberOfMobs));
}
const std::string& RatingFightLevelGenerator::GetVisual() const {
    return RandomUtils::GetRandomElement(_random, _settings.Visuals);
}

LevelTemplate RatingFightLevelGenerator::GetTemplate() {
    LevelTemplate room;
    room.Size = _settings.Size;
    auto free = LevelGeneratorUtils::GeneratePositions(room.Size);
    // The tile is copied before the erase, which changes the list it came from. `free` must not
    // run out: the defaults use at most 1 + 8 + 6 + 7 = 22 of 63 tiles.
    const auto take = [&] {
        const TilePosition tile = RandomUtils::GetRandomElement(_random, free);
        std::erase(free, tile);
        return tile;
    };
    // Rounds up, so for a range from 0 to 8 a draw of 0.3 already gives one object, and none takes
    // a draw of exactly 0.
    const auto drawCount = [&](const NumberRange& range) {
        return CeilToInt(_random.Range(range.Lowest, range.Highest));
    };
    room.HeroSpawns = {take()};

    // No two of them touch, not even by a corner, so they never shut anybody in.
    auto kinds = _settings.AvailableObstacles;
    std::erase(kinds, ObstacleType::Wall);
    // The tiles where an obstacle may still go. This list shrinks faster than `free`, which keeps
    // the tiles beside an obstacle for objects and enemies. When it is empty the loop stops, so
    // the drawn count is an upper limit.
    auto apart = free;
    for (int left = drawCount(_settings.NumberOfImpassableObjects); left > 0 && !apart.empty(); --left) {
        const TilePosition tile = RandomUtils::GetRandomElement(_random, apart);
        const ObstacleType kind = RandomUtils::GetRandomElement(_random, kinds);
        room.ObstaclesSpawns.push_back(
            {.ObstacleType = kind, .TilePosition = tile, .Direction = DrawDirection(kind, tile), .Level = Level()});
        std::erase(free, tile);
        // Removes the tile itself and its up to eight neighbours.
        std::erase_if(apart, [tile](TilePosition other) {
            return std::abs(other.X - tile.X) <= 1 && std::abs(other.Z - tile.Z) <= 1;
        });
    }

    for (int left = drawCount(_settings.NumberOfSpecialObjects); left > 0; --left) {
        const EnemyType kind = RandomUtils::GetRandomElement(_random, _settings.AvailableSpecialObjects);
        room.SpecialObjectSpawns.push_back({.EnemyType = kind, .TilePosition = take(), .Level = SpecialObjectsLevel()});
    }

    float ahead = std::fmod(Strength(), static_cast<float>(_settings.NumberOfMobs));
    for (int i = 0; i < _settings.NumberOfMobs; ++i) {
        --ahead;
        const EnemyType kind = RandomUtils::GetRandomElement(_random, _settings.AvailableEnemyTypes);
        room.SpawnInfos.push_back({.EnemyType = kind, .TilePosition = take(), .Level = Level() + (ahead > 0 ? 1 : 0)});
    }
    return room;
}

/// What shoots in one direction looks towards the middle, along one of the axes.
DirectionType RatingFightLevelGenerator::DrawDirection(ObstacleType type, TilePosition tile) const {
    if (type != ObstacleType::LightningStella && type != ObstacleType::FireDragon) return DirectionType::None;
    // `std::lrint` rounds halves to the even number in the default mode: a length of 7 gives 3, 8
    // gives 4 (from 3.5), and 6 gives 2 (from 2.5).
    const auto middle = [](int length) { return static_cast<int>(std::lrint(static_cast<float>(length - 1) * 0.5f)); };
    const int dX = tile.X - middle(_settings.Size.X), dZ = tile.Z - middle(_settings.Size.Z);
    // On a floor of 7 by 9 the middle is X 3, Z 4. A tile at X 1, Z 4 has dX -2 and dZ 0, so
    // Right, Up and Down are drawn from. Zero passes both tests of its axis, so the list is never
    // empty.
    std::vector<DirectionType> directions;
    if (dX == 0 && dZ == 0) directions.push_back(DirectionType::None);
    if (dX <= 0) directions.push_back(DirectionType::Right);
    if (dX >= 0) directions.push_back(DirectionType::Left);
    if (dZ <= 0) directions.push_back(DirectionType::Up);
    if (dZ >= 0) directions.push_back(DirectionType::Down);
    return RandomUtils::GetRandomElement(_random, directions);
}

}   // namespace meta
