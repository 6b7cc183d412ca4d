#pragma once
#include <span>
#include <string>
#include <string_view>

#include "base/Numbers.h"
#include "engine/Fwd.h"

namespace base {
class Clock;
}

namespace engine {

/// Shares of whole numbers, in single precision: percent / 100 * value.
struct PercentUtils {
    static float GetPercent(int value, float percent) noexcept { return percent / 100 * static_cast<float>(value); }
    static int GetCeilValue(int value, float percent) noexcept { return CeilPercent(value, percent); }
    static int GetFloorPercent(int value, float percent) noexcept { return FloorPercent(value, percent); }
};

struct TimeUtils {
    /// Such as "07-03-25_14-05-09", for names of files.
    static std::string GetTime(const Clock& clock);
};

/// What analytics hear of a deck. Cards go by the names of their kinds.
struct AnalyticUtils {
    struct CardModel {
        std::string Type;
        int Level = 1;
    };
    /// `[{"name":"Kick","level":3,"numCopies":2}]`: each kind once, in the order of the deck. "[]" when the deck cannot
    /// be told: an event without its cards is better than none.
    static std::string SerializeCards(std::span<const CardModel> deck);
    static int GetNumberOfCopies(std::span<const CardModel> deck, std::string_view type);
    /// The first one's; -1 if there is none of that kind.
    static int GetLevel(std::span<const CardModel> deck, std::string_view type);
};

}   // namespace engine
