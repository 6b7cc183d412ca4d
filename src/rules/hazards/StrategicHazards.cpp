/*
 * Takes hazards through a cycle of marking tiles, striking them and resting, one step for each
 * obstacle turn. TakeATurn holds the state and leaves to the derived class the strike, the length
 * of the rest and an aim effect, if there is one. The tiles are chosen while aiming and handed to
 * the strike a turn later, so units can leave them, or walk into them, in between. Both strikes
 * here play their effects first and deal the damage last.
 */
#include "rules/hazards/StrategicHazards.h"

#include <glm/gtc/constants.hpp>

#include "base/tasks/Combine.h"
#include "rules/map/AreaCalculators.h"
#include "rules/map/Direction.h"
#include "rules/map/TileMapAreaUtils.h"

namespace battle {

namespace {

// A line of 5 tiles gives 5 * 0.2 = 1 second of flames.
constexpr float kFireSecondsPerTile = 0.2f;

}   // namespace

StrategicObstaclePresenter::StrategicObstaclePresenter(ITileMap& tileMap, ObstacleModel model, Ref<IObstacleView> view,
                                                       Ref<IAreaCalculator> aimArea)
    : ObstaclePresenter(tileMap, std::move(model), std::move(view)), _aimArea(std::move(aimArea)) {}

Task<> StrategicObstaclePresenter::TakeATurn(CancellationToken ct) {
    switch (_next) {
        case Strategy::Aim:
            Aim();
            _next = Strategy::Attack;
            break;
        case Strategy::Attack:
            HideAim();
            // Moved on before the wait, because the marked tiles are given away with the attack.
            // If it throws, the next turn counts 0 down to -1 and goes back to aiming, instead of
            // striking with no tiles.
            _next = Strategy::Rest;
            _restTurns = 0;
            co_await MakeAttack(std::move(_aimPositions), ct);
            _restTurns = RestDuration();
            break;
        case Strategy::Rest:
            // A duration of 2 rests two turns: 2 to 1, then 1 to 0, and the turn after that aims.
            // A duration of 0 or less still costs one turn.
            if (--_restTurns <= 0) _next = Strategy::Aim;
            break;
    }
    // Aiming and resting never wait, so for them this is the place where a stopped turn is
    // noticed.
    ct.ThrowIfCancelled();
}

void StrategicObstaclePresenter::Aim() {
    _aimPositions = _aimArea->GetArea(Map(), Transform(), true).TilesPositions;
    ObstacleView().ShowDelayDamage(_aimPositions);
    _aimEffect = StartAimEffect();
}

void StrategicObstaclePresenter::HideAim() {
    ObstacleView().TryHideDelayDamage();
    // Taken out of the member first, so the effect is disposed once, though both the strike and
    // Dispose come through here.
    if (const auto effect = std::exchange(_aimEffect, nullptr)) effect->Dispose();
}

Task<> StrategicObstaclePresenter::Play(std::string_view effectId, CancellationToken ct) {
    return PlayOnce(ObstacleView().PlayEffectAsync(effectId, std::move(ct)));
}

Task<> StrategicObstaclePresenter::SpawnEffectsAsync(std::string_view effectId, std::span<const TilePosition> targets,
                                                     CancellationToken ct) {
    // A turn of -90 degrees about X brings local +Z to point up: (0, 0, 1) becomes (0, 1, 0).
    const WorldRotation up = glm::angleAxis(-glm::half_pi<float>(), WorldPoint(1, 0, 0));
    std::vector<Task<>> shows;
    for (const TilePosition tile : targets) {
        const TileMapRectTransform place = ITileMap::GetObjectPosition({1, 1}, tile);
        // Each show is started in this loop, and all are waited for together. The targets are read
        // only before this function returns, so the caller's list need not last as long as the
        // task.
        shows.push_back(PlayOnce(ObstacleView().SpawnEffectAsync(effectId, place, up, ct)));
    }
    return WhenAll(std::move(shows));
}

Task<> StrategicObstaclePresenter::DamageAreaAsync(int damage, std::vector<TilePosition> targets,
                                                   CancellationToken ct) {
    return TileMapAreaUtils::DamageArea(Map(), std::move(targets), {damage, Transform(), EffectAttribute::Pure},
                                        std::move(ct));
}

void StrategicObstaclePresenter::Dispose() {
    // Done while the view can still be told to hide its marks; the base disposes it next.
    HideAim();
    ObstaclePresenter::Dispose();
}

// The view is copied to the base and not moved, because its direction is read in the same argument
// list, and C++ does not fix the order in which arguments are evaluated. The line of fire keeps
// the direction read here.
FireDragonPresenter::FireDragonPresenter(ITileMap& tileMap, ObstacleModel model, Ref<IObstacleView> view,
                                         Random& random)
    : StrategicObstaclePresenter(tileMap, std::move(model), view,
                                 New<DirectionAreaEndsBeforeObstacleCalculator>(
                                     DirectionExtensions::ToGridStep(view->Direction()), /*includeTransform=*/false)),
      _random(random) {}

int FireDragonPresenter::RestDuration() { return _random.Range(Model().AdditionValue1, Model().AdditionValue2 + 1); }

Task<> FireDragonPresenter::MakeAttack(std::vector<TilePosition> targets, CancellationToken ct) {
    const auto play = [this, &ct](const char* clip) {
        return PlayOnce(ObstacleView().PlayEffectAsync("attackAnimation", ct, {{"animation", std::string(clip)}}));
    };
    co_await play("action_start");
    // The flames fly as far as the line is long, longer than this turn's token.
    const float flameSeconds = static_cast<float>(targets.size()) * kFireSecondsPerTile;
    Forget(PlayOnce(ObstacleView().PlayEffectAsync("attack", {}, {{"setUpFistParticles", flameSeconds}})),
           "a dragon's fire");
    co_await play("action_idle");
    co_await play("action_end");
    // The list is given away only now, since its length was needed for the flames. A clip that
    // throws ends the attack before any damage.
    co_await TileMapAreaUtils::DamageArea(Map(), std::move(targets),
                                          {Model().AttackDamage, Transform(), EffectAttribute::Fire}, ct);
}

// The model is copied because AdditionValue1 is read in the same argument list. The filter keeps a
// reference to the map, which must therefore outlive the calculator, and accepts only tiles
// without an obstacle.
LightningStellaPresenter::LightningStellaPresenter(ITileMap& tileMap, ObstacleModel model, Ref<IObstacleView> view)
    : StrategicObstaclePresenter(
          tileMap, model, std::move(view),
          New<RandomAreaCalculator>(model.AdditionValue1, [&tileMap](const TileMapRectTransform& place) {
              return !HasObstacle(tileMap[place.ToTile()]);
          })) {}

Task<> LightningStellaPresenter::MakeAttack(std::vector<TilePosition> targets, CancellationToken ct) {
    co_await Play("attack", ct);
    // The targets are only lent here; the next call takes them over.
    co_await SpawnEffectsAsync("lightning", targets, ct);
    co_await TileMapAreaUtils::DamageArea(Map(), std::move(targets),
                                          {Model().AttackDamage, {}, EffectAttribute::Lightning}, ct);
}

}   // namespace battle
