/*
 * Plays one pooled enemy on the stage: his figure, plate, actions and the tiles he threatens.
 * Initialize stores the look and must come before SetPresenter, which reads it, rents a plate and
 * ties it to the given enemy. After that the action methods start sounds and animations, and their
 * tasks end when the animation or the flight has ended, while cosmetic effects run beside them
 * unawaited. Dispose takes everything back and raises EventDispose. The token of _binding ends
 * work that belongs to an enemy who has already let go of this view.
 */
#include "stage/view/units/EnemyView.h"

#include "base/log/EngineLog.h"
#include "looks/UnitLooks.h"
#include "platform/animator/FigureAnimator.h"
#include "platform/world/FigureView.h"
#include "platform/world/World.h"
#include "stage/view/effects/WorldOverlay.h"
#include "stage/view/scene/AreaMarkers.h"

namespace battle {

// From the pool and back

void EnemyView::Initialize(UnitStage& stage, const EnemyLook& look, EnemyMode mode) {
    Enter(stage);
    _look = &look;
    // Arms Dispose, which returns at once while this is false.
    _inUse = true;
    _figure->SetFigure(look.FigureOf(mode));
    _states->StopAnimation();
    Owner().Place().LookAlong({0, 0, -1});   // towards the player
    // Numbers and glows are authored for a unit of the usual height.
    _effectPresenter->Owner().Place().SetLocalScale(WorldPoint(look.Height / EnemyLook{}.Height));
}

// Needs Initialize first: _look is null before it and is dereferenced here. Calling this again
// without Dispose is allowed for, since Unbind first gives back the former plate and ends its
// watcher.
void EnemyView::SetPresenter(IPresentableEnemy& enemy) {
    Unbind();
    _states->Initialize(enemy.BattleTime());

    // The plate hangs under the overlay's root and not under the enemy, so switching his object
    // off does not reach it. OnEnable and OnDisable pass that on through ShowPlate.
    auto& plate = Stage().Parts.ObjectPool.Rent(_plate, &_overlay.Root());
    _healthBar = plate.Get<BasicHealthBar>();
    _healthBar->Follow(Owner(), _look->Height, _look->DamageIcon);
    // The damage of this moment is set here; FollowDamage writes the later values.
    _healthBar->Initialize(enemy.HealthModel(), enemy.Damage().Value());
    // For an enemy that is no IStatusable the cast gives null, and that null is what the bar
    // receives.
    _healthBar->ShowStatuses(dynamic_cast<const IStatusable*>(&enemy));
    ShowPlate(IsActiveAndEnabled());
    // Unbind has cancelled the former source, so each enemy needs a fresh one. It is also tied to
    // the view's own end.
    _binding = CancellationSource(DestroyToken());
    ForgetCosmetic(FollowDamage(enemy.Damage(), _binding.Token()), "the damage on an enemy's plate");

    // The range lies evenly around zero: a MaxRotation of 10 asks for something between -10 and
    // 10. With 0 he keeps looking towards the player.
    if (_look->MaxRotation > 0) TurnAtRandom({-_look->MaxRotation, _look->MaxRotation});
    if (_look->RandomRotation90) TurnToRandomSide();
}

// The loop has no exit of its own. It ends when the wait throws, as on the cancel in Unbind.
Task<> EnemyView::FollowDamage(const ReactiveProperty<int>& damage, CancellationToken ct) {
    while (true) {
        const int next = co_await damage.NextAsync(ct);
        // Looked at anew after each wait, because Unbind empties the handle.
        if (_healthBar) _healthBar->SetDamage(next);
    }
}

void EnemyView::Dispose() {
    // Taking the flag makes a second call do nothing, so EventDispose is raised once for each
    // Initialize.
    if (!std::exchange(_inUse, false)) return;
    StopLoops();
    _spinning.Stop();
    HideMarks();
    if (_effectPresenter) _effectPresenter->Stop();
    Unbind();
    // Last, because a listener may put the view to use again at once; by now the marks are gone
    // and the plate is returned.
    EventDispose.Raise(*this);
}

/// Lets go of its enemy and of his plate.
void EnemyView::Unbind() {
    // Ends FollowDamage, and also reaches a DeathAnimation under way, whose token is linked to
    // this one.
    _binding.Cancel();
    // The handle is emptied before the bar is let go, so a second Unbind finds nothing to return
    // twice.
    if (const auto bar = std::exchange(_healthBar, {})) {
        bar->Deinitialize();
        Stage().Parts.ObjectPool.Return(_plate, bar->Owner());
    }
}

GridSize EnemyView::Size() const { return _look->Size; }
std::optional<WorldPoint> EnemyView::Meet(const platform::SceneRay& ray) const {
    return _figure->Owner().Get<platform::FigureAnimator>()->Meet(ray);
}

float EnemyView::AdditionalAnimationTimeOut() const { return _look->AdditionalAnimationTimeOut; }
float EnemyView::AdditionalRangeAttackMoveSpeed() const { return _look->AdditionalRangeAttackMoveSpeed; }
const std::string& EnemyView::MoveSound() const { return _look->MoveSound; }
const std::string& EnemyView::RollSound() const { return _look->RollSound; }
void EnemyView::SetActiveShadow(bool active) { _figure->View().SetShadow(active); }
void EnemyView::ShowPlate(bool shown) {
    // There is no plate before SetPresenter and after Unbind, yet OnEnable and OnDisable may call
    // this at such times.
    if (_healthBar) _healthBar->Owner().SetActive(shown);
}

/// He stands there whole again, also after a death that was only shown.
void EnemyView::StopAnimation() {
    _states->StopAnimation();
    // DeathAnimation hid the plate and took away the ring; this line and the next bring both back.
    ShowPlate(IsActiveAndEnabled());
    _figure->View().SetRing(platform::GroundRing::Foe);
    // An active figure needs no more than that, and its damage area stays marked. What follows is
    // for one that was switched off.
    if (_figure->Owner().IsActive()) return;
    _figure->Owner().SetActive(true);   // it had burst
    TryHideDamageArea();
}

void EnemyView::ShowPossibleHp(std::optional<int> health) {
    // The outline depends on there being a value, not on its size: 0, a deadly blow, still
    // outlines him, while none takes the line away.
    _figure->View().SetOutlined(health.has_value());
    if (_healthBar) _healthBar->SetPlanned(health);
}

Task<> PossibleHpEffectView::ShowAsync(EffectContext context, CancellationToken ct) {
    // A blow bigger than his health shows as 0: with an hp of -3 the plate gets 0. The value has
    // to be read before the next line moves the context away.
    if (_enemy) _enemy->ShowPossibleHp(std::max(context.Get<int>("hp"), 0));
    return EffectPlayer::ShowAsync(std::move(context), std::move(ct));
}

void PossibleHpEffectView::Hide() {
    if (_enemy) _enemy->ShowPossibleHp({});
    EffectPlayer::Hide();
}

// Numbers

Task<> EnemyView::TryPlayDamageEffect(int damage, CancellationToken ct) {
    // A blow of 0 or less shows no number and does not reach the stage's Land.
    if (damage < 1) return Task<>::Done();
    Stage().Land(damage);
    // The sign tells loss from gain: 7 damage goes out as -7, 7 healing as 7.
    return PlayOnce(PlayEffectAsync("damage", std::move(ct), {{"hp", -damage}}));
}

Task<> EnemyView::TryPlayHealEffect(int value, CancellationToken ct) {
    if (value < 1) return Task<>::Done();
    return PlayOnce(PlayEffectAsync("heal", std::move(ct), {{"hp", value}}));
}

// Actions

Task<> EnemyView::PlayWhole(PlayingAnimation animation, const std::string& sound, CancellationToken ct) {
    Sounds().PlaySound(sound, ct);
    // Two waits: the inner one gives the animation once it plays, the outer one lasts to its end.
    // The token goes to the sound alone, so cancelling it does not cut this wait short.
    co_await (co_await animation)->EndOfAnimation();
}

// Hands back the animation without waiting for it, so that the caller can time a missile or an
// effect by it.
PlayingAnimation EnemyView::AttackAnimation(CancellationToken ct) {
    Stage().Strike(Forward());
    Sounds().PlaySound(_look->AttackSound, ct);
    return _states->PlayAttackAsync();
}

PlayingAnimation EnemyView::PlayAbility(CancellationToken ct) {
    Stage().Strike(Forward());
    Sounds().PlaySound(_look->AbilitySound, ct);
    return _states->PlayAbilityAsync();
}

PlayingAnimation EnemyView::PlayAdditionalAnimationAsync(int index, CancellationToken ct) {
    const auto& sounds = _look->AdditionalSounds;
    if (index < 0 || index >= static_cast<int>(sounds.size())) EngineLog::Error("Not found sounds");
    else Sounds().PlaySound(sounds[static_cast<std::size_t>(index)], ct);
    // Sounds count from 0, animations from 1: index 0 plays sounds[0] and animation 1. An index
    // without a sound is logged, and its animation is asked for all the same.
    return _states->PlayAdditionalAnimation(index + 1);
}

Task<> EnemyView::SpawnAnimationAsync(CancellationToken ct) {
    // Not awaited: the returned task lasts as long as the spawn animation, whether the effect is
    // through or not.
    ForgetCosmetic(PlayOnce(PlayEffectAsync("appear", ct)), "an enemy that burns in");
    return PlayWhole(_states->PlaySpawnAsync(), _look->SpawnSound, ct);
}

Task<> EnemyView::DamageAnimation(CancellationToken ct) {
    ForgetCosmetic(PlayOnce(PlayEffectAsync("hit", ct)), "the flash of an enemy that is hit");
    Sounds().PlaySound(_look->DamageSound, ct);
    const auto animation = co_await _states->PlayDamageAsync();
    co_await animation->EndOfAnimation();
}

Task<> EnemyView::BlockAnimation(bool playDamageSound, CancellationToken ct) {
    return PlayWhole(_states->PlayBlockAsync(), playDamageSound ? _look->DamageSound : platform::SoundName(),
                     std::move(ct));
}

Task<> EnemyView::DeathAnimation(CancellationToken ct, bool selfDeath) {
    // The body may be another unit's before this one has sunk.
    const CancellationSource here(ct, _binding.Token());
    HideMarks();
    ShowPlate(false);
    TryHideDelayDamage();   // he will not shoot any more
    _figure->View().SetRing(platform::GroundRing::None);
    if (!selfDeath) Sounds().PlaySound(_look->DeathSound, ct);   // who leaves unharmed is heard leaving
    const auto animation = co_await _states->PlayDeathAsync();
    co_await animation->EndOfAnimation();   // he lies, and sinks while his pieces settle
    // The wait above takes no token, so a Dispose in the meantime is noticed only here. Going on
    // would sink a body that may already belong to the next enemy.
    here.Token().ThrowIfCancelled();
    _effectPresenter->Release();
    co_await _states->HideDownAsync(Owner(), here.Token(), selfDeath);
}

Task<> EnemyView::VictoryAnimation() {
    HideMarks();
    return PlayWhole(_states->VictoryAnimation(), _look->VictorySound, {});
}

Task<> EnemyView::ShootArrowAsync(WorldPoint to, CancellationToken ct) {
    _states->SetAim(false);   // it is not drawn again before the next aim
    const auto animation = co_await AttackAnimation(ct);
    // The arrow leaves as soon as the animation plays, with no wait for an event as in
    // ThrowKnifeAsync. The task then ends with the later of the two, flight or animation.
    co_await ShootAsync(_arrow, Position(), to, ct);
    co_await animation->EndOfAnimation();
}

Task<> EnemyView::ShootAsync(std::string templateName, WorldPoint from, WorldPoint to, CancellationToken ct) {
    const RentedObject missile(Stage(), std::move(templateName));
    missile->Place().SetPosition(from);
    // Locals go in reverse order, so the trace ends before the missile it hangs on is given up,
    // also when the flight throws.
    const ScopedDispose trace(SpawnEffectAsync("flight", *missile.Object(), ct));
    co_await FlyAsync(missile.Object(), to, ct);
}

Task<> EnemyView::ShootFireballAsync(WorldPoint to, CancellationToken) { return ThrowFromHandAsync(_fireball, to); }

Task<> EnemyView::ThrowKnifeAsync(WorldPoint to, CancellationToken ct) {
    const auto animation = co_await PlayAbility(ct);
    // The knife leaves at the animation's Cast event, not at its start.
    co_await animation->WaitEvent(AnimationEventType::Cast, ct);
    WorldPoint belowHand = _effectPresenter->GetTransformPreset("hand").Place().Position();
    // ShootAsync wants both ends on the floor. A hand at (1, 1.4, 2) over an enemy at height 0
    // gives a start at (1, 0, 2).
    belowHand.y = Position().y;
    co_await ShootAsync(_knife, belowHand, to, ct);
    co_await animation->EndOfAnimation();
}

void EnemyView::StartSpinAnimation() {
    // The loop sounds until StopSpinAnimation or Dispose stops it.
    _spinning.Start(Sounds(), _look->SpinSound);
    _states->SetSpin(true);
}
void EnemyView::StopSpinAnimation() {
    _spinning.Stop();
    _states->SetSpin(false);
}

// Marks

void EnemyView::ShowDelayDamage(std::span<const TilePosition> tiles) {
    // The pose and the marks belong together; TryHideDelayDamage takes back both.
    _states->SetAim(true);
    Sounds().PlaySound(_look->AimSound, {});
    Stage().EnemyMarkers->MarkTiles(*this, tiles, MarkType::EnemyAim);
}
void EnemyView::TryHideDelayDamage() {
    _states->SetAim(false);
    Stage().EnemyMarkers->CleanTiles(*this, MarkType::EnemyAim);
}
void EnemyView::ShowDamageArea(const TileMapArea& area) {
    // Each kind of mark has its own MarkType, so cleaning one leaves this enemy's others in place.
    Stage().EnemyMarkers->MarkTiles(*this, area.TilesPositions, MarkType::EnemyDamage);
}
void EnemyView::TryHideDamageArea() { Stage().EnemyMarkers->CleanTiles(*this, MarkType::EnemyDamage); }
// Sounds like aiming but leaves the aim pose alone, unlike ShowDelayDamage.
void EnemyView::ShowFireballDelayDamage(const TileMapArea& area) {
    Sounds().PlaySound(_look->AimSound, {});
    Stage().EnemyMarkers->MarkTiles(*this, area.TilesPositions, MarkType::Fireball);
}
void EnemyView::HideFireballDelayDamage() { Stage().EnemyMarkers->CleanTiles(*this, MarkType::Fireball); }

// Does not ask which marks are up, so each of the three has to bear a call with nothing to hide.
void EnemyView::HideMarks() {
    TryHideDelayDamage();
    TryHideDamageArea();
    HideFireballDelayDamage();
}

}   // namespace battle
