#include "stage/ui/DescriptionModel.h"

#include "looks/UnitLooks.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/hazards/Obstacles.h"

namespace battle {

DescriptionModel GetEnemyModel(EnemyController& enemy, UnitLooks& looks) {
    Random chance(1);   // of several looks always the same
    const IEnemyModel& model = enemy.Model();
    const EnemyMode mode = model.EnemyMode();
    DescriptionModel about{.Title = model.Title(), .Description = model.Description()};
    const EnemyLook& look = looks.Enemy(model.Type(), mode, "", chance);
    about.Image = "portrait:" + look.FigureOf(mode);
    about.DamageIcon = look.DamageIcon;
    if (mode == EnemyMode::Elite) {
        about.ParticlesId = EnumText(model.Type());
        about.SpecialTitle = "KEY_ENEMY_ELITE_TEXT";
    }
    about.Statuses = enemy.HeldStatuses();
    about.Hp = {enemy.HealthModel().CurrentHealth(), enemy.HealthModel().MaxHealth()};
    about.Speed = enemy.MovementPoints().RegenWithBonus();
    (model.Type() == EnemyType::Chest ? about.Timer : about.Damage) = enemy.Damage().Value();
    return about;
}

DescriptionModel GetObstacleModel(const ObstacleModel& hazard, UnitLooks& looks) {
    Random chance(1);
    return {.Title = hazard.Title,
            .Description = hazard.Description,
            .Image = "portrait:" + looks.Obstacle(hazard.Type, "", 0, chance).Figure,
            .Damage = hazard.AttackDamage,
            .DamageIcon = hazard.Type == ObstacleType::LightningStella ? "bolt" : "flame"};
}

std::optional<DescriptionModel> GetDescriptionModel(ITileMapObject& object, UnitLooks& looks) {
    if (auto* enemy = As<EnemyController>(&object)) {
        const EnemyType type = enemy->Model().Type();
        if (type != EnemyType::Wall && type != EnemyType::Bomb) return GetEnemyModel(*enemy, looks);
    }
    if (const auto* obstacle = As<ObstaclePresenter>(&object)) {
        const ObstacleType type = obstacle->Model().Type;
        if (type == ObstacleType::LightningStella || type == ObstacleType::FireDragon)
            return GetObstacleModel(obstacle->Model(), looks);
    }
    return {};
}

}   // namespace battle
