/*
 * Fills the Constants record from the rows of its table when the service is constructed. The type
 * of each member selects the ReadConstant overload that parses its row, and a text of the wrong
 * form raises an exception naming the row.
 */
#include "meta/balance/ConstantBalanceService.h"

#include <algorithm>

#include "base/Json.h"
#include "base/text/SettingText.h"
#include "rules/CardType.h"

namespace meta {

namespace {

[[noreturn]] void Fail(const BalanceConstant& row, std::string_view expected) {
    throw std::invalid_argument("BalanceConstant: " + row.ToString() + "; it must be " + std::string(expected));
}

}   // namespace

void ReadConstant(const BalanceConstant& row, std::string& value) { value = row.Value; }

void ReadConstant(const BalanceConstant& row, int& value) {
    const auto number = ParseNumber<int>(row.Value);
    if (!number) Fail(row, "a whole number");
    value = *number;
}

// The decimal sign is a comma: "2,5" becomes "2.5" and is read as 2.5. A text that already has a
// point is refused, which must be noted before the replacement, because afterwards the two look
// alike.
void ReadConstant(const BalanceConstant& row, float& value) {
    std::string text = row.Value;
    const bool hasPoint = text.find('.') != std::string::npos;
    std::ranges::replace(text, ',', '.');
    const auto number = ParseNumber<float>(text);
    if (!number || hasPoint) Fail(row, "a number such as 2,5");
    value = *number;
}

// A colon is required, so a bare "3" is refused even if it parses as days. Negative times are
// refused too, while 00:00:00 is accepted.
void ReadConstant(const BalanceConstant& row, TimeSpan& value) {
    const auto time = ParseTimeSpan(row.Value);
    const bool isOfDay = row.Value.find(':') != std::string::npos;   // not days alone
    if (!time || !isOfDay || *time < TimeSpan{}) Fail(row, "a time such as 12:30:00");
    value = *time;
}

void ReadConstant(const BalanceConstant& row, std::vector<std::string>& value) {
    // The title carries the row's name, since the JSON text alone would not tell which constant it
    // belongs to.
    value = ReadAuthoredJson<std::vector<std::string>>(row.Value, "BalanceConstant: " + row.Constant);
}

void ReadConstant(const BalanceConstant& row, std::vector<CardType>& value) {
    value = ReadAuthoredJson<std::vector<CardType>>(row.Value, "BalanceConstant: " + row.Constant);
}

float CardDropChance::GetChance(RarityValue rarity) const {
    switch (rarity) {
        case RarityValue::Common:
            return CommonDropChange;
        case RarityValue::Rare:
            return RareDropChange;
        case RarityValue::Epic:
            return EpicDropChange;
        case RarityValue::Legendary:
            return LegendaryDropChange;
        case RarityValue::Special:
            return SpecialDropChange;
        // A rarity without a weight raises instead of counting as zero.
        default:
            throw std::out_of_range("rarity " + std::to_string(static_cast<int>(rarity)));
    }
}

// Constants describes no members of its own, only its bases, so without mod_inherited the list
// would be empty and nothing would be read.
ConstantBalanceService::ConstantBalanceService(engine::IJsonSettingLoader& loader) : DictionarySettingsService(loader) {
    using Members =
        boost::describe::describe_members<Constants, boost::describe::mod_public | boost::describe::mod_inherited>;
    boost::mp11::mp_for_each<Members>([&](auto member) { ReadConstant(Get(member.name), _values.*member.pointer); });
    // RewardAdUnitId is not among the described members, so the loop passes it by; its row has
    // another name and is read here.
    _values.RewardAdUnitId = GetValue<std::string>("AndroidRewardAdUnitId");
}

}   // namespace meta
