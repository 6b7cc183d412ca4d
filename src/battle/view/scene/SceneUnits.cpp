/*
 * Builds heroes, enemies and obstacles as figures in the scene. FigureUnit lays a scene object and
 * an animator over a Still view: the base keeps the logical position and rotation, and the
 * overrides carry them to the object. Clips are started by state name and followed through
 * PlayingClip, which turns the animator's events into tasks. The factory methods of SceneUnits
 * choose figure, ring and size, and need the parts given to Initialize.
 */
#include "battle/view/scene/SceneUnits.h"

#include <cmath>

#include "battle/EnumText.h"
#include "battle/flow/ITurn.h"
#include "battle/map/Obstacles.h"
#include "battle/still/StillScene.h"
#include "battle/view/scene/TileMapView.h"
#include "engine/runtime/AsyncUpdate.h"
#include "platform/animator/FigureAnimator.h"
#include "platform/scene/Scene.h"
#include "platform/templates/Templates.h"
#include "platform/world/FigureView.h"

namespace battle {

namespace {

/// A clip under way. Its moments reach whoever waits for them.
class PlayingClip final : public virtual IPlayingAnimationHandle {
public:
    explicit PlayingClip(platform::FigureAnimator& animator)
        : _onMoment(animator.MomentReached.Subscribe([this](const std::string&) { _moment.TrySetResult(); })),
          _onEnd(animator.StateEnded.Subscribe([this](int) {
              // The end also releases whoever waits for a moment, so a clip without moments keeps
              // nobody waiting. TrySetResult lets later events pass without effect.
              _moment.TrySetResult();
              _end.TrySetResult();
          })) {}
    // The kind of event is not looked at: the first moment of the clip answers every wait.
    Task<> WaitEvent(AnimationEventType, CancellationToken ct) override { return _moment.GetTask().WaitAsync(ct); }
    Task<> EndOfAnimation() override { return _end.GetTask(); }
    void Dispose() override {}

private:
    CompletionSource<> _moment, _end;
    // Declared after the completion sources, so destroyed before them: no callback can reach a
    // source that is gone.
    Subscription _onMoment, _onEnd;
};

// `Still` is the base that holds the unit's state without a figure. Its version of a method runs
// first where the figure follows from that state.
template <class Still>
class FigureUnit : public Still {
public:
    template <class... Args>
    FigureUnit(const SceneParts& parts, const std::string& figure, platform::GroundRing ring, Args... args)
        : Still(args...), _map(parts.TileMapView), _object(parts.Stage.GetScene().Create(figure, &parts.Stage)) {
        // Kept inactive until the animator has its figure and its ring, so that the unit does not
        // appear half set up.
        _object->SetActive(false);
        auto& animator = static_cast<platform::FigureAnimator&>(
            *parts.ObjectPool.Rent("battle/PlainUnit", _object.Get()).template Get<platform::FigureAnimator>());
        animator.SetFigure(figure);
        animator.Owner().template Get<platform::FigureView>()->SetRing(ring);
        _animator = animator;
        _object->SetActive(true);
    }
    ~FigureUnit() override { Remove(); }

    WorldPoint Position() const override { return _object ? _object->Place().Position() : WorldPoint(0); }
    void SetIndexPosition(GridPoint position) override {
        Still::SetIndexPosition(position);
        if (_object) _object->Place().SetPosition(_map.IndexToWorldPosition(position));
    }
    void LookAt(const TileMapRectTransform& target) override {
        Still::LookAt(target);
        Turn();
    }
    void LookAt(TilePosition target, bool towardsZAxis) override {
        Still::LookAt(target, towardsZAxis);
        Turn();
    }
    Task<> MoveAsync(GridPoint target, float speed, CancellationToken ct) override {
        // The step captures the handle rather than the unit, and checks it each time, as the
        // object may be destroyed on the way.
        const auto object = _object;
        const WorldPoint from = Position(), to = _map.IndexToWorldPosition(target);
        const auto step = [object, from, to](float part) {
            if (object) object->Place().SetPosition(glm::mix(from, to, part));
        };
        // A distance of 6 at speed 4 takes 1.5 seconds. A speed of zero or less gives 0 seconds
        // instead of a division by zero.
        const float seconds = speed > 0 ? glm::distance(from, to) / speed : 0;
        co_await engine::AsyncUpdate::ProgressUpdateAsync(object->GetScene().GetFrames(), step, seconds, ct);
        // The logical position changes on arrival, so a cancelled move leaves the old one. The
        // base's version is enough, since the object already stands there.
        Still::SetIndexPosition(target);
    }
    // A jump is a straight slide at speed 4; the time model is not used.
    Task<> JumpAsync(GridPoint target, ITimeModel&, CancellationToken ct) override { return MoveAsync(target, 4, ct); }

    void StartMoveAnimation() override { SetFlag("Move", true); }
    void StopMoveAnimation() override { SetFlag("Move", false); }
    void StartStunAnimation() override { SetFlag("Stun", true); }
    void StopStunAnimation() override { SetFlag("Stun", false); }

protected:
    // Without an animator or controller the base's answer is used. The clip is made before
    // SetIndex, so that it is already listening when the state starts.
    PlayingAnimation Play(std::string_view state) {
        if (!_animator || !_animator->Controller()) return Still::AttackAnimation();
        const auto clip = New<PlayingClip>(*_animator);
        _animator->SetIndex(_animator->Controller()->IndexOf(state));
        return PlayingAnimation::FromResult(clip);
    }
    // Like Play, but the task ends with the clip; without an animator or controller it is done at
    // once.
    Task<> PlayWhole(std::string_view state) {
        if (!_animator || !_animator->Controller()) return Task<>::Done();
        const auto clip = New<PlayingClip>(*_animator);
        _animator->SetIndex(_animator->Controller()->IndexOf(state));
        return Keep(clip);
    }
    // The destructor, Dispose and an enemy's death may each come here for the same unit, hence the
    // test of the handle.
    void Remove() {
        if (_object) _object->Destroy();
    }

private:
    // The coroutine's own Ref keeps the clip, and with it the subscriptions, alive until the end.
    // Returning EndOfAnimation() directly would let the clip go with nobody left to complete the
    // task.
    static Task<> Keep(Ref<PlayingClip> clip) { co_await clip->EndOfAnimation(); }
    void Turn() {
        if (_object) _object->Place().SetRotation(Still::Rotation());
    }
    void SetFlag(std::string_view flag, bool on) {
        if (_animator) _animator->SetFlag(flag, on);
    }

    const TileMapView& _map;
    platform::Handle<platform::SceneObject> _object;
    platform::Handle<platform::FigureAnimator> _animator;
};

class PlainHero final : public FigureUnit<StillHeroView> {
public:
    using FigureUnit::FigureUnit;
    PlayingAnimation AttackAnimation() override { return Play("Attack"); }
    Task<> DamageAnimation() override { return PlayWhole("GetHit"); }
    Task<> DeathAnimation() override { return PlayWhole("Death"); }
    Task<> CompleteBattle(LevelResult result, CancellationToken) override {
        return result == LevelResult::Win ? PlayWhole("Victory") : Task<>::Done();
    }
};

class PlainEnemy final : public FigureUnit<StillEnemyView> {
public:
    PlainEnemy(const SceneParts& parts, const std::string& figure, GridSize size)
        : FigureUnit(parts, figure, platform::GroundRing::Foe, size),
          _markers(parts.MarkerFactory.GetAreaMarker(MarkType::EnemyAim, MarkLayer::Enemy)) {}
    PlayingAnimation AttackAnimation(CancellationToken) override { return Play("Attack"); }
    Task<> DamageAnimation(CancellationToken) override { return PlayWhole("GetHit"); }
    Task<> SpawnAnimationAsync(CancellationToken) override { return PlayWhole("Spawn"); }
    // No arrow flies: the target is ignored, and the shot lasts as long as the attack clip.
    Task<> ShootArrowAsync(WorldPoint, CancellationToken) override { return PlayWhole("Attack"); }
    Task<> DeathAnimation(CancellationToken, bool) override {
        // The object stays until the clip is over and is then destroyed. The hero's
        // DeathAnimation, by contrast, leaves its object in place.
        co_await PlayWhole("Death");
        Remove();
    }
    // Marks the tiles with this enemy's own marker, which Dispose gives up together with the
    // figure.
    void ShowDelayDamage(std::span<const TilePosition> tiles) override { _markers->MarkTiles(tiles); }
    void TryHideDelayDamage() override { _markers->Clear(); }
    void Dispose() override {
        _markers->Dispose();
        Remove();
    }

private:
    Ref<IAreaMarkerView> _markers;
};

// An obstacle has no animator, just a figure. No destructor destroys the scene object here, so
// Dispose has to be called, as DestroyView does.
class PlainObstacle final : public StillObstacleView {
public:
    PlainObstacle(const SceneParts& parts, const std::string& figure, const ObstacleSpawnInfo& spawn)
        : StillObstacleView(spawn.Direction),
          _map(parts.TileMapView),
          _object(parts.Stage.GetScene().Create(figure, &parts.Stage)) {
        parts.ObjectPool.Rent("battle/PlainThing", _object.Get()).Get<platform::FigureView>()->SetFigure(figure);
    }
    void SetIndexPosition(GridPoint position) override {
        StillObstacleView::SetIndexPosition(position);
        if (_object) _object->Place().SetPosition(_map.IndexToWorldPosition(position));
    }
    void Dispose() override {
        if (_object) _object->Destroy();
    }

private:
    const TileMapView& _map;
    platform::Handle<platform::SceneObject> _object;
};

}   // namespace

// The look is ignored, and every hero is the same knight. Calling any GetView before Initialize,
// or after Dispose, would dereference an empty optional.
Ref<IHeroView> SceneUnits::GetView(const HeroLook&) {
    return New<PlainHero>(*_parts, "Knight", platform::GroundRing::Hero);
}

Ref<IEnemyView> SceneUnits::GetView(EnemyType type, EnemyMode) {
    // These three take two tiles by two; all other enemies take one.
    const bool isLarge =
        type == EnemyType::UndeadKing || type == EnemyType::MineLord || type == EnemyType::DemonFattyBoss;
    // The enum's text doubles as the figure's name, so a new enemy type needs a figure of that
    // name or a line below. The tutorial enemies borrow the skeletons' figures.
    std::string figure = EnumText(type);
    if (type == EnemyType::TutorialMelee) figure = "SkeletonWarrior";
    if (type == EnemyType::TutorialRange) figure = "SkeletonArcher";
    return New<PlainEnemy>(*_parts, figure, isLarge ? GridSize{2, 2} : GridSize{1, 1});
}

Ref<IObstacleView> SceneUnits::GetView(const ObstacleSpawnInfo& spawnInfo) {
    // Walls use the figure "Block"; other obstacles go by the text of their type.
    const std::string figure =
        spawnInfo.ObstacleType == ObstacleType::Wall ? "Block" : EnumText(spawnInfo.ObstacleType);
    return New<PlainObstacle>(*_parts, figure, spawnInfo);
}

void SceneUnits::DestroyView(IObstacleView& view) { view.Dispose(); }

}   // namespace battle
