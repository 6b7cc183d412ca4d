/*
 * Lets a developer try out effects, turns and walks on all enemies of a running battle, from rows
 * in the debug menu. The constructor ties the hero to the debug switches and adds the rows, whose
 * actions call the public methods. Effects and steps share one cancellation source, so starting
 * either ends what ran before. Each enemy gets a task of its own that nobody waits for; it ends by
 * itself, through that source or with the battle.
 */
#include "meta/debug/BattleDebugService.h"

#include "meta/DebugService.h"
#include "meta/fight/BattleGameplay.h"
#include "rules/enemies/EnemyController.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/Health.h"
#include "rules/map/ITileMap.h"
#include "rules/view/IEnemyView.h"

namespace meta {
namespace {

using battle::EnemyController;

constexpr int kTestedHealth = 100;
constexpr float kSecondsBetweenPlays = 1;

/// Walks that no turn pays for.
class FreeWalk {
public:
    // The flag is set for the lifetime of this object, so it is cleared however the walk ends,
    // also by an exception.
    explicit FreeWalk(EnemyController& enemy) : _enemy(enemy) { enemy.SetIgnoreMovementPoints(true); }
    // A copy would clear the flag in its own destructor while the walk still goes on.
    FreeWalk(const FreeWalk&) = delete;
    ~FreeWalk() { _enemy.SetIgnoreMovementPoints(false); }

private:
    EnemyController& _enemy;
};

/// As long as the battle lasts. What was switched on before it counts from its start.
void FollowSwitches(battle::HeroPresenter& hero, const IDebugService& debug, const CancellationToken& battle) {
    const auto follow = [&](const ReactiveProperty<bool>& property, std::function<void(bool)> turn) {
        // The switch is turned first and the cards are updated after it, so that they are worked
        // out with the new value. The hero is held by reference, which is why the following is
        // bound to the battle's token.
        const auto show = [&hero, turn = std::move(turn)](bool on) {
            turn(on);
            hero.UpdateCards();
        };
        Forget(ForEachValue(property, show, battle), "a switch of the battle");
    };
    follow(debug.Immortality(), [&hero](bool on) { hero.Immortality = on; });
    follow(debug.SuperDamageCard(), [&hero](bool on) { hero.SetSuperDamageCard(on); });
    follow(debug.FreeCard(), [&hero](bool on) { hero.SetFreeCard(on); });
    follow(debug.InfinityAP(), [&hero](bool on) { hero.ActionPointsService().SetInfinityAP(on); });
}

}   // namespace

BattleDebugService::BattleDebugService(engine::DebugOptions& options, IDebugService& debugService,
                                       battle::EnemyLifecycleController& enemies, battle::HeroPresenter& hero,
                                       battle::ITileMap& tileMap, Frames& frames, Lazy<battle::BattleGameplay> gameplay)
    : _debugService(debugService), _enemies(enemies), _tileMap(tileMap), _frames(frames) {
    FollowSwitches(hero, debugService, enemies.GameToken());
    const std::string category = "Animation Test";
    const auto action = [&](const char* title, auto run) { return engine::DebugAction(category, title, run); };
    const battle::GridPoint left{-1, 0}, right{1, 0}, up{0, 1}, down{0, -1};
    // The actions hold this object, so the subscription to the rows is kept as its member. The
    // gameplay is captured as a Lazy and asked for only when the developer chooses to exit.
    _rows = options.Add(
        {debugService.GetPrivateProperty("Effect", category, "TestEffectType"),
         debugService.GetPrivateProperty("Loop Animation", category, "LoopAnimation"),
         action("Start Animation", [this] { StartAnimation(); }), action("Stop Animation", [this] { StopAnimation(); }),
         action("Turn left", [this, left] { Turn(left); }), action("Turn right", [this, right] { Turn(right); }),
         action("Turn up", [this, up] { Turn(up); }), action("Turn down", [this, down] { Turn(down); }),
         debugService.GetPrivateProperty("Step Length", category, "StepLength"),
         action("Step left", [this, left] { MakeStep(left); }),
         action("Step right", [this, right] { MakeStep(right); }), action("Step up", [this, up] { MakeStep(up); }),
         action("Step down", [this, down] { MakeStep(down); }),
         engine::DebugAction("Battle", "Exit To Meta", [gameplay] { gameplay->ExitToMeta(); })});
}

CancellationToken BattleDebugService::Restart() {
    // The old source must be cancelled before it is replaced, or its tasks would run on with
    // nothing left to stop them. The new one is made from the game's token, so the end of the
    // battle ends the test as well.
    if (_test) _test->Cancel();
    _test = CancellationSource(_enemies.GameToken());
    return _test->Token();
}

void BattleDebugService::StartAnimation() {
    // Puts the enemies back first, so that the new effect does not start on top of the last one's
    // traces.
    StopAnimation();
    const CancellationToken ct = Restart();
    for (const Enemy& enemy : _enemies.Enemies()) ForgetCosmetic(StartEffect(enemy, ct), "an effect on trial");
}

void BattleDebugService::StopAnimation() {
    // Cancelling comes before the reset, so that the loops do not go on playing on enemies that
    // were just put back.
    if (_test) _test->Cancel();
    _test.reset();
    for (const Enemy& enemy : _enemies.Enemies()) ResetEffects(*enemy);
}

void BattleDebugService::Turn(battle::GridPoint direction) {
    for (const Enemy& enemy : _enemies.Enemies()) enemy->TurnTo(direction);
}

void BattleDebugService::MakeStep(battle::GridPoint direction) {
    // Ends a running effect or an earlier step, but unlike StopAnimation does not reset how the
    // enemies look. With a StepLength of 3, up turns from (0, 1) into a shift of (0, 3).
    const CancellationToken ct = Restart();
    for (const Enemy& enemy : _enemies.Enemies())
        ForgetCosmetic(MakeStep(enemy, direction * static_cast<float>(_debugService.StepLength()), ct),
                       "a step on trial");
}

// The enemy is taken by value and copied into the lambdas, so that the reference keeps him alive
// as long as his loop runs.
Task<> BattleDebugService::StartEffect(Enemy enemy, CancellationToken ct) {
    auto& view = enemy->EnemyView();
    switch (_debugService.TestEffectType()) {
        case TestEffectType::StartPatrol:
            return StartPatrol(enemy, ct);
        // Moving and stunning are only switched on here and the task is done at once. The
        // animation is ended by ResetEffects, and LoopAnimation has no say in it.
        case TestEffectType::Move:
            view.StartMoveAnimation();
            return Task<>::Done();
        case TestEffectType::Stun:
            view.StartStunAnimation();
            return Task<>::Done();
        case TestEffectType::InflictDamage:
            return Loop(
                [=] {
                    return enemy->InflictDamage({kTestedHealth, {}, battle::EffectAttribute::Pure}, ct);
                },
                ct);
        case TestEffectType::Heal:
            return Loop([=] { return enemy->Heal(kTestedHealth, ct); }, ct);
        case TestEffectType::Spawn:
            return Loop([=] { return enemy->PlaySpawnEffect(ct, 0, [] {}); }, ct);
        case TestEffectType::AbilityEffect:
            return Loop([=] { return enemy->PlayAbilityEffect(ct); }, ct);
        case TestEffectType::BlockEffect:
            return Loop([=] { return enemy->PlayBlockEffect(true, ct); }, ct);
        case TestEffectType::DeathEffect:
            return Loop(
                [=, this] {
                    ResetEffects(*enemy);   // he has sunk into the ground before
                    return enemy->PlayDeathEffect(ct);
                },
                ct);
        case TestEffectType::HitEffect:
            return Loop([=] { return enemy->PlayDamageEffect(1, ct); }, ct);
    }
    return Task<>::Done();
}

// Plays at least once. LoopAnimation is read after each play and its pause, so switching it off
// lets the current round finish. The function is taken by value because the coroutine outlives the
// lambda passed by StartEffect.
Task<> BattleDebugService::Loop(std::function<Task<>()> play, CancellationToken ct) {
    do {
        ct.ThrowIfCancelled();
        co_await play();
        co_await _frames.DelayAsync(kSecondsBetweenPlays, ct);
    } while (_debugService.LoopAnimation());
}

/// All walk at once here, so somebody else may be quicker on a tile, or a trap may kill on the way. Then this walk is
/// over.
Task<> BattleDebugService::Walk(Enemy enemy, battle::TileMapRectTransform to, CancellationToken ct) {
    try {
        // Lives inside the try block, so the enemy pays for his movement again before the
        // exception is dropped.
        const FreeWalk free(*enemy);
        co_await enemy->TryMoveAsync(_tileMap.GetPath(enemy->Transform(), to), ct);
    } catch (const std::exception&) {}
}

/// From corner to corner, until it is stopped.
Task<> BattleDebugService::StartPatrol(Enemy enemy, CancellationToken ct) {
    // Remembered before the first walk, to bring the enemy home when the patrol is over.
    const battle::TileMapRectTransform start = enemy->Transform();
    try {
        while (!enemy->IsDead()) {
            for (const auto& corner : _tileMap.GetVertexTransform(*enemy)) co_await Walk(enemy, corner, ct);
            // If every walk ended at once, the loop would never give the frame back without this
            // wait. A cancelled patrol is also noticed here.
            co_await _frames.NextAsync(ct);   // perhaps no corner can be reached
        }
    } catch (const OperationCancelled&) {}
    // Reached after a cancellation too, since that is caught above. The enemy's own place is
    // ignored in the test, because he may still stand partly on his start. If somebody else is
    // there by now, he stays where he is.
    if (!enemy->IsDead() && _tileMap.IsValidAndFreeWithObjectIgnore(start, enemy->Transform())) enemy->Place(start);
}

Task<> BattleDebugService::MakeStep(Enemy enemy, battle::GridPoint shift, CancellationToken ct) {
    // An enemy at (4, 2) with a shift of (-3, 0) heads for (1, 2). A target that is not valid on
    // the map means no step at all.
    const battle::TileMapRectTransform to(enemy->Transform().FloatPosition + shift, {1, 1});
    if (_tileMap.PositionIsValid(to.ToTile())) co_await Walk(enemy, to, ct);
}

void BattleDebugService::ResetEffects(EnemyController& enemy) {
    auto& view = enemy.EnemyView();
    // Effects such as damage and death act on the enemy himself, so his health is reset along with
    // the view. The cast raises std::bad_cast for another kind of health model.
    dynamic_cast<battle::HealthService&>(enemy.HealthModel()).Resurrect();
    view.StopMoveAnimation();
    view.StopStunAnimation();
    view.StopAnimation();
    // Moves the picture back to where the rules have the enemy; his place on the map is not
    // changed.
    view.SetIndexPosition(enemy.Transform().FloatPosition);
}

}   // namespace meta
