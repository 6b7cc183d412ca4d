/*
 * Shows the hero from his entrance to the end of the battle, and the room's light when he loses.
 * Initialize hides his figure, SetIndexPosition reveals it, and SetPresenter begins to watch his
 * health. Health changes and TryPlayDamageEffect each leave a flag, and the next DamageAnimation
 * consumes both to choose between wound, resisted blow and mere wince. DimRoom is reached from his
 * death and from a lost battle but works once, until ResurrectAsync or Initialize resets it.
 */
#include "stage/view/units/HeroView.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "engine/runtime/AsyncUpdate.h"
#include "platform/scene/Scene.h"
#include "platform/tween/Tweens.h"
#include "platform/world/FigureView.h"
#include "platform/world/World.h"
#include "rules/EnumText.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/Health.h"
#include "rules/view/AnimatedEffects.h"
#include "stage/view/scene/TileMapView.h"
#include "stage/view/units/HealthPlates.h"

namespace battle {

void HeroView::Initialize(UnitStage& stage, const std::string& figure) {
    Enter(stage);
    _figure->SetFigure(figure);
    // Only the figure is hidden, not the whole object, until SetIndexPosition gives him a place.
    _figure->View().SetEnabled(false);
    _plates.SetHero(Owner());
    _isRoomDim = false;
}

void HeroView::SetIndexPosition(GridPoint position) {
    TileMapMovableView::SetIndexPosition(position);
    _figure->View().SetEnabled(true);
}

void HeroView::Dispose() {
    // The handler writes to this view, so it is taken off before the rest is stopped.
    _onHealth.Remove();
    StopLoops();
    if (_effectPresenter) _effectPresenter->Stop();
}

void HeroView::SetPresenter(HeroPresenter& hero) {
    _hero = &hero;
    // The starting point for the comparison below. Without it the first change would be measured
    // against 0 or against an earlier hero's health.
    _healthPoints = hero.CurrentHp();
    _onHealth = hero.HealthService().HealthChangedEvent().Subscribe([this](const HealthPointsPack& pack) {
        // Compares and stores in one step: from 20 to 15 he was hurt, from 15 to 18 or from 15 to
        // 15 he was not. Only the last change counts, so healing after a wound clears the flag.
        _wasHurt = pack.CurrentPoints < std::exchange(_healthPoints, pack.CurrentPoints);
    });
    _states->Initialize(hero.BattleTime());
}

// Coming and going

Task<> HeroView::PlaySpawn(TilePosition position, CancellationToken ct) {
    Sounds().PlaySound(_spawnSound, ct);
    const WorldPoint floor = Stage().Parts.TileMapView.IndexToTileCenter(position.ToVector2());
    const auto arrival = SpawnEffectAsync("spawn", floor, std::nullopt, ct);
    const ScopedDispose goes(arrival);
    // Handed to the effect as a function, so the effect decides when he starts to rise.
    const auto rise = [this] { return _states->PlaySpawnAnimation(); };   // he burns in while he gets up
    const auto appearing = PlayEffectAsync("appear", ct, CreateAnimationHandleParameter(rise, {}, {}));
    // Waits for the later of the two; only then does the scope end and dispose of the arrival
    // effect.
    co_await WhenAll(arrival->ShowingEnds(), appearing->ShowingEnds());
}

Task<> HeroView::CompleteBattle(LevelResult result, CancellationToken ct) {
    Sounds().PlaySound(_despawnSound, ct);
    // With any other result only the despawn sound is played, and he stays on the stage.
    if (result != LevelResult::Win && result != LevelResult::Lose) co_return;
    Sounds().PlaySound(result == LevelResult::Win ? _victorySound : _defeatSound, {});   // it outlasts the battle
    // A finished task stands in for the celebration, so the wait below is the same for victory and
    // defeat.
    Task<> celebrating = Task<>::Done();
    ShowInRoom(result);
    // Awaits only the start of the animation. Its end is awaited together with the vanishing, so
    // the two overlap.
    if (result == LevelResult::Win) celebrating = (co_await _states->VictoryAnimation())->EndOfAnimation();
    co_await WhenAll(celebrating, PlayEffectAsync("vanish", ct)->ShowingEnds());
    // After both have ended, since switching him off earlier would take him from sight in the
    // middle of them.
    Owner().SetActive(false);
}

/// He looks at the gate that opens, or what light there is left is around him.
void HeroView::ShowInRoom(LevelResult result) {
    if (result == LevelResult::Lose) return DimRoom();
    Owner().Place().LookAlong({0, 0, 1});
    if (platform::RoomView* room = Stage().Room()) room->Open();
}

/// Once: it begins when he falls, so that nobody waits for the word to see who has won.
void HeroView::DimRoom() {
    platform::RoomView* room = Stage().Room();
    if (!room || _isRoomDim) return;
    _isRoomDim = true;
    // A source of its own, so that ResurrectAsync can stop the shrinking light.
    _dimming = CancellationSource(DestroyToken());
    constexpr float kSeconds = 0.8f, kFrom = 6, kTo = 1.3f;   // tiles
    // The place is taken now, so the light stays where he fell. The room is held by a handle and
    // checked at each step, as it may be gone before the light is down.
    const auto shrink = [spot = platform::Handle<platform::RoomView>(room),
                         at = platform::ToPicture(Position())](float share) {
        // At share 0 the light reaches 6 tiles with darkness 0, at share 1 it reaches 1.3 tiles
        // with darkness 1.
        const float far = glm::mix(kFrom, kTo, platform::EaseOutQuadratic(share));
        if (spot) spot->SetSpot({.Place = at, .Reach = far, .Darkness = share});
    };
    ForgetCosmetic(engine::AsyncUpdate::ProgressUpdateAsync(GetScene().GetFrames(), shrink, kSeconds, _dimming.Token()),
                   "the light of a lost battle");
}

Task<> HeroView::ResurrectAsync() {
    // Before the spot is reset; a step of the dimming that came later would darken the room again.
    _dimming.Cancel();
    // Lets a second fall dim the room once more.
    _isRoomDim = false;
    if (platform::RoomView* room = Stage().Room()) room->SetSpot({});
    Sounds().PlaySound(_resurrectionSound, {});
    return WholeAsync(_states->PlayResurrectionAsync());
}

// Numbers

Task<> HeroView::TryPlayDamageEffect(int damage, CancellationToken ct) {
    // Set before the check, so a blow of 0 still counts as one: DamageAnimation then shows that he
    // resisted.
    _isStruck = true;
    if (damage < 1) return Task<>::Done();
    Stage().Land(damage);
    return PlayOnce(PlayEffectAsync("damage", std::move(ct), {{"hp", -damage}}));
}

Task<> HeroView::PlayDamageEffect(CancellationToken ct) { return PlayOnce(PlayEffectAsync("hit", std::move(ct))); }
Task<> HeroView::PlayHealEffect(CancellationToken ct) { return PlayOnce(PlayEffectAsync("heal", std::move(ct))); }

// Actions

PlayingAnimation HeroView::Strike(PlayingAnimation animation) const {
    Stage().Strike(Forward());
    return animation;
}

Task<> HeroView::WholeAsync(PlayingAnimation animation) {
    const auto playing = co_await animation;
    co_await playing->EndOfAnimation();
}

Task<> HeroView::DeathAnimation() {
    DimRoom();
    Sounds().PlaySound(_deathSound, {});
    return WholeAsync(_states->PlayDeathAsync());
}

Task<> HeroView::DamageAnimation(CancellationToken) {
    // Without a presenter no health changes are heard, so each blow counts as a wound.
    const bool isHurt = std::exchange(_wasHurt, false) || !_hero;   // else his shield took it all
    // The exchange stands first so that it runs in any case; after isHurt it would be skipped for
    // a wound, and the old flag would turn a later wince into a resisted blow.
    if (std::exchange(_isStruck, false) || isHurt) {                // else he only winces
        ForgetCosmetic(isHurt ? PlayDamageEffect({}) : PlayOnce(PlayEffectAsync("resistance_effect", {})),
                       "the mark of a blow at the hero");
    }
    if (isHurt) Sounds().PlaySound(_damageSound, {});
    return WholeAsync(_states->PlayDamageAsync());
}

Task<> HeroView::BlockAnimation(bool playDamageSound, CancellationToken) {
    if (playDamageSound) Sounds().PlaySound(_damageSound, {});
    return WholeAsync(_states->PlayBlockAsync());
}

Task<> HeroView::SetFightPose(FightPose pose) {
    EngineLog::Info("Change fight pose to " + EnumText(pose));
    const auto found = std::ranges::find(_posesAnimationsControllers, pose, &PoseController::Pose);
    if (found == _posesAnimationsControllers.end()) {
        // No coroutine, so both errors leave the call itself and not the task, and the animator
        // keeps its former controller.
        throw std::out_of_range(fmt::format("Not found animator for {} pose", EnumText(pose)));
    }
    if (found->Controller.empty()) {
        throw std::logic_error(fmt::format("Animator controller in {} pose is not set", EnumText(pose)));
    }
    _states->SetAnimatorController(found->Controller);
    return Task<>::Done();
}

Task<> HeroView::ShootFireballAsync(WorldPoint target) {
    co_await ThrowFromHandAsync(_fireball, target);
    // Only when the flight is over, so the sound falls together with the hit.
    Sounds().PlaySound(_fireballDamageSound, {});
}

// Taken by value, `effect` stays in the coroutine's frame for the whole flight. The target is
// given in tiles and turned into a world position first.
Task<> HeroView::ThrowAsync(TileMapRectTransform target, Ref<ISpawnedEffectHandler> effect) {
    const WorldPoint to = Stage().Parts.TileMapView.IndexToWorldPosition(target.FloatPosition);
    co_await FlyAsync(effect->SceneObject(), to, {});
}

}   // namespace battle
