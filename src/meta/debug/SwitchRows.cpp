/*
 * Builds the on and off rows for fights and heroes. The three switches behind god mode are
 * properties in debug.Values, written directly and followed by UpdateGodMode; the other rows are
 * asked of DebugService by name. The rows refer to debug, which has to outlive them.
 */
#include "meta/DebugService.h"
#include "meta/debug/Rows.h"

namespace meta {

DebugRows SwitchRows(DebugService& debug) {
    auto& values = debug.Values;
    // God mode is on while one of its three switches is.
    const auto part = [&debug](std::string title, ReactiveProperty<bool>& value) {
        return engine::DebugFlag(
            "Battle", std::move(title), [&value] { return value.Value(); },
            [&debug, &value](bool on) {
                // The value is set first: UpdateGodMode is not told what has changed, so called
                // earlier it could only see the old state.
                value.Set(on);
                debug.UpdateGodMode();
            });
    };
    const auto setAll = [&debug, &values](bool on) {
        // Pointers, because a braced list would otherwise hold copies, and Set has to reach the
        // properties themselves. UpdateGodMode runs once, after all three are set.
        for (auto* value : {&values.SuperDamageCard, &values.FreeCard, &values.Immortality}) value->Set(on);
        debug.UpdateGodMode();
    };
    return {
        part("Immortality", values.Immortality),
        engine::DebugFlag(
            "Battle", "GodMode", [&values] { return values.Immortality.Value() && values.FreeCard.Value(); }, setAll),
        part("FreeCard", values.FreeCard),
        part("SuperDamageCard", values.SuperDamageCard),
        debug.GetPrivateProperty("InfinityAP", "Battle", "InfinityAP"),

        debug.GetPrivateProperty("StunningStrongAttack", "Angel", "StunningStrongAttack"),
        debug.GetPrivateProperty("MovingStrongAttack", "Angel", "MovingStrongAttack"),
        debug.GetPrivateProperty("ChangeStartHp", "Mage", "ChangeStartHp"),
        debug.GetPrivateProperty("AllMapMagicArrow", "Mage", "AllMapMagicArrow"),
        debug.GetPrivateProperty("BuffChargeAbility", "Knight", "BuffChargeAbility"),
        debug.GetPrivateProperty("BlockFrontDamage", "Knight", "BlockFrontDamage"),
        debug.GetPrivateProperty("Fly", "Angel", "Fly"),
        debug.GetPrivateProperty("Elementalist", "Mage", "Elementalist")};
}

}   // namespace meta
