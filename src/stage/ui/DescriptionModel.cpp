#include "stage/ui/DescriptionModel.h"

#include "looks/UnitLooks.h"
#include "rules/EnemyType.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/hazards/Obstacles.h"

namespace battle {

std::optional<DescriptionModel> GetDescriptionModel(ITileMapObject& object, UnitLooks& looks) {
    Random chance(1);   // of several looks always the same
    if (auto* enemy = As<EnemyController>(&object)) {
        const IEnemyModel& model = enemy->Model();
        if (model.Type() == EnemyType::Wall || model.Type() == EnemyType::Bomb) return {};
        DescriptionModel about{.Title = model.Title(), .Description = model.Description()};
        const EnemyMode mode = model.EnemyMode();
        about.Image = "portrait:" + looks.Enemy(model.Type(), mode, "", chance).FigureOf(mode);
        if (mode == EnemyMode::Elite) about.SpecialTitle = "KEY_ENEMY_ELITE_TEXT";
        about.Statuses = enemy->HeldStatuses();
        about.Hp = {enemy->HealthModel().CurrentHealth(), enemy->HealthModel().MaxHealth()};
        about.Speed = enemy->MovementPoints().RegenWithBonus();
        (model.Type() == EnemyType::Chest ? about.Timer : about.Damage) = enemy->Damage().Value();
        return about;
    }
    if (const auto* obstacle = As<ObstaclePresenter>(&object)) {
        const ObstacleModel& model = obstacle->Model();
        if (model.Type != ObstacleType::LightningStella && model.Type != ObstacleType::FireDragon) return {};
        return DescriptionModel{.Title = model.Title,
                                .Description = model.Description,
                                .Image = "portrait:" + looks.Obstacle(model.Type, "", 0, chance).Figure,
                                .Damage = model.AttackDamage};
    }
    return {};
}

}   // namespace battle
