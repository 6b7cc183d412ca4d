#pragma once
#include <functional>
#include <span>
#include <string>

#include "base/Numbers.h"
#include "engine/Fwd.h"

namespace engine {

/// Shares of whole numbers, in single precision: percent / 100 * value.
struct PercentUtils {
    static float GetPercent(int value, float percent) noexcept { return percent / 100 * static_cast<float>(value); }
    static int GetCeilValue(int value, float percent) noexcept { return CeilPercent(value, percent); }
    static int GetFloorPercent(int value, float percent) noexcept { return FloorPercent(value, percent); }
};

struct AnalyticUtils {
    /// A deck for analytics: `[{"name":"Kick","level":3,"numCopies":2}]`, each kind of card once, in the order of the
    /// deck. `deck` has the name of a kind for each copy; `levelOf` answers -1 for a kind that the player does not
    /// have. "[]" when the deck cannot be told: an event without its cards is better than none.
    static std::string SerializeCards(std::span<const std::string> deck,
                                      const std::function<int(const std::string&)>& levelOf);
};

}   // namespace engine
