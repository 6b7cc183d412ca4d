#pragma once
#include <optional>
#include <span>
#include <string>

#include "base/ContentName.h"
#include "rules/map/TileMapObject.h"
#include "rules/view/IObstacleView.h"

namespace battle {

/// One obstacle to place, as level templates store it.
struct ObstacleSpawnInfo {
    battle::ObstacleType ObstacleType{};
    battle::TilePosition TilePosition;   // the tile of lowest X and Z
    DirectionType Direction = DirectionType::None;
    int Level = 1;
    BOOST_DESCRIBE_CLASS(ObstacleSpawnInfo, (), (ObstacleType, TilePosition, Direction, Level), (), ())
};

/// A row of the table `ObstacleDef`. What the addition values mean is the hazard's: the dragon rests between the two,
/// the stele strikes the first number of tiles and rests the second number of turns.
struct ObstacleDef {
    ObstacleType Type{};
    float Damage = 0, DamageUp = 0;   // at level 1, and for each level above
    int AdditionValue1 = 0, AdditionValue2 = 0;
    TextName Title, Description;
    BOOST_DESCRIBE_CLASS(ObstacleDef, (), (Type, Damage, DamageUp, AdditionValue1, AdditionValue2, Title, Description),
                         (), ())
};

class IObstacleBalanceService : public virtual Object {
public:
    virtual const ObstacleDef& GetDef(ObstacleType type) const = 0;   // raises "Unknown obstacle type {0}"
};

/// An obstacle's numbers at its level.
struct ObstacleModel {
    ObstacleType Type{};
    int Level = 1;
    int AttackDamage = 0;
    int AdditionValue1 = 0, AdditionValue2 = 0;
    std::string Title, Description;

    ObstacleModel() = default;
    /// `damage` replaces what the row gives, whatever the level.
    ObstacleModel(const ObstacleDef& def, int level, std::optional<int> damage);
};

/// An obstacle on the map. Itself only a wall; hazards derive from it, and those that act are ITurnable.
/// Placed without reactions when it is made, and kept by the roster until `Destroy` or the end of the battle.
class ObstaclePresenter : public TileMapObject, public virtual IDisposable {
public:
    ObstaclePresenter(ITileMap& tileMap, ObstacleModel model, Ref<IObstacleView> view);
    const ObstacleModel& Model() const noexcept { return _model; }
    IObstacleView& ObstacleView() const noexcept { return *_obstacleView; }   // also plays its effects
    void Dispose() override;   // gives up its marks; the factory takes the view back

private:
    ObstacleModel _model;
    Ref<IObstacleView> _obstacleView;
};

/// The obstacles of a battle, and their turn: each ITurnable acts in the order of spawning, and the end of the battle
/// is checked after each and once after all.
class IObstaclesLifecycleController : public virtual Object {
public:
    /// `damage` replaces the table's; `owner` is the unit that a mine spares, or none.
    virtual void SpawnObstacle(const ObstacleSpawnInfo& spawnInfo, std::optional<int> damage = {},
                               Ref<ITileMapObject> owner = nullptr) = 0;
    virtual void SpawnObstacles(std::span<const ObstacleSpawnInfo> spawns) = 0;
    /// Cuts the running obstacle turn short; it is not ended then. Harmless when none runs.
    virtual void TryStopTurnActions() = 0;
};

}   // namespace battle
