#pragma once
#include <string>

#include <boost/describe/class.hpp>

#include "base/Clock.h"
#include "base/ContentName.h"
#include "base/Object.h"
#include "meta/Enums.h"
#include "meta/Fwd.h"
#include "rules/Enums.h"

namespace platform {
class Localization;
}

namespace meta {

/// Seconds between looks at a clock that somebody sees: few enough that it leaves none out.
constexpr float kClockPeriod = 0.2f;

/// How prices, amounts and times are written wherever the game shows them: a small picture, and "{0}" for the number.
/// Fill them with `platform::FillNumbered`.
class UiFormatConfig final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    /// What is free has a word in place of a number.
    std::string GetFormat(CostType type, const platform::Localization& texts) const;
    const std::string& GetFormat(CurrencyType type) const;
    /// The term of a line with the chance of such a card. There is none below `Rare`.
    const std::string& GetFormat(RarityValue rarity) const;
    const std::string& GetCardFormat() const { return CardFormat; }
    const std::string& GetTimerFormat() const { return TimerFormat; }   // hours, minutes, seconds
    std::string FormatTimer(TimeSpan timeLeft) const;                   // "49:05:07"; a time that is over is 0

    std::string SoftFormat = R"(<sprite name="soft_icon"> {0})", HardFormat = R"(<sprite name="hard_icon"> {0})";
    std::string InAppFormat = "in app {0}", CardFormat = R"(<sprite name="icon_cards"> {0})";
    std::string TimerFormat = "<sprite name=timer_icon> {0}:{1}:{2}";
    TextName FreeFormat;
    TextName LegendaryCardFractionFormat, EpicCardFractionFormat, RareCardFractionFormat;
    BOOST_DESCRIBE_CLASS(UiFormatConfig, (),
                         (SoftFormat, HardFormat, InAppFormat, CardFormat, TimerFormat, FreeFormat,
                          LegendaryCardFractionFormat, EpicCardFractionFormat, RareCardFractionFormat),
                         (), ())
};

}   // namespace meta
