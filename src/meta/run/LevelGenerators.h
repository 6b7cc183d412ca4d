#pragma once
// Rooms for the next battle. Nothing here remembers anything but the course of chance.
#include "meta/balance/Constants.h"
#include "meta/player/Player.h"
#include "meta/run/Run.h"
#include "meta/worlds/DungeonGeneratorSettings.h"

namespace meta {

class ILevelGenerator : public virtual Object {
public:
    /// A new room with one place for the hero.
    virtual LevelTemplate GetTemplate() = 0;
    virtual int Level() const = 0;   // of what is summoned there
};

/// Fills an authored room of a dungeon's floor. In the first pass of a dungeon it is the floor's own room, unchanged.
class CampaignLevelGenerator final : public ILevelGenerator {
public:
    /// `isHard` makes one of the random enemies an elite one.
    CampaignLevelGenerator(bool useFixedTemplate, const DungeonFloor& floor, bool isHard, const LevelTemplates& rooms,
                           const IConstantBalanceService& constants, Random& random);
    LevelTemplate GetTemplate() override;
    int Level() const override { return _floor.DefaultEnemyLevel; }

private:
    std::vector<EnemyType> DrawKinds() const;
    void AddRandomEnemies(LevelTemplate& room, std::vector<TilePosition>& free) const;

    bool _useFixedTemplate;
    const DungeonFloor& _floor;
    bool _isHard;
    const LevelTemplates& _rooms;
    int _maxSimilarEnemyCount;   // percent of a floor's random enemies
    Random& _random;
};

struct NumberRange {
    float Lowest = 0, Highest = 0;   // both included
    BOOST_DESCRIBE_CLASS(NumberRange, (), (Lowest, Highest), (), ())
};

/// What the endless mode builds its rooms of, for players of some ratings.
struct RatingFightLevelGeneratorSettings {
    NumberRange Rating{0, 99};
    std::vector<std::string> Visuals;
    std::vector<EnemyType> AvailableEnemyTypes;     // of one tile
    std::vector<ObstacleType> AvailableObstacles;   // `Wall` is never taken
    std::vector<EnemyType> AvailableSpecialObjects;
    GridSize Size{7, 9};
    NumberRange NumberOfImpassableObjects{0, 8}, NumberOfSpecialObjects{0, 6};
    float Constant = 20;   // points of rating for one more level of one enemy
    int NumberOfMobs = 7;
    BOOST_DESCRIBE_CLASS(RatingFightLevelGeneratorSettings, (),
                         (Rating, Visuals, AvailableEnemyTypes, AvailableObstacles, AvailableSpecialObjects, Size,
                          NumberOfImpassableObjects, NumberOfSpecialObjects, Constant, NumberOfMobs),
                         (), ())
};

/// content/config/EndlessLevels.json
class LevelGeneratorSettingsContainer final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    DungeonName DungeonIdWhenUnlock;   // passing it opens the endless mode
    std::vector<RatingFightLevelGeneratorSettings> RatingFights;
    BOOST_DESCRIBE_CLASS(LevelGeneratorSettingsContainer, (), (DungeonIdWhenUnlock, RatingFights), (), ())
};

/// Scatters things and enemies over an empty floor. The higher the rating, the higher their levels, one enemy after the
/// other.
class RatingFightLevelGenerator final : public ILevelGenerator {
public:
    RatingFightLevelGenerator(const IUserService& user, const LevelGeneratorSettingsContainer& settings,
                              Random& random);
    LevelTemplate GetTemplate() override;
    int Level() const override;
    int SpecialObjectsLevel() const;
    const std::string& GetVisual() const;   // one of those that fit; each call draws

private:
    float Strength() const;   // the sum of all enemies' levels
    DirectionType DrawDirection(ObstacleType type, TilePosition tile) const;

    const ReactiveProperty<int>& _rating;
    const RatingFightLevelGeneratorSettings& _settings;
    Random& _random;
};

enum class GeneratorType { RatingFight = 0, FirstPassCampaign = 1, Campaign = 2, HardCampaign = 3 };
BOOST_DESCRIBE_ENUM(GeneratorType, RatingFight, FirstPassCampaign, Campaign, HardCampaign)

struct NotFoundGeneratorException : std::invalid_argument {
    explicit NotFoundGeneratorException(GeneratorType type);
};

class ILevelGeneratorService : public virtual Object {
public:
    /// Campaign generators are for the floor that comes next in the present run, and raise `std::invalid_argument` when
    /// there is none. Raises NotFoundGeneratorException for another type.
    virtual Ref<ILevelGenerator> GetLevelGenerator(GeneratorType type) = 0;
    /// For a fight in this room of the present run.
    virtual Ref<ILevelGenerator> GetRoomGenerator(const IDungeonLevelModel& room, bool isHard) = 0;
};

class LevelGeneratorService final : public virtual ILevelGeneratorService {
public:
    LevelGeneratorService(const IUserService& user, const LevelGeneratorSettingsContainer& settings,
                          const IDungeonProgressService& progress, const LevelTemplates& rooms,
                          const IConstantBalanceService& constants, Random& random)
        : _user(user),
          _settings(settings),
          _progress(progress),
          _rooms(rooms),
          _constants(constants),
          _random(random) {}
    Ref<ILevelGenerator> GetLevelGenerator(GeneratorType type) override;
    Ref<ILevelGenerator> GetRoomGenerator(const IDungeonLevelModel& room, bool isHard) override;

private:
    const IUserService& _user;
    const LevelGeneratorSettingsContainer& _settings;
    const IDungeonProgressService& _progress;
    const LevelTemplates& _rooms;
    const IConstantBalanceService& _constants;
    Random& _random;
};

namespace LevelGeneratorUtils {
/// All tiles, from the farthest row to the first.
std::vector<TilePosition> GeneratePositions(GridSize size);
/// The tiles that an enemy of this kind covers when it stands there: one, or four for the largest.
std::vector<TilePosition> TilesOf(EnemyType type, TilePosition at);
/// What is wrong with a room, or nothing: two things on one tile, something outside, an enemy that the hero cannot
/// reach, ice that he never leaves.
std::string FindFault(const LevelTemplate& room);
}   // namespace LevelGeneratorUtils

}   // namespace meta
