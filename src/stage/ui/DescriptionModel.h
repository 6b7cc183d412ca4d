#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "rules/Fwd.h"
#include "rules/records/Status.h"

namespace battle {

class EnemyController;
struct ObstacleModel;
class UnitLooks;

/// What the player may read about something on the map.
struct DescriptionModel {
    std::string Title, Description;            // terms
    std::string Image;                         // a picture
    std::string ParticlesId;                   // what flies round an elite; others have none
    std::string SpecialTitle;                  // the term of an elite; others have none
    std::optional<std::pair<int, int>> Hp;     // current and highest
    std::optional<int> Speed, Damage, Timer;   // of a chest: the turns until it leaves
    std::string DamageIcon = "sword";          // a picture, too
    std::vector<HeldStatus> Statuses;
};

DescriptionModel GetEnemyModel(EnemyController& enemy, UnitLooks& looks);
DescriptionModel GetObstacleModel(const ObstacleModel& hazard, UnitLooks& looks);
/// None for what has nothing to tell: the hero, walls, bombs and what only lies there.
std::optional<DescriptionModel> GetDescriptionModel(ITileMapObject& object, UnitLooks& looks);

}   // namespace battle
