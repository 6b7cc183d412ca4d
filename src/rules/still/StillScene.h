/*
 * Implements the battle's view and scene interfaces with bodies that draw nothing, so that the
 * rules can run without rendering. The views are put together by inheritance from shared parts:
 * one keeps a grid position and a rotation, the others take effects, looping animations and damage
 * marks. Asynchronous calls answered in place return a task that is already done, so an awaiting
 * caller goes straight on. What is kept is what the rules can read back: position, rotation, size
 * and direction. The scene is its own set of factories and services, so references from its
 * accessors are good only while the scene lives.
 */
#pragma once
// A battle without a picture: every view completes at once, so that only the rules take time. For simulated fights in
// tests, benchmarks and balancing.
#include "rules/view/IBattleScene.h"

namespace battle {

/// Stands where it is put and faces where it looks; walks and jumps arrive at once.
class StillUnitView : public virtual ITileMapMovableView {
public:
    // Grid X and Z are taken over one to one at height 0: grid (3, 2) gives (3, 0, 2). Worked out
    // on each call, so a new index position shows at once.
    WorldPoint Position() const override { return {_position.X, 0, _position.Z}; }
    WorldRotation Rotation() const override { return _rotation; }
    // Turns the unit vector along Z by the current rotation, so it follows each change of the
    // rotation without a field of its own.
    WorldPoint Forward() const override { return _rotation * WorldPoint(0, 0, 1); }
    // Leaves the rotation alone: a unit that is put elsewhere goes on facing the way it did.
    void SetIndexPosition(GridPoint position) override { _position = position; }
    // Only the difference counts: seen from (1, 1), a target at (4, 1) gives the direction (3, 0).
    // A target on the unit's own position gives (0, 0).
    void LookAt(const TileMapRectTransform& target) override { Turn(target.FloatPosition - _position); }
    void LookAt(TilePosition target, bool towardsZAxis) override;
    // The rotation stays exactly as the last look left it; it is not snapped to a side.
    void AlignToClosestSide() override {}
    Task<> MoveAsync(GridPoint target, float speed, CancellationToken ct) override;
    Task<> JumpAsync(GridPoint target, ITimeModel& time, CancellationToken ct) override;

private:
    // Takes a direction, not a place: callers subtract the unit's own position first.
    void Turn(GridPoint direction);
    GridPoint _position;
    // A rotation of length one rather than all zeros, so that Forward has a direction to give
    // before the unit has looked anywhere.
    WorldRotation _rotation{1, 0, 0, 0};
};

/// Shows nothing, and runs the actions it is given.
class StillEffects : public virtual IEffectPresenter {
public:
    Ref<IEffectHandler> PlayEffectAsync(std::string_view effectId, CancellationToken ct,
                                        EffectParameters parameters) override;
    // The overloads differ in what the effect is tied to: a tile transform, a world point, a scene
    // object or a named transform. The last two take no rotation.
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, const TileMapRectTransform& position,
                                                std::optional<WorldRotation> rotation, CancellationToken ct,
                                                EffectParameters parameters) override;
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, const WorldPoint& location,
                                                std::optional<WorldRotation> rotation, CancellationToken ct,
                                                EffectParameters parameters) override;
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, platform::SceneObject& parent,
                                                CancellationToken ct, EffectParameters parameters) override;
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, std::string_view transformId,
                                                CancellationToken ct, EffectParameters parameters) override;
};

// Keeps no record of what runs, so starts and stops may come unpaired, repeated or in any order.
class StillLoops : public virtual IAnimationsPresenter {
public:
    void StartMoveAnimation() override {}
    void StopMoveAnimation() override {}
    void StartStunAnimation() override {}
    void StopStunAnimation() override {}
    void StartRollAnimation() override {}
    void StopRollAnimation() override {}
};

// The parts inherit their interfaces virtually. An interface that every path inherits that way is
// one shared subobject, so the body from a part serves the whole view; with plain inheritance it
// would be there twice and calls would be ambiguous.
class StillHeroView : public StillUnitView, public StillEffects, public StillLoops, public virtual IHeroView {
public:
    void StartFastMoveAnimation() override {}
    void StopFastMoveAnimation() override {}
    // The single source of the hero's PlayingAnimation results: the methods below pass on what it
    // returns, so a change here changes them all, from the massive attack to the block pose.
    PlayingAnimation AttackAnimation() override;
    PlayingAnimation MassiveAttackAnimation() override { return AttackAnimation(); }
    PlayingAnimation AttackCast1Animation() override { return AttackAnimation(); }
    PlayingAnimation AttackCast2Animation() override { return AttackAnimation(); }
    PlayingAnimation TitanAttackAnimation() override { return AttackAnimation(); }
    PlayingAnimation SelfCastAnimation() override { return AttackAnimation(); }
    PlayingAnimation ThrowAnimation() override { return AttackAnimation(); }
    PlayingAnimation JumpAnimation() override { return AttackAnimation(); }
    PlayingAnimation KickAnimation() override { return AttackAnimation(); }
    PlayingAnimation StrongAttackAnimation() override { return AttackAnimation(); }
    PlayingAnimation MockeryAnimation() override { return AttackAnimation(); }
    PlayingAnimation ExileAnimation() override { return AttackAnimation(); }
    PlayingAnimation PrayAnimation() override { return AttackAnimation(); }
    PlayingAnimation BlockPoseTransitionAnimation() override { return AttackAnimation(); }
    Task<> DeathAnimation() override { return Task<>::Done(); }
    // The token is not looked at: a call with a cancelled one also completes normally instead of
    // raising.
    Task<> DamageAnimation(CancellationToken) override { return Task<>::Done(); }
    Task<> BlockAnimation(bool, CancellationToken) override { return Task<>::Done(); }

    // The presenter is not kept, so the view never calls back into it and sets no demand on its
    // lifetime.
    void SetPresenter(HeroPresenter&) override {}
    Task<> PlaySpawn(TilePosition, CancellationToken) override { return Task<>::Done(); }
    Task<> TryPlayDamageEffect(int, CancellationToken) override { return Task<>::Done(); }
    Task<> PlayHealEffect(CancellationToken) override { return Task<>::Done(); }
    Task<> ResurrectAsync() override { return Task<>::Done(); }
    Task<> CompleteBattle(LevelResult, CancellationToken) override { return Task<>::Done(); }
    // The pose is not stored; nothing here can tell later which one was set.
    Task<> SetFightPose(FightPose) override { return Task<>::Done(); }
    Task<> ShootFireballAsync(WorldPoint) override { return Task<>::Done(); }
    // Calls nothing on the effect handler. Only the reference passed by value is given up, so
    // ending the effect is left to its other holders.
    Task<> ThrowAsync(TileMapRectTransform, Ref<ISpawnedEffectHandler>) override { return Task<>::Done(); }
};

/// No marked tiles.
class StillDamageMarker : public virtual IEnemyDamageMarker {
public:
    // The tiles are not copied, so the span need not outlive the call, and hiding without showing
    // first does no harm.
    void ShowDelayDamage(std::span<const TilePosition>) override {}
    void TryHideDelayDamage() override {}
    void ShowDamageArea(const TileMapArea&) override {}
    void TryHideDamageArea() override {}
    void ShowFireballDelayDamage(const TileMapArea&) override {}
    void HideFireballDelayDamage() override {}
};

// Unlike the hero view it takes damage marks and has a size in tiles, which is fixed at
// construction.
class StillEnemyView : public StillUnitView,
                       public StillEffects,
                       public StillLoops,
                       public StillDamageMarker,
                       public virtual IEnemyView {
public:
    // One tile unless told otherwise. There is no setter, so a larger enemy must get its size
    // here.
    explicit StillEnemyView(GridSize size = {1, 1}) noexcept : _size(size) {}
    void StartSpinAnimation() override {}
    void StopSpinAnimation() override {}
    // Takes a token, unlike the hero's method of this name. The two methods below move theirs into
    // it, so all three give the same kind of result.
    PlayingAnimation AttackAnimation(CancellationToken ct) override;
    PlayingAnimation PlayAbility(CancellationToken ct) override { return AttackAnimation(std::move(ct)); }
    // The number is ignored: asking for animation 0 or 3 makes no difference.
    PlayingAnimation PlayAdditionalAnimationAsync(int, CancellationToken ct) override {
        return AttackAnimation(std::move(ct));
    }
    Task<> SpawnAnimationAsync(CancellationToken) override { return Task<>::Done(); }
    Task<> DamageAnimation(CancellationToken) override { return Task<>::Done(); }
    Task<> BlockAnimation(bool, CancellationToken) override { return Task<>::Done(); }
    Task<> DeathAnimation(CancellationToken, bool) override { return Task<>::Done(); }
    Task<> VictoryAnimation() override { return Task<>::Done(); }
    Task<> ShootArrowAsync(WorldPoint, CancellationToken) override { return Task<>::Done(); }
    Task<> ShootFireballAsync(WorldPoint, CancellationToken) override { return Task<>::Done(); }
    Task<> ThrowKnifeAsync(WorldPoint, CancellationToken) override { return Task<>::Done(); }

    GridSize Size() const override { return _size; }
    void SetPresenter(IPresentableEnemy&) override {}
    Task<> TryPlayDamageEffect(int, CancellationToken) override { return Task<>::Done(); }
    Task<> TryPlayHealEffect(int, CancellationToken) override { return Task<>::Done(); }
    void EnableView() override {}
    void DisableView() override {}
    void SetActiveShadow(bool) override {}
    void StopAnimation() override {}
    float AdditionalAnimationTimeOut() const override { return 0; }
    // Not zero, unlike the timeout above: a caller that divides a distance by this speed gets a
    // finite time.
    float AdditionalRangeAttackMoveSpeed() const override { return 7; }
    // The view holds nothing that needs releasing, so it can be called more than once and Size
    // still answers afterwards.
    void Dispose() override {}

private:
    GridSize _size;
};

// Has a position and takes effects and damage marks, but no looping animations.
class StillObstacleView : public StillUnitView,
                          public StillEffects,
                          public StillDamageMarker,
                          public virtual IObstacleView {
public:
    // The direction is a value of its own, apart from the rotation: LookAt does not change it.
    explicit StillObstacleView(DirectionType direction = DirectionType::None) noexcept : _direction(direction) {}
    DirectionType Direction() const override { return _direction; }
    // Must agree with GetSize of the scene, which gives one tile for every obstacle type; change
    // both together.
    GridSize Size() const override { return {1, 1}; }
    Task<> PlayEntryEffectAsync(CancellationToken) override { return Task<>::Done(); }
    void Dispose() override {}

private:
    DirectionType _direction;
};

/// The scene and all its services.
class StillScene : public virtual IBattleScene,
                   public virtual IHeroViewFactory,
                   public virtual IEnemyViewFactory,
                   public virtual IObstacleViewFactory,
                   public virtual IAreaMarkerFactory,
                   public virtual IPathDrawer,
                   public virtual IRewardDropper,
                   public virtual ITileToScreenPoint,
                   public virtual IBattleSounds,
                   public virtual IBattleSoundController {
public:
    // Keeps none of its arguments, so they need not outlive the call and Unbind has nothing to
    // undo.
    Task<> Bind(ITileMap&, const DungeonVisual&, IPlayerInput&, ITimeModel&) override { return Task<>::Done(); }
    void Unbind() override {}
    void Dispose() override {}
    // This and the accessors below return the scene itself under another interface. No ownership
    // passes to the caller.
    IHeroViewFactory& HeroViewFactory() override { return *this; }
    IEnemyViewFactory& EnemyViewFactory() override { return *this; }
    IObstacleViewFactory& ObstacleViewFactory() override { return *this; }
    IAreaMarkerFactory& AreaMarkerFactory() override { return *this; }
    IPathDrawer& PathDrawer() override { return *this; }
    IRewardDropper& RewardDropper() override { return *this; }
    ITileToScreenPoint& TileToScreenPoint() override { return *this; }
    IBattleSounds& Sounds() override { return *this; }
    IBattleSoundController& Music() override { return *this; }
    void ShowTileMarker(TilePosition) override {}
    void HideTileMarker() override {}

    // The three overloads come from three factory interfaces and are told apart by their
    // arguments. The scene has no field to keep a view in, so the returned reference is what holds
    // it.
    Ref<IHeroView> GetView(const HeroLook& look) override;
    Ref<IEnemyView> GetView(EnemyType type, EnemyMode mode) override;   // kings and the like are two by two tiles large
    Ref<IObstacleView> GetView(const ObstacleSpawnInfo& spawnInfo) override;
    GridSize GetSize(ObstacleType) override { return {1, 1}; }
    // There is no list of views to remove it from; the view lives on while someone holds a
    // reference.
    void DestroyView(IObstacleView&) override {}

    Ref<IAreaMarkerView> GetAreaMarker(MarkType type, MarkLayer layer) override;
    void DrawPath(const TileMapRectTransform&, TilePosition, int) override {}
    void ClearPath() override {}
    void DrawFinish(WorldPoint, float) override {}
    void ClearFinish() override {}
    // The rewards are neither changed nor passed on here, so crediting them cannot depend on this
    // call.
    void DropReward(const TileMapRectTransform&, const DungeonRewards&, CancellationToken) override {}

    // Every tile lands on the same point (0, 0), so screen points cannot tell tiles apart.
    glm::vec2 TileScreenPoint(const ITile&) const override { return glm::vec2(0); }
    glm::vec2 FloatTileToScreen(GridPoint) const override { return glm::vec2(0); }
    // The same empty value for every point: going from a tile to the screen and back does not
    // return the tile.
    TileTouchData ScreenPointToTile(glm::vec2) const override { return {}; }
    // Null even for a point that lies on a tile, so callers have to check before they use the
    // result.
    ITile* WorldToTile(WorldPoint) const override { return nullptr; }

    void PlaySound(std::string_view, CancellationToken) override {}
    Task<> PlaySoundAsync(std::string_view, CancellationToken) override { return Task<>::Done(); }
    Ref<IDisposable> StartLoop(std::string_view) override;
    void Play() override {}
    void Stop() override {}
};

}   // namespace battle
