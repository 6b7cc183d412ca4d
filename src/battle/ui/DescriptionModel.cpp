/*
 * Turns an object on the map into the text and numbers the player may read. Enemies are tried
 * first, then obstacles, and whatever matches neither gives nothing.
 */
#include "battle/ui/DescriptionModel.h"

#include "rules/enemies/EnemyController.h"
#include "rules/enemies/EnemyType.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/hazards/Obstacles.h"

namespace battle {

std::optional<DescriptionModel> GetDescriptionModel(ITileMapObject& object) {
    if (auto* enemy = As<EnemyController>(&object)) {
        const IEnemyModel& model = enemy->Model();
        if (model.Type() == EnemyType::Wall || model.Type() == EnemyType::Bomb) return {};
        DescriptionModel about{.Title = model.Title(), .Description = model.Description()};
        about.Hp = {enemy->HealthModel().CurrentHealth(), enemy->HealthModel().MaxHealth()};
        // This is the regained amount with its bonus, not the points left now. Just below, a
        // chest's damage value goes to Timer instead, and its Damage stays empty.
        about.Speed = enemy->MovementPoints().RegenWithBonus();
        (model.Type() == EnemyType::Chest ? about.Timer : about.Damage) = enemy->Damage().Value();
        return about;
    }
    if (const auto* obstacle = As<ObstaclePresenter>(&object)) {
        const ObstacleModel& model = obstacle->Model();
        // Of the obstacles, these two kinds alone have a description.
        if (model.Type != ObstacleType::LightningStella && model.Type != ObstacleType::FireDragon) return {};
        return DescriptionModel{.Title = model.Title, .Description = model.Description, .Damage = model.AttackDamage};
    }
    return {};
}

}   // namespace battle
