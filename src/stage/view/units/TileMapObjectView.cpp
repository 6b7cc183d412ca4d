/*
 * Places, turns and moves what stands on the map, turning grid positions into world points through
 * the stage's TileMapView. Enter has to come first: it stores the stage that the placing, turning
 * and moving read, and gives the effect presenter its pool. Effects are passed on to that
 * presenter. The movable view adds walking, jumping, rolling and throwing as coroutines, and pairs
 * its walking and rolling flags with looped sounds.
 */
#include "stage/view/units/TileMapObjectView.h"

#include <cmath>

#include "platform/tween/Tweens.h"
#include "rules/ITimeModel.h"
#include "rules/units/Unit.h"
#include "stage/view/scene/TileMapView.h"
#include "stage/view/units/ArcTrajectoryMovementUtils.h"

namespace battle {

void TileMapObjectView::Enter(UnitStage& stage) {
    _stage = Ref(stage);
    _effectPresenter->Initialize(stage.Parts.ObjectPool);
}

Frames& TileMapObjectView::GetFrames() const noexcept { return GetScene().GetFrames(); }

// Puts the object there at once, without a tween; MoveAsync is the gradual way.
void TileMapObjectView::SetIndexPosition(GridPoint position) {
    Owner().Place().SetPosition(_stage->Parts.TileMapView.IndexToWorldPosition(position));
}

void TileMapObjectView::LookAt(const TileMapRectTransform& target) {
    Face(_stage->Parts.TileMapView.IndexToWorldPosition(target.FloatPosition) - Position());
}

void TileMapObjectView::LookAt(TilePosition target, bool towardsZAxis) {
    WorldPoint direction = _stage->Parts.TileMapView.IndexToWorldPosition(target.ToVector2()) - Position();
    // Without x the view looks straight along the z axis: a direction of (2, 0, -3) becomes (0, 0,
    // -3).
    if (towardsZAxis) direction.x = 0;
    Face(direction);
}

void TileMapObjectView::Face(WorldPoint direction) {
    // A target that is higher or lower must not tilt the figure, so the height is dropped.
    direction.y = 0;
    Owner().Place().LookAlong(direction);
}

// Snaps each angle to a multiple of 90. 100 degrees give 10000 / 9000 = 1.11, so 1 and 90 degrees;
// 45 gives 0.5, so 0; 135 gives 1.5, so 2 and 180 degrees. The inner rounding to hundredths
// removes the float noise that would otherwise tip a half to the wrong side.
void TileMapObjectView::AlignToClosestSide() {
    const glm::vec3 angles = Owner().Place().EulerAngles();
    // Halves go to the even side, also when they come back as 45.000004 degrees.
    const auto snap = [](float angle) { return std::nearbyint(std::round(angle * 100) / 9000) * 90; };
    Owner().Place().SetEulerAngles({snap(angles.x), snap(angles.y), snap(angles.z)});
}

// The range is in degrees. The turn is multiplied onto the present rotation, so a second call adds
// to the first.
void TileMapObjectView::TurnAtRandom(glm::vec2 fromTo) {
    const float angle = _stage->Chance.Range(fromTo.x, fromTo.y);
    Owner().Place().SetRotation(Rotation() * glm::angleAxis(glm::radians(angle), WorldPoint(0, 1, 0)));
}

// Replaces the local rotation instead of adding to it: a drawn 3 gives 270 degrees, whatever the
// view faced before.
void TileMapObjectView::TurnToRandomSide() {
    const float angle = 90.f * static_cast<float>(_stage->Chance.Below(4));
    Owner().Place().SetLocalRotation(glm::angleAxis(glm::radians(angle), WorldPoint(0, 1, 0)));
}

Ref<IEffectHandler> TileMapObjectView::PlayEffectAsync(std::string_view effectId, CancellationToken ct,
                                                       EffectParameters parameters) {
    return _effectPresenter->PlayEffectAsync(effectId, std::move(ct), std::move(parameters));
}
Ref<ISpawnedEffectHandler> TileMapObjectView::SpawnEffectAsync(std::string_view effectId,
                                                               const TileMapRectTransform& position,
                                                               std::optional<WorldRotation> rotation,
                                                               CancellationToken ct, EffectParameters parameters) {
    // Map positions become world points here, and the overload for world points does the rest.
    const WorldPoint place = _stage->Parts.TileMapView.IndexToWorldPosition(position.FloatPosition);
    return SpawnEffectAsync(effectId, place, rotation, std::move(ct), std::move(parameters));
}
Ref<ISpawnedEffectHandler> TileMapObjectView::SpawnEffectAsync(std::string_view effectId, const WorldPoint& location,
                                                               std::optional<WorldRotation> rotation,
                                                               CancellationToken ct, EffectParameters parameters) {
    return _effectPresenter->SpawnEffectAsync(effectId, location, rotation, std::move(ct), std::move(parameters));
}
Ref<ISpawnedEffectHandler> TileMapObjectView::SpawnEffectAsync(std::string_view effectId, platform::SceneObject& parent,
                                                               CancellationToken ct, EffectParameters parameters) {
    return _effectPresenter->SpawnEffectAsync(effectId, parent, std::move(ct), std::move(parameters));
}
Ref<ISpawnedEffectHandler> TileMapObjectView::SpawnEffectAsync(std::string_view effectId, std::string_view transformId,
                                                               CancellationToken ct, EffectParameters parameters) {
    return _effectPresenter->SpawnEffectAsync(effectId, transformId, std::move(ct), std::move(parameters));
}

Task<> TileMapMovableView::MoveAsync(GridPoint target, float speed, CancellationToken ct) {
    ct.ThrowIfCancelled();
    // A speed of zero or less asks for the normal walk, scaled by the battle's time: at a scale of
    // 2 it is twice WalkSpeed. A positive speed is taken as it is, without the scale.
    if (speed <= 0) speed = Unit::WalkSpeed * co_await Stage().Parts.BattleTime.RunningTimeScaleAsync(ct);
    co_await _tweens.MoveAtSpeed(Owner(), Stage().Parts.TileMapView.IndexToWorldPosition(target), speed, ct);
    // A cancel during the tween reaches the caller as an exception, even if the tween itself just
    // ends.
    ct.ThrowIfCancelled();
}

Task<> TileMapMovableView::JumpAsync(GridPoint target, ITimeModel& time, CancellationToken ct) {
    constexpr float kHeight = 1.2f, kSeconds = 0.4f, kRest = 0.2f;
    const float pace = co_await time.RunningTimeScaleAsync(ct);
    const WorldPoint to = Stage().Parts.TileMapView.IndexToWorldPosition(target);
    co_await _tweens.Jump(Owner(), to, kHeight / pace, kSeconds, ct);
    // Whatever scale the jump leaves behind, the view stands at full size before it rests.
    Owner().Place().SetLocalScale(WorldPoint(1));
    // The rest shrinks with the pace: at 2 it lasts 0.1 instead of 0.2 seconds.
    co_await GetFrames().DelayAsync(kRest / pace, ct);
}

// Starting twice leaves one loop, since LoopSound stops the old sound before it starts another.
void TileMapMovableView::StartMoveAnimation() {
    _moving.Start(Sounds(), MoveSound());
    States().SetMove(true);
}
void TileMapMovableView::StopMoveAnimation() {
    _moving.Stop();
    States().SetMove(false);
}
void TileMapMovableView::StartRollAnimation() {
    // Walking just sets its flag, but a roll first stops the animation, and does so before its own
    // flag is set.
    States().StopAnimation();
    _rolling.Start(Sounds(), RollSound());
    States().SetRoll(true);
}
void TileMapMovableView::StopRollAnimation() {
    _rolling.Stop();
    States().SetRoll(false);
}

// Silences both loops and leaves the animation flags alone. It may be called when neither is
// heard.
void TileMapMovableView::StopLoops() {
    _moving.Stop();
    _rolling.Stop();
}

// No coroutine itself: it hands back the task of the throw, which owns the handle and the token
// from then on.
Task<> TileMapMovableView::FlyAsync(platform::Handle<platform::SceneObject> object, WorldPoint target,
                                    CancellationToken ct) const {
    constexpr float kSpeed = 6, kAngle = 15;
    return ArcTrajectoryMovementUtils::ThrowAsync(std::move(object), target, kSpeed, kAngle, std::move(ct),
                                                  Stage().Parts.BattleTime);
}

Task<> TileMapMovableView::ThrowFromHandAsync(std::string templateName, WorldPoint target) {
    // The ball lives in the coroutine's frame and goes back to the pool when the flight ends, also
    // by an exception. The name is taken by value because the caller's string may be gone by then.
    const RentedObject ball(Stage(), std::move(templateName));
    const auto& hand = _effectPresenter->GetTransformPreset("hand").Place();
    ball->Place().SetPosition(hand.Position());
    ball->Place().SetRotation(hand.Rotation());
    // The glow is optional and not awaited, so the flight starts without waiting for it.
    if (auto* glow = ball->Get<EffectPlayer>()) ForgetCosmetic(glow->ShowAsync({}, {}), "a flying ball");
    co_await FlyAsync(ball.Object(), target, {});
}

}   // namespace battle
