#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

/// Takes the hero to a free tile within range.
class BlinkAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        PlaySound(Stats().CastSound, ct);
        User().SetWasMovement(true);
        const TileMapRectTransform start = User().Transform();
        const TileMapRectTransform end = User().GetTransformForPosition(AimedTile(useInfo.TargetArea));
        const ScopedDispose cast(View().PlayEffectAsync("blink_cast", {}));
        const auto animation = co_await UntilCast(View().AttackCast2Animation(), ct);
        const auto from = View().SpawnEffectAsync("blink_from", start, {}, ct);
        const ScopedDispose fromGone(from);
        // He did not walk there, so ice must not find a direction to slide on in: he stands there when it looks.
        User().Place(end);
        co_await User().PlaceAsync(end, ct);
        const auto to = View().SpawnEffectAsync("blink_to", end, {}, ct);
        const ScopedDispose toGone(to);
        co_await WhenAll(from->ShowingEnds(), to->ShowingEnds(), animation->EndOfAnimation());
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override {
        return New<AbilityAreaCalculator>(New<EmptyTileAreaCalculator>(New<RangeAreaCalculator>(Card().MainValue())),
                                          AffectedAreaCalculator::TargetSingleTile());
    }
};

}   // namespace

namespace cards {
Ref<AbilityController> Blink(const AbilityServices& services) { return New<BlinkAbilityController>(services); }
}   // namespace cards

}   // namespace battle
