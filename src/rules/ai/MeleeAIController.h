#pragma once
#include <string>

#include "rules/ai/AIController.h"

namespace battle {

/// What sets melee kinds apart.
struct MeleeShapes {
    Ref<IAreaCalculator> AttackArea;           // around the unit: where a target can be struck
    Ref<IAffectedAreaCalculator> DamageArea;   // what one blow hits
    std::string AttackEffect = {};             // on the unit, at the moment of the blow
    EffectAttribute Attribute = EffectAttribute::Physic;

    /// Strikes one of the four neighbours.
    static MeleeShapes Neighbour(EffectAttribute attribute) {
        return {New<XorCrossAreaCalculator>(1), AffectedAreaCalculator::TargetSingleTile(), {}, attribute};
    }
};

/// Strikes the closest hero if it can, then walks towards him as far as needed and strikes again.
class MeleeAIController : public AIController {
public:
    MeleeAIController(Ref<IEnemyModel> model, MeleeShapes shapes) noexcept
        : AIController(std::move(model)), _shapes(std::move(shapes)) {}

    StrikeReach Strikes() const override { return {.Area = _shapes.AttackArea, .Walks = true}; }

protected:
    Task<> TurnImpl(CancellationToken ct) override;
    /// One standard attack. Costs an attack point, if there is one.
    virtual Task<> MakeAttack(Ref<ITileMapObject> target, CancellationToken ct);

    void SetShapes(MeleeShapes shapes) noexcept { _shapes = std::move(shapes); }
    TileMapArea DamageAreaOf(const ITileMapObject& target) const {
        return _shapes.DamageArea->GetAffectedArea(TileMap(), Transform(), target.Transform());
    }
    bool CanStrike(const ITileMapObject* target) const { return IsTargetInArea(target, *_shapes.AttackArea); }
    Task<> MoveToTarget(CancellationToken ct);
    /// The hero who can be brought into the attack area soonest, and the way there.
    ClosestObjectResult GetPathToTarget() const;
    bool NeedMove() const;

private:
    MeleeShapes _shapes;
};

}   // namespace battle
