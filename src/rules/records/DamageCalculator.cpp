/*
 * Works out how much damage a unit takes by sending the hit through a chain of steps, each of
 * which starts from the value the last one left. The block from ahead is taken off after the
 * chain, from what remains. Statuses are looked up afresh on each call, so gaining or losing one
 * needs no change to the chain. The same result lets ModifyEffect choose the element that hurts a
 * group of targets most. The calculator keeps references to its owner and statuses, so both must
 * outlive it.
 */
#include "rules/records/DamageCalculator.h"

#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>
#include <cstdlib>

#include "base/Numbers.h"
#include "rules/map/Direction.h"
#include "rules/map/ITileMapObject.h"
#include "rules/map/ITileMapObjectView.h"
#include "rules/records/Defence.h"

namespace battle {
namespace {

/// Whether all tiles of the source lie ahead of the holder, and one of them in the band of three lanes before him.
bool BlocksFront(const ITileMapObject& holder, const TileMapRectTransform& source) {
    // A step of zero would make every product below 0, and then nothing is blocked.
    const TilePosition ahead = DirectionExtensions::ToGridStep(
        holder.View() ? DirectionExtensions::ToDirection(holder.View()->Forward()) : DirectionType::None);
    const TilePosition place = holder.Transform().ToTile();
    bool inBand = false;
    for (const TilePosition tile : source.Tiles()) {
        const TilePosition way = tile - place;
        // The dot product is positive only for tiles ahead. Facing (0, 1), a tile at offset (1, 0)
        // gives 0, so one tile beside the holder is enough to refuse the block.
        if (way.X * ahead.X + way.Z * ahead.Z <= 0) return false;
        // The cross product is the sideways distance in lanes. Facing (0, 1), offset (1, 2) gives
        // 1 and is in the band; (2, 1) gives 2, which does not count but does not refuse either.
        if (std::abs(way.X * ahead.Z - way.Z * ahead.X) <= 1) inBand = true;
    }
    return inBand;
}

}   // namespace

// Damage is a copy, so the caller's hit stays as it was. Only the value passes from step to step;
// source and element stay, and one step that asks for a block is enough to set it.
CalculatorResult Modify(DamageInfo damage, std::span<const Ref<IDamageModificator>> modificators) {
    CalculatorResult result;
    for (const auto& modificator : modificators) {
        auto step = modificator->Modify(damage);
        damage.Value = step.Value;
        result.ActivateBlock |= step.ActivateBlock;
        if (!step.EffectId.empty()) result.EffectIds.push_back(std::move(step.EffectId));
    }
    result.Damage = damage.Value;
    return result;
}

// Needs at least one candidate. The first is taken whatever its sum, and a later one must be
// strictly better, so a tie, or an empty target list, goes to the earliest.
DamageInfo GetMaxByPossibleDamage(std::span<const DamageInfo> candidates, std::span<const Ref<IDamageable>> targets) {
    const DamageInfo* best = nullptr;
    std::int64_t most = 0;
    for (const DamageInfo& candidate : candidates) {
        std::int64_t sum = 0;
        for (const auto& target : targets) sum += target->GetPossibleDamage(candidate);
        if (best && sum <= most) continue;
        best = &candidate;
        most = sum;
    }
    return *best;
}

// Tries the same value and source with every element except Pure; ties go to the element declared
// first.
DamageInfo ModifyEffect(const DamageInfo& damage, std::span<const Ref<IDamageable>> targets) {
    std::vector<DamageInfo> candidates;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<EffectAttribute>>([&](auto element) {
        if (element.value != EffectAttribute::Pure) candidates.emplace_back(damage.Value, damage.Source, element.value);
    });
    return GetMaxByPossibleDamage(candidates, targets);
}

DamageCalculator::DamageCalculator(const ITileMapObject& owner, const StatusPresenter& statuses)
    : _owner(owner), _statuses(statuses) {
    Add(New<WeaknessDamageModificator>(statuses));
}

// Hides the container's Add, which is not virtual, so duplicates are refused only when it is
// called on a DamageCalculator.
void DamageCalculator::Add(Ref<IDamageModificator> modificator) {
    if (std::ranges::find(Modificators(), modificator) == Modificators().end()) {
        ModificatorContainer::Add(std::move(modificator));
    }
}

CalculatorResult DamageCalculator::GetDamage(const DamageInfo& damage) const {
    CalculatorResult result = Modify(damage, Modificators());
    const auto* block = _statuses.GetStatus<BlockFrontDamageStatus>();
    if (block && damage.Source && BlocksFront(_owner, *damage.Source)) {
        // The subtraction runs in 64 bits, so it cannot overflow before Saturate brings it back to
        // int.
        result.Damage = Saturate(std::int64_t{result.Damage} - CeilPercent(result.Damage, block->Percent));
        result.EffectIds.push_back("block");
        result.ActivateBlock = true;
    }
    return result;
}

IDamageModificator::Result WeaknessDamageModificator::Modify(const DamageInfo& damage) const {
    const auto* weakness = _statuses.GetStatus<FireEffectWeaknessStatus>();
    // Only the first element of the hit counts, here and in the resistance step.
    if (!weakness || damage.FirstEffectAttribute() != weakness->GetEffectAttribute()) return {damage.Value};
    const auto value = static_cast<float>(damage.Value);
    switch (weakness->ModifierType) {
        case ModifierType::Multiplier:
            // The fraction is dropped: 1.5 times 5 is 7.5, which becomes 7.
            return {FloorToInt(weakness->WeaknessValue * value)};
        case ModifierType::Sum:
            return {FloorToInt(weakness->WeaknessValue + value)};
    }
    return {damage.Value};
}

IDamageModificator::Result DamageResistanceModificator::Modify(const DamageInfo& damage) const {
    if (damage.FirstEffectAttribute() != _attribute) return {damage.Value};
    if (damage.Value <= 0) return {.Value = damage.Value, .ActivateBlock = true};
    // Rounds up in the holder's favour: a share of 0.3 takes 2 from a hit of 5, and the whole of a
    // hit of 1.
    const int resisted = CeilToInt(_share * static_cast<float>(damage.Value));
    return {Saturate(std::int64_t{damage.Value} - resisted), "resistance_effect", true};
}

IDamageModificator::Result RageDamageModificator::Modify(const DamageInfo& damage) const {
    // The extra is rounded up as well: a share of 0.25 turns 10 into 13.
    return {Saturate(std::int64_t{damage.Value} + CeilToInt(_share * static_cast<float>(damage.Value)))};
}

IDamageModificator::Result SimpleDamageModificator::Modify(const DamageInfo& damage) const {
    // Applies to hits of any element; a negative _damage lowers the hit.
    return {Saturate(std::int64_t{damage.Value} + _damage)};
}

}   // namespace battle
