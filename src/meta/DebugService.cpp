/*
 * Builds menu options that show and change the fields of one DebugValues record as text, and
 * switches the fields that belong together. GetPrivateProperty finds a field by its described
 * name, and the field's type selects the Shown form that converts it to and from text through
 * JSON. The options work on the record itself, not on a copy, so the service has to outlive every
 * option it hands out.
 */
#include "meta/DebugService.h"

#include <stdexcept>

#include "base/Json.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"
#include "rules/StatusType.h"

namespace meta {
namespace {

/// A value as the menu shows and takes it.
template <class T>
struct Shown {
    static constexpr engine::DebugOptionKind Kind = engine::DebugOptionKind::Value;
    // Enumerations list their described names; other types return an empty list.
    static std::vector<std::string> Choices() {
        std::vector<std::string> names;
        if constexpr (std::is_enum_v<T>)
            boost::mp11::mp_for_each<boost::describe::describe_enumerators<T>>(
                [&](auto one) { names.emplace_back(one.name); });
        return names;
    }
    static std::string Read(const T& value) {
        if constexpr (std::is_enum_v<T>) return std::string(battle::EnumText(value));
        const Json json = ToJson(value);
        // A JSON string is shown without its quotes, anything else as JSON text, so the number 20
        // appears as 20.
        return json.is_string() ? json.get<std::string>() : json.dump();
    }
    static void Write(T& value, const std::string& text, const std::string& title) {
        // Names and strings arrive bare and must become JSON strings first: Fly turns into "Fly"
        // with quotes, and dump also escapes special characters. Numbers pass unchanged, since
        // quotes would make them strings.
        constexpr bool isQuoted = std::is_enum_v<T> || std::is_same_v<T, std::string>;
        ReadAuthoredJsonInto(value, isQuoted ? Json(text).dump() : text, title);
    }
};
template <>
struct Shown<bool> {
    static constexpr engine::DebugOptionKind Kind = engine::DebugOptionKind::Flag;
    static std::vector<std::string> Choices() { return {}; }
    static std::string Read(bool value) { return value ? "true" : "false"; }
    static void Write(bool& value, const std::string& text, const std::string& title) {
        ReadAuthoredJsonInto(value, text, title);
    }
};
/// Whoever follows it hears of the change.
template <>
struct Shown<ReactiveProperty<bool>> : Shown<bool> {
    // Kind and Choices are inherited, so the menu treats it like a plain flag.
    static std::string Read(const ReactiveProperty<bool>& value) { return Shown<bool>::Read(value.Value()); }
    static void Write(ReactiveProperty<bool>& value, const std::string& text, const std::string& title) {
        // Parsed into a local first: if the text raises, Set is never reached and the property
        // keeps its value.
        bool now = false;
        Shown<bool>::Write(now, text, title);
        value.Set(now);
    }
};

}   // namespace

// Computed from the three switches as they stand at the call, so call it after changing them.
// InfinityAP does not count.
void DebugService::UpdateGodMode() {
    Values.GodMode.Set(Values.Immortality.Value() || Values.FreeCard.Value() || Values.SuperDamageCard.Value());
}

void DebugService::SetTestParams(std::string dungeonId, std::string worldId) {
    Values.TestDungeonId = std::move(dungeonId);
    Values.TestWorldId = std::move(worldId);
}

// Switching off clears all four values, even one that had been turned on by itself before.
void DebugService::SetTestMode(bool isOn) {
    Values.TestModeEnabled = isOn;
    Values.Immortality.Set(isOn);
    Values.InfinityAP.Set(isOn);
    Values.ResurrectAfterDeath = isOn;
}

// The order of the calls below fixes the order of the list; with every switch off it is empty.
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

engine::DebugOption DebugService::GetPrivateProperty(std::string name, std::string category,
                                                     std::string_view propertyName, std::vector<std::string> choices,
                                                     int sortPriority) {
    engine::DebugOption option{.Category = std::move(category),
                               .Title = std::move(name),
                               .Choices = std::move(choices),
                               .SortPriority = sortPriority};
    boost::mp11::mp_for_each<base::detail::MembersOf<DebugValues>>([&](auto member) {
        // Leaves only this member's turn; the walk goes on to the next one.
        if (member.name != propertyName) return;
        auto& value = Values.*member.pointer;
        using Form = Shown<std::remove_cvref_t<decltype(value)>>;
        option.Kind = Form::Kind;
        // Choices from the caller win over the names of an enumeration.
        if (option.Choices.empty()) option.Choices = Form::Choices();
        // The reference is bound to the field in Values, so it stays good after this lambda ends
        // and reads the current value each time.
        option.Read = [&value] { return Form::Read(value); };
        option.Write = [&value, title = option.Title](const std::string& text) { Form::Write(value, text, title); };
    });
    // Read is still empty only if no member had the name, so a misspelled one fails here and not
    // when the menu is used.
    if (!option.Read) throw std::invalid_argument("There is no debug value \"" + std::string(propertyName) + "\"");
    return option;
}

}   // namespace meta
