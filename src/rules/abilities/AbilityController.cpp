/*
 * Works out whom a card use hits and how hard, and supplies the steps from which a kind's `Use` is
 * put together. `SetCard` has to come first, since cost, damage, stats and aim are all read
 * through the card it stores. `GetUseInfo` then bundles the area, a live query for targets and the
 * damage. A use typically passes that bundle to `BeginAttack`, waits in `UntilCast` and deals the
 * blow.
 */
#include "rules/abilities/AbilityController.h"

#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"
#include "rules/map/AbilityAreas.h"
#include "rules/map/TileMapAreaUtils.h"
#include "rules/records/Attack.h"
#include "rules/records/Stun.h"

namespace battle {

void AbilityController::SetCard(Ref<IAbilityCard> card) {
    _card = std::move(card);
    // The card has to be stored before this call, because `Aim` builds the calculator for the card
    // that is present now.
    _areaCalculator = Aim();
}

AbilityUseInfo AbilityController::GetUseInfo(const TileMapArea& affectedArea) const {
    // The query owns a reference to the controller and a copy of the area, so it can still be
    // called after this method has returned. It goes through the virtual `GetDamageables`, so a
    // kind that overrides that decides here too.
    const auto damageables = [self = Ref<const AbilityController>(this), affectedArea] {
        return self->GetDamageables(affectedArea);
    };
    const auto targets = damageables();
    // The damage is fixed now, from the targets of this moment, while later calls of the query may
    // return others.
    DamageInfo damage(GetDamageValue(targets), User().Transform(), Stats().EffectAttributes);
    if (!targets.empty() && User().HasStatus<ElementalistStatus>()) damage = ModifyEffect(damage, targets);
    return {affectedArea, damageables, damage};
}

IHeroView& AbilityController::View() const { return User().HeroView(); }

std::vector<Ref<IDamageable>> AbilityController::GetDamageables(const TileMapArea& affectedArea) const {
    return TileMapAreaUtils::GetAllDamageable(affectedArea, TileMap());
}

void AbilityController::PlaySound(const std::string& eventPath, const CancellationToken& ct) const {
    _services.Sounds.PlaySound(eventPath, ct);
}

TilePosition AbilityController::AimedTile(const TileMapArea& affectedArea) {
    // A line has no centre; its first tile lies next to the hero.
    return affectedArea.CenterTransform ? affectedArea.CenterTransform->ToTile() : affectedArea.TilesPositions.front();
}

DamageMarks AbilityController::BeginAttack(const AbilityUseInfo& useInfo, const CancellationToken& ct) const {
    PlaySound(Stats().CastSound, ct);
    User().LookAt(AimedTile(useInfo.TargetArea));
    return {_services.Markers, useInfo.TargetArea};
}

// The token is taken by value because a coroutine outlives the caller's arguments once it
// suspends. The running clip is handed back so that the caller can also wait for its end.
PlayingAnimation AbilityController::UntilCast(PlayingAnimation animation, CancellationToken ct) {
    const auto playing = co_await animation;
    co_await playing->WaitEvent(AnimationEventType::Cast, ct);
    co_return playing;
}

void AbilityController::TurnToHero(IDamageable& target) const {
    if (auto* unit = As<ITileMapMovable>(&target)) unit->LookAt(User().Transform());
}

// No coroutine: the targets are looked up during the call itself, not when the returned task is
// awaited.
Task<> AbilityController::HitAll(AbilityUseInfo useInfo, CancellationToken ct) {
    std::vector<Task<>> hits;
    for (const auto& target : useInfo.Damageables()) hits.push_back(target->InflictDamage(useInfo.DamageInfo, ct));
    return WhenAll(std::move(hits));
}

Task<> AbilityController::PushAll(AbilityUseInfo useInfo, int distance, CancellationToken ct) const {
    std::vector<Task<>> hits;
    for (const auto& target : useInfo.Damageables()) {
        // The lambda carries its own copy of the damage, since `useInfo` is gone once this method
        // returns and the hits may still be running.
        hits.push_back(target->TryMoveAndDamage([damage = useInfo.DamageInfo] { return damage; }, User().Transform(),
                                                ct, distance));
    }
    return WhenAll(std::move(hits));
}

Task<> AbilityController::HitAndStun(Ref<IDamageable> target, DamageInfo damage, int stunDuration,
                                     CancellationToken ct) {
    // The hit is awaited to its end before the check for death; otherwise a target about to die
    // could still be stunned. A survivor that cannot carry a status takes the damage only.
    co_await target->InflictDamage(std::move(damage), ct);
    if (target->IsDead()) co_return;
    if (auto* unit = As<IStatusable>(target.Get())) co_await unit->TryAddStatus(New<StunStatus>(stunDuration), ct);
}

Ref<AbilityAreaCalculator> AbilityController::AroundHero() {
    const auto ring = New<CircumferenceAreaCalculator>(3);
    return New<AbilityAreaCalculator>(ring, New<AroundUserAffectedAreaCalculator>(ring),
                                      AimRules{.TargetOnCenter = true});
}

// `length` sets both the tiles that can be aimed at and the line that is hit, so the two have to
// change together.
Ref<AbilityAreaCalculator> AbilityController::AlongLine(int length) {
    const auto lines = New<XorAreaCalculator>(New<CrossAreaCalculator>(length), AreaCalculator::SingleTile());
    return New<AbilityAreaCalculator>(lines, New<LineAffectedAreaCalculator>(length, 1));
}

}   // namespace battle
