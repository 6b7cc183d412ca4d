/*
 * Decides what happens to an object that has entered a hazard's tile. Each handler casts the
 * object to the ability it needs and returns false when it leaves the object alone; otherwise it
 * stops a unit's move animation, acts, and returns true when all has ended. Mine and trap run
 * effect and damage side by side, and the mine then takes itself out of the battle through its
 * controller.
 */
#include "rules/hazards/EntryHazards.h"

#include "base/tasks/Combine.h"
#include "rules/hazards/ObstaclesLifecycleController.h"
#include "rules/units/Unit.h"

namespace battle {

namespace {

void StopMoveAnimation(ITileMapObject& object) {
    if (auto* walker = As<Unit>(&object)) walker->StopMoveAnimation();
}

}   // namespace

Task<bool> IceEnvironmentPresenter::ObjectEntryAsync(TileMapRectTransform oldTransform, Ref<ITileMapObject> object,
                                                     CancellationToken ct) {
    auto* movable = As<ITileMapMovable>(object.Get());
    // Only objects of one tile roll on; one of 2 by 1 stays where it is.
    if (!movable || object->Size() != GridSize{1, 1}) co_return false;
    StopMoveAnimation(*object);
    co_await movable->RollForwardAsync(oldTransform, ct, 1);
    co_return true;
}

MineEnvironmentPresenter::MineEnvironmentPresenter(ITileMap& tileMap, ObstacleModel model, Ref<IObstacleView> view,
                                                   Ref<ITileMapObject> owner, ObstaclesLifecycleController& destroyer)
    : ObstaclePresenter(tileMap, std::move(model), std::move(view)),
      _obstacleOwner(owner),
      _obstacleDestroyer(destroyer) {}

Task<bool> MineEnvironmentPresenter::ObjectEntryAsync(TileMapRectTransform, Ref<ITileMapObject> object,
                                                      CancellationToken ct) {
    auto* damageable = As<IDamageable>(object.Get());
    if (!damageable || object.Get() == _obstacleOwner.Get()) co_return false;
    StopMoveAnimation(*object);
    const Task<> effect = ObstacleView().PlayEntryEffectAsync(ct);
    // Off the map before the damage starts, so that whatever the hit sets moving cannot step on
    // the same mine again. Its view stays for the effect.
    _obstacleDestroyer.RemoveFromMap(*this);
    const Task<> damage = damageable->InflictDamage({Model().AttackDamage, {}, EffectAttribute::Pure}, ct);
    co_await WhenAll(damage, effect);
    // This may drop the last reference to the mine, so no member may be used after it.
    _obstacleDestroyer.Destroy(*this);
    co_return true;
}

Task<bool> TrapEnvironmentPresenter::ObjectEntryAsync(TileMapRectTransform, Ref<ITileMapObject> object,
                                                      CancellationToken ct) {
    auto* damageable = As<IDamageable>(object.Get());
    if (!damageable) co_return false;
    const Task<> effect = ObstacleView().PlayEntryEffectAsync(ct);
    StopMoveAnimation(*object);
    // A dead object still springs the trap and its effect, but takes no damage.
    const Task<> damage = damageable->IsDead()
                              ? Task<>::Done()
                              : damageable->InflictDamage({Model().AttackDamage, {}, EffectAttribute::Pure}, ct);
    co_await WhenAll(damage, effect);
    co_return true;
}

}   // namespace battle
