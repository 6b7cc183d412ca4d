/*
 * Sends an arrow from the hero's hand to the aimed tile and deals the damage on arrival. The
 * constructor settles how far the card reaches, Aim turns that into tiles, and Use plays the
 * flight and the hit.
 */
#include "rules/abilities/cards/Card.h"
#include "rules/records/Attack.h"

namespace battle {

namespace {

/// Flies to one object within the card's range.
class MagicArrowAbilityController final : public AbilityController {
public:
    // The status is read once, so gaining or losing it later does not change this controller.
    explicit MagicArrowAbilityController(const AbilityServices& services)
        : AbilityController(services), _allMap(User().HasStatus<AllMapMagicArrowAbilityStatus>()) {}

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        const TileMapRectTransform target(AimedTile(useInfo.TargetArea));
        // Awaited without UntilCast, because the arrow has to be in the hand before the cast
        // moment comes.
        const auto animation = co_await View().AttackCast2Animation();
        const auto arrow = View().SpawnEffectAsync("magic_arrow", "hand", ct);
        {
            // The arrow is disposed at the end of this block, before its explosion is spawned.
            const ScopedDispose gone(arrow);
            co_await animation->WaitEvent(AnimationEventType::Cast, ct);
            arrow->Detach();
            co_await View().ThrowAsync(target, arrow);
            PlaySound(Stats().AdditionalCastSound, ct);
        }
        // The explosion is not awaited, so the damage does not wait for it.
        ForgetCosmetic(PlayOnce(View().SpawnEffectAsync("magic_arrow_explosion", target, {}, ct)),
                       "magic arrow explosion");
        marks.Hide();
        co_await HitAll(useInfo, ct);
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override {
        // With an addition value of 4 the range is 4; the status replaces it with the whole map.
        // The hero's own tile is taken out in both cases.
        Ref<IAreaCalculator> reach = New<RangeAreaCalculator>(Stats().AdditionValue);
        if (_allMap) reach = AreaCalculator::AllMap();
        const auto others = New<XorAreaCalculator>(reach, AreaCalculator::SingleTile());   // not the hero himself
        return New<AbilityAreaCalculator>(others, AffectedAreaCalculator::TargetSingleTile(),
                                          AimRules{.TargetOnCenter = true});
    }

private:
    bool _allMap;   // as it was when the first arrow of the battle was aimed
};

}   // namespace

namespace cards {
Ref<AbilityController> MagicArrow(const AbilityServices& services) {
    return New<MagicArrowAbilityController>(services);
}
}   // namespace cards

}   // namespace battle
