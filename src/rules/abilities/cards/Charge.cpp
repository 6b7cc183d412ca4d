/*
 * Moves the hero along a straight line and strikes what stopped him. FindDash walks the line once
 * for the target list and once for Use, so both follow the same rule. Use runs to the end tile,
 * takes it, strikes, and lets the tile itself act last.
 */
#include "rules/ITimeModel.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

/// Runs straight on to whatever stands in the way, strikes it, and stuns it if it survives.
class ChargeAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        PlaySound(Stats().CastSound, ct);
        User().SetWasMovement(true);
        const TilePosition aimed = AimedTile(useInfo.TargetArea);
        const TilePosition start = User().Transform().ToTile();
        const Dash dash = FindDash(aimed);
        const TileMapRectTransform end = User().GetTransformForPosition(dash.End);
        User().LookAt(aimed);
        {
            // These three objects undo themselves in reverse order when the block is left, also by
            // an exception: the running animation stops, the dust goes, then the marks. All of
            // that is over before the blow.
            const DamageMarks marks(Services().Markers, TileMapArea({aimed}));
            const ScopedDispose dust(View().PlayEffectAsync("charge", ct));
            const Running running(View());
            if (dash.End != start) {
                // The scale multiplies the usual pace: a scale of 2 gives 30 units per second.
                const float speed = kChargeSpeed * co_await User().BattleTime().RunningTimeScaleAsync(ct);
                co_await User().MoveWithoutPlaceAsync(end, speed, ct);
                // The run does not put him on a tile, so he takes the end tile here, before the
                // blow.
                User().Place(end);
            }
        }
        // There is no target when the line ran to the edge of the map or ended at something that
        // cannot be damaged.
        if (dash.Target) co_await HitAndStun(dash.Target, useInfo.DamageInfo, Stats().AdditionValue, ct);
        // What lies on the tile acts after the blow.
        if (dash.End != start && !User().IsDead()) co_await User().PlaceAsync(end, ct);
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return New<CrossAreaEndsOnObjectAbilityCalculator>(10, false); }
    std::vector<Ref<IDamageable>> GetDamageables(const TileMapArea& affectedArea) const override {
        const Dash dash = FindDash(AimedTile(affectedArea));
        if (!dash.Target) return {};
        return {dash.Target};
    }

private:
    static constexpr float kChargeSpeed = 15;   // world units per second at the usual pace

    struct Dash {
        TilePosition End;          // the last free tile, which may be the hero's own
        Ref<IDamageable> Target;   // who stands behind it, or none
    };
    struct Running {
        explicit Running(IHeroView& view) : View(view) { View.StartFastMoveAnimation(); }
        Running(const Running&) = delete;
        ~Running() { View.StopFastMoveAnimation(); }
        IHeroView& View;
    };

    // The aimed tile gives only the direction; the walk may go past it. From (2,3), aimed at (4,3)
    // with an object on (6,3), the step is (1,0), End moves to (5,3) and Target is that object.
    Dash FindDash(TilePosition aimed) const {
        Dash dash{.End = User().Transform().ToTile()};
        const TilePosition step = (aimed - dash.End).Normalized();
        // A zero step would keep the loop on the hero's own tile.
        if (step == TilePosition::ZeroPosition) return dash;
        while (TileMap().PositionIsValid(dash.End + step)) {
            const ITile& next = TileMap()[dash.End + step];
            if (next.IsOccupied()) {
                dash.Target = Ref(As<IDamageable>(next.Object()));
                break;
            }
            dash.End = next.Position();
        }
        return dash;
    }
};

}   // namespace

namespace cards {
Ref<AbilityController> Charge(const AbilityServices& services) { return New<ChargeAbilityController>(services); }
}   // namespace cards

}   // namespace battle
