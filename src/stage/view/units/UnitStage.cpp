/*
 * Holds what the views of one battle share, and two helpers that give back what they took: a
 * pooled object and a looped sound. A strike stores its direction, and the landing that follows
 * nudges the camera along it.
 */
#include "stage/view/units/UnitStage.h"

#include <array>

#include "platform/world/FigureView.h"
#include "platform/world/World.h"
#include "rules/Enums.h"
#include "stage/view/scene/AreaMarkers.h"
#include "stage/view/scene/BoardCamera.h"

namespace battle {

namespace {
constexpr std::array kOfEnemies = {MarkType::EnemyAim, MarkType::EnemyDamage, MarkType::Fireball};
constexpr std::array kOfObstacles = {MarkType::EnemyDamage, MarkType::EnemyAim, MarkType::StellaAim,
                                     MarkType::DragonAim};
constexpr int kHeavyDamage = 12;   // from here on its number is larger too, see templates/effects
}   // namespace

UnitStage::UnitStage(const SceneParts& parts)
    : Parts(parts),
      EnemyMarkers(New<DamageAreaMarkersController>(parts.MarkerFactory, MarkLayer::Enemy, kOfEnemies)),
      ObstacleMarkers(New<DamageAreaMarkersController>(parts.MarkerFactory, MarkLayer::DamageArea, kOfObstacles)),
      _sounds(parts.Sounds),
      _scene(parts.Stage),
      _camera(parts.Camera) {}

// Defined here, where the marker controllers are complete types; the header just declares them.
UnitStage::~UnitStage() = default;

platform::RoomView* UnitStage::Room() const { return _scene ? _scene->GetInChildren<platform::RoomView>() : nullptr; }

void UnitStage::Land(int damage) {
    // 11 damage gives the light nudge, 12 the heavy one. Before the first Strike the direction is
    // (0, 0, 1).
    if (_camera) _camera->Nudge(_blow, damage >= kHeavyDamage);
}

RentedObject::RentedObject(UnitStage& stage, std::string templateName)
    : _stage(stage),
      _template(std::move(templateName)),
      _object(stage.Parts.ObjectPool.Rent(_template, &stage.Parts.Stage)) {}

RentedObject::~RentedObject() {
    if (_object) _stage->Parts.ObjectPool.Return(_template, *_object);
}

void LoopSound::Start(IBattleSounds& sounds, const std::string& eventPath) {
    // Comes before the test, so an empty path also ends the old loop.
    Stop();
    if (!eventPath.empty()) _sound = sounds.StartLoop(eventPath);
}

void LoopSound::Stop() {
    // The member is emptied before Dispose, so a second Stop finds nothing to do.
    if (const auto sound = std::exchange(_sound, nullptr)) sound->Dispose();
}

}   // namespace battle
