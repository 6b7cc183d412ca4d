/*
 * Holds the operations on the debug values: switching groups of them together, turning them into
 * hero statuses, and offering single ones as rows of the debug menu. A row finds its value by the
 * member's name and reads and writes it as JSON text. The special JSON form makes a followed
 * switch look like a plain bool there.
 */
#include "meta/debug/DebugService.h"

#include <stdexcept>

#include "base/Json.h"
#include "rules/abilities/CardType.h"
#include "rules/statuses/StatusType.h"

/// The value alone. Whoever follows it hears of the change.
template <>
struct base::JsonForm<base::ReactiveProperty<bool>> {
    static void Read(JsonReader& reader, const Json& node, ReactiveProperty<bool>& property) {
        bool value = false;
        reader.Read(node, value);
        // Set is used instead of replacing the property, so its followers stay attached.
        property.Set(value);
    }
    static Json Write(const ReactiveProperty<bool>& property) { return Json(property.Value()); }
};

namespace meta {

void DebugService::UpdateGodMode() {
    // One of the three is enough; InfinityAP does not count. The result is stored, so this has to
    // be called after a change.
    Values.GodMode.Set(Values.Immortality.Value() || Values.FreeCard.Value() || Values.SuperDamageCard.Value());
}

void DebugService::SetTestParams(std::string dungeonId, std::string worldId) {
    Values.TestDungeonId = std::move(dungeonId);
    Values.TestWorldId = std::move(worldId);
}

void DebugService::SetTestMode(bool isOn) {
    Values.TestModeEnabled = isOn;
    // Switching the test mode off also clears these switches if they were turned on by hand.
    Values.Immortality.Set(isOn);
    Values.InfinityAP.Set(isOn);
    Values.ResurrectAfterDeath = isOn;
}

std::vector<battle::StatusType> DebugService::GetHeroStatuses() const {
    using battle::StatusType;
    std::vector<StatusType> statuses;
    const auto add = [&](bool isOn, StatusType status) {
        if (isOn) statuses.push_back(status);
    };
    add(Values.StunningStrongAttack, StatusType::StunningStrongAttack);
    add(Values.MovingStrongAttack, StatusType::MovingStrongAttack);
    add(Values.BuffChargeAbility, StatusType::ChargeBuff);
    add(Values.AllMapMagicArrow, StatusType::AllMapMagicArrow);
    add(Values.ChangeStartHp, StatusType::ChangeStartHp);
    add(Values.BlockFrontDamage, StatusType::BlockFrontDamage);
    add(Values.Fly, StatusType::Fly);
    add(Values.Elementalist, StatusType::Elementalist);
    return statuses;
}

DebugOption DebugService::GetPrivateProperty(std::string name, std::string category, std::string_view propertyName,
                                             std::vector<std::string> choices, int sortPriority) {
    DebugOption option{std::move(name), std::move(category), sortPriority, std::move(choices), {}, {}};
    // The members differ in type, so they are visited at compile time while the names are compared
    // at run time.
    boost::mp11::mp_for_each<base::detail::MembersOf<DebugValues>>([&](auto member) {
        if (member.name != propertyName) return;
        auto& value = Values.*member.pointer;
        // Both functions refer to the value inside this service, so the option must not be used
        // after the service is gone.
        option.Read = [&value] { return WriteJson(value, -1); };
        option.Write = [&value, title = option.Name](const std::string& text) { ReadJsonInto(value, text, title); };
    });
    // Read is still empty if no member had the name, so a misspelt one raises when the row is
    // made.
    if (!option.Read) throw std::invalid_argument("There is no debug value \"" + std::string(propertyName) + "\"");
    return option;
}

}   // namespace meta
