#include "meta/balance/ConstantBalanceService.h"

#include <algorithm>

#include "base/Json.h"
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

void ReadConstant(const BalanceConstant& row, float& value) {
    std::string text = row.Value;
    const bool hasPoint = text.find('.') != std::string::npos;
    std::ranges::replace(text, ',', '.');
    const auto number = ParseNumber<float>(text);
    if (!number || hasPoint) Fail(row, "a number such as 2,5");
    value = *number;
}

void ReadConstant(const BalanceConstant& row, TimeSpan& value) {
    std::string_view text = row.Value;
    const auto take = [&](char end, bool optional) -> std::int64_t {
        const std::size_t length = text.find(end);
        if (length == std::string_view::npos && optional) return 0;
        const auto number = ParseNumber<std::int64_t>(text.substr(0, length));
        if (!number || *number < 0) Fail(row, "a time such as 12:30:00");
        text.remove_prefix(length == std::string_view::npos ? text.size() : length + 1);
        return *number;
    };
    const std::int64_t days = take('.', true), hours = take(':', false), minutes = take(':', false);
    const std::int64_t seconds = text.empty() ? 0 : take(':', false);
    if (hours > 23 || minutes > 59 || seconds > 59 || !text.empty()) Fail(row, "a time such as 12:30:00");
    value = TimeSpan::FromDays(days) + TimeSpan::FromHours(hours) + TimeSpan::FromMinutes(minutes) +
            TimeSpan::FromSeconds(seconds);
}

void ReadConstant(const BalanceConstant& row, std::vector<std::string>& value) {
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
        default:
            throw std::out_of_range("rarity " + std::to_string(static_cast<int>(rarity)));
    }
}

ConstantBalanceService::ConstantBalanceService(engine::IJsonSettingLoader& loader) : DictionarySettingsService(loader) {
    using Members =
        boost::describe::describe_members<Constants, boost::describe::mod_public | boost::describe::mod_inherited>;
    boost::mp11::mp_for_each<Members>([&](auto member) { ReadConstant(Get(member.name), _values.*member.pointer); });
    _values.RewardAdUnitId = GetValue<std::string>("AndroidRewardAdUnitId");
}

}   // namespace meta
