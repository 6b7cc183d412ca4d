#include "meta/balance/ConstantBalanceService.h"

#include <algorithm>

#include "base/Json.h"
#include "engine/balance/SettingsService.h"
#include "rules/CardType.h"

namespace meta {

namespace {

struct BalanceConstant {
    std::string Constant, Value;
    const std::string& Key() const noexcept { return Constant; }
    BOOST_DESCRIBE_CLASS(BalanceConstant, (), (Constant, Value), (), ())
};

class Table final : public engine::DictionarySettingsService<BalanceConstant, std::string> {
public:
    explicit Table(engine::IJsonSettingLoader& loader) : DictionarySettingsService(loader) {}
};

[[noreturn]] void Fail(const BalanceConstant& row, std::string_view expected) {
    throw std::invalid_argument("BalanceConstant: " + row.Constant + " must be " + std::string(expected) + ", not \"" +
                                row.Value + "\"");
}

void Read(const BalanceConstant& row, std::string& value) { value = row.Value; }

void Read(const BalanceConstant& row, int& value) {
    const auto number = ParseNumber<int>(row.Value);
    if (!number) Fail(row, "a whole number");
    value = *number;
}

void Read(const BalanceConstant& row, float& value) {
    std::string text = row.Value;
    const bool hasPoint = text.find('.') != std::string::npos;
    std::ranges::replace(text, ',', '.');
    const auto number = ParseNumber<float>(text);
    if (!number || hasPoint) Fail(row, "a number such as 2,5");
    value = *number;
}

/// "12:30:00", with days and a point before it or without seconds
void Read(const BalanceConstant& row, TimeSpan& value) {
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

template <class T>
void Read(const BalanceConstant& row, std::vector<T>& value) {
    value = ReadAuthoredJson<std::vector<T>>(row.Value, "BalanceConstant: " + row.Constant);
}

}   // namespace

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

ConstantBalanceService::ConstantBalanceService(engine::IJsonSettingLoader& loader) {
    const Table table(loader);
    using Members =
        boost::describe::describe_members<Constants, boost::describe::mod_public | boost::describe::mod_inherited>;
    boost::mp11::mp_for_each<Members>([&](auto member) { Read(table.Get(member.name), _values.*member.pointer); });
}

}   // namespace meta
