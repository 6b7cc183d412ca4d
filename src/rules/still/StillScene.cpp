/*
 * Provides a battle scene that draws and plays nothing, so the rules can run without waiting for
 * anything to be shown. Animations and moves finish at once, and markers and sounds do nothing.
 * What the rules build on is kept: units have a position and a rotation, and actions passed along
 * with an effect still run. `StillScene` hands out the views.
 */
#include "rules/still/StillScene.h"

#include <cmath>

#include "rules/EnemyType.h"
#include "rules/hazards/Obstacles.h"

namespace battle {

namespace {

class StillAnimation final : public virtual IPlayingAnimationHandle {
public:
    // Finished for whatever event is asked, so code that waits for the moment of a hit goes on at
    // once.
    Task<> WaitEvent(AnimationEventType, CancellationToken) override { return Task<>::Done(); }
    Task<> EndOfAnimation() override { return Task<>::Done(); }
    void Dispose() override {}
};

// Takes the parameters by value, as the coroutine's copy must outlive the caller's while an action
// is awaited.
Task<> RunActions(EffectParameters parameters) {
    for (const auto& [name, value] : parameters.Values()) {
        // The pointer form of `any_cast` gives null for another type, so plain values such as a
        // stun's `duration` are skipped. Actions run one after another.
        if (const auto* action = std::any_cast<EffectAction>(&value)) co_await (*action)();
    }
}

class StillEffect final : public virtual ISpawnedEffectHandler {
public:
    explicit StillEffect(const EffectParameters& parameters)
        : _showing(parameters.Values().empty() ? Task<>::Done() : RunActions(parameters)) {}
    // Returns the task made in the constructor, so asking twice doesn't run the actions twice.
    Task<> ShowingEnds() override { return _showing; }
    void DisposeAfterShow() override {}
    Task<> TriggerEventAsync(std::string) override { return Task<>::Done(); }
    void Dispose() override {}
    void Detach() override {}
    void SetRotation(WorldRotation) override {}
    // There is no object in a scene, so callers must cope with null.
    platform::SceneObject* SceneObject() const override { return nullptr; }

private:
    Task<> _showing;
};

class StillMarker final : public virtual IAreaMarkerView {
public:
    void MarkTiles(std::span<const TilePosition>) override {}
    void Clear() override {}
    void SetType(MarkType) override {}
    void Dispose() override {}
};

class Silence final : public virtual IDisposable {
public:
    void Dispose() override {}
};

}   // namespace

void StillUnitView::LookAt(TilePosition target, bool towardsZAxis) {
    GridPoint direction = target.ToVector2() - _position;
    // From (1, 1) to (3, 4) the direction is (2, 3) and becomes (0, 3), straight along Z.
    if (towardsZAxis) direction.X = 0;
    Turn(direction);
}

void StillUnitView::Turn(GridPoint direction) {
    // Without a direction `atan2` would give 0 and turn the unit towards +Z; this keeps its
    // rotation.
    if (direction == GridPoint{}) return;
    // X comes first because the angle is measured from +Z: (0, 1) gives 0 and (1, 0) gives 90
    // degrees.
    _rotation = glm::angleAxis(std::atan2(direction.X, direction.Z), WorldPoint(0, 1, 0));
}

Task<> StillUnitView::MoveAsync(GridPoint target, float, CancellationToken ct) {
    // Checked before the position changes, so a cancelled move leaves the unit where it was.
    ct.ThrowIfCancelled();
    _position = target;
    co_return;
}

Task<> StillUnitView::JumpAsync(GridPoint target, ITimeModel&, CancellationToken ct) {
    // The 1 has no effect, as `MoveAsync` ignores that parameter.
    return MoveAsync(target, 1, std::move(ct));
}

Ref<IEffectHandler> StillEffects::PlayEffectAsync(std::string_view, CancellationToken, EffectParameters parameters) {
    return New<StillEffect>(parameters);
}
Ref<ISpawnedEffectHandler> StillEffects::SpawnEffectAsync(std::string_view, const TileMapRectTransform&,
                                                          std::optional<WorldRotation>, CancellationToken,
                                                          EffectParameters parameters) {
    return New<StillEffect>(parameters);
}
Ref<ISpawnedEffectHandler> StillEffects::SpawnEffectAsync(std::string_view, const WorldPoint&,
                                                          std::optional<WorldRotation>, CancellationToken,
                                                          EffectParameters parameters) {
    return New<StillEffect>(parameters);
}
Ref<ISpawnedEffectHandler> StillEffects::SpawnEffectAsync(std::string_view, platform::SceneObject&, CancellationToken,
                                                          EffectParameters parameters) {
    return New<StillEffect>(parameters);
}
Ref<ISpawnedEffectHandler> StillEffects::SpawnEffectAsync(std::string_view, std::string_view, CancellationToken,
                                                          EffectParameters parameters) {
    return New<StillEffect>(parameters);
}

PlayingAnimation StillHeroView::AttackAnimation() { return PlayingAnimation::FromResult(New<StillAnimation>()); }
PlayingAnimation StillEnemyView::AttackAnimation(CancellationToken) {
    return PlayingAnimation::FromResult(New<StillAnimation>());
}

Ref<IHeroView> StillScene::GetView(const HeroLook&) { return New<StillHeroView>(); }

Ref<IEnemyView> StillScene::GetView(EnemyType type, EnemyMode) {
    const bool isLarge =
        type == EnemyType::UndeadKing || type == EnemyType::MineLord || type == EnemyType::DemonFattyBoss;
    // The three types above cover 2 by 2 tiles, the others one.
    return New<StillEnemyView>(isLarge ? GridSize{2, 2} : GridSize{1, 1});
}

Ref<IObstacleView> StillScene::GetView(const ObstacleSpawnInfo& spawnInfo) {
    return New<StillObstacleView>(spawnInfo.Direction);
}

Ref<IAreaMarkerView> StillScene::GetAreaMarker(MarkType, MarkLayer) { return New<StillMarker>(); }

// Returns an object instead of null, so the caller can dispose of it like a real loop.
Ref<IDisposable> StillScene::StartLoop(std::string_view) { return New<Silence>(); }

}   // namespace battle
