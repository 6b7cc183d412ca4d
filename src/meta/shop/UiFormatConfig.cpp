/*
 * Picks the text with which a price, an amount or a chance is written, and fills in the one for
 * timers. The `GetFormat` overloads return the text with its placeholders still open; two of them
 * throw for a value that has no format.
 */
#include "meta/shop/UiFormatConfig.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "platform/localization/Localization.h"
#include "rules/EnumText.h"

namespace meta {

// Returns a copy, since the word for `Free` is looked up in `texts` and the others are fields.
std::string UiFormatConfig::GetFormat(CostType type, const platform::Localization& texts) const {
    switch (type) {
        case CostType::Soft:
            return SoftFormat;
        case CostType::Hard:
            return HardFormat;
        case CostType::InApp:
            return InAppFormat;
        case CostType::Free:
            return texts.Text(FreeFormat);
    }
    throw std::out_of_range("There is no format for the cost type " + EnumText(type));
}

const std::string& UiFormatConfig::GetFormat(CurrencyType type) const {
    return type == CurrencyType::Soft ? SoftFormat : HardFormat;
}

const std::string& UiFormatConfig::GetFormat(RarityValue rarity) const {
    if (rarity == RarityValue::Rare) return RareCardFractionFormat;
    if (rarity == RarityValue::Epic) return EpicCardFractionFormat;
    if (rarity == RarityValue::Legendary) return LegendaryCardFractionFormat;
    throw std::out_of_range("There is no format for cards of the rarity " + EnumText(rarity));
}

std::string UiFormatConfig::FormatTimer(TimeSpan timeLeft) const {
    // Cuts off parts of a second and raises a negative time to 0. 176707 seconds become 49, 5 and
    // 7; hours are not turned into days.
    const std::int64_t seconds = std::max<std::int64_t>(timeLeft.Ticks / TimeSpan::kPerSecond, 0);
    return platform::FillNumbered(GetTimerFormat(),
                                  {fmt::format("{:02}", seconds / 3600), fmt::format("{:02}", seconds / 60 % 60),
                                   fmt::format("{:02}", seconds % 60)});
}

}   // namespace meta
