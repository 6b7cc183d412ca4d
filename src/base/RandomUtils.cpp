#include "base/RandomUtils.h"

namespace base {

double RandomUtils::GetRandomNumber(Random& random) {
    // Two draws fill the 53 bits that a double tells apart.
    constexpr int high = 1 << 27, low = 1 << 26;
    const double first = random.Below(high), second = random.Below(low);
    return (first * low + second) / (static_cast<double>(high) * low);
}

std::vector<int> RandomUtils::GetRandomDistribution(Random& random, int elementsCount, int totalCount) {
    std::vector<int> counts(static_cast<std::size_t>(elementsCount));
    for (int i = 0; i < totalCount; ++i) ++counts.at(static_cast<std::size_t>(random.Below(elementsCount)));
    return counts;
}

std::vector<bool> RandomUtils::GetRandomSelectDistribution(Random& random, int elementsCount,
                                                           int selectedElementsCount) {
    if (selectedElementsCount > elementsCount)
        throw std::out_of_range("GetRandomSelectDistribution: cannot select " + std::to_string(selectedElementsCount) +
                                " of " + std::to_string(elementsCount));
    std::vector<bool> selected(static_cast<std::size_t>(elementsCount));
    // Each slot is taken with the chance that the rest of the choice needs it.
    for (int slot = 0, left = selectedElementsCount; left > 0; ++slot) {
        if (random.Below(elementsCount - slot) >= left) continue;
        selected[static_cast<std::size_t>(slot)] = true;
        --left;
    }
    return selected;
}

}   // namespace base
