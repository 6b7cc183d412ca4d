#pragma once
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>
#include <cstdint>
#include <ranges>
#include <string>
#include <vector>

#include "base/Collections.h"
#include "base/Random.h"
#include "base/checks/Assert.h"

namespace base {

/// Something that is drawn by weight, but only when nothing of a higher priority stands beside it.
template <class T>
concept PriorityWeighted = requires(const T& item) {
    { item.Weight } -> std::convertible_to<int>;
    { item.Priority } -> std::convertible_to<int>;
};

/// Choices and distributions by chance. A `Random` belongs to one thread; a `ThreadSafeRandom` serves all.
class RandomUtils {
public:
    /// True in `percent` + 1 of 100 throws, because the thrown number may equal it; never for 0 and always from 99 on.
    static bool RandomThrow(Random& random, float percent) {
        return percent > 0 && percent >= static_cast<float>(random.Below(100));
    }

    /// From 0 on and below 1.
    static double GetRandomNumber(Random& random);
    /// From `minimum` on and below `maximum`; an empty range gives `minimum`.
    static double GetRandomNumber(Random& random, double minimum, double maximum) {
        return minimum + (maximum - minimum) * GetRandomNumber(random);
    }
    static float GetRandomNumber(Random& random, float minimum, float maximum) {
        return minimum + (maximum - minimum) * static_cast<float>(GetRandomNumber(random));
    }
    static int GetRandomNumber(Random& random, int minimum, int maximum) { return random.Range(minimum, maximum); }

    template <std::ranges::forward_range Collection>
    static const auto& GetRandomElement(Random& random, const Collection& collection) {
        const auto count = static_cast<int>(std::ranges::size(collection));
        if (count == 0) throw std::out_of_range("GetRandomElement: the collection is empty");
        return *std::ranges::next(std::ranges::begin(collection), random.Below(count));
    }

    /// One of the named values of a described enumeration.
    template <class T>
    static T GetRandomEnum(Random& random) {
        std::vector<T> values;
        boost::mp11::mp_for_each<boost::describe::describe_enumerators<T>>(
            [&values](auto enumerator) { values.push_back(enumerator.value); });
        return GetRandomElement(random, values);
    }

    /// A key, as often as its weight says; one of weight 0 never. Null, and an assertion in the log, when all weigh
    /// nothing.
    template <class T>
    static const T* GetRandomElementWeighted(Random& random, const ZKDictionary<T, int>& weights) {
        const int sum = SumOf(weights);
        if (sum > 0) return &Drawn(weights, random.Below(sum)).first;
        Assert::Throw("Wrong logic.");
        return nullptr;
    }

    /// A weighted choice among the elements of the highest priority.
    template <PriorityWeighted T>
    static const T* GetRandomElementPriorityWeighted(Random& random, const std::vector<T>& collection) {
        ZKDictionary<const T*, int> highest;
        for (const T& item : collection) {
            if (!highest.IsEmpty() && item.Priority < highest.begin()->first->Priority) continue;
            if (!highest.IsEmpty() && item.Priority > highest.begin()->first->Priority) highest.Clear();
            highest.Add(&item, item.Weight);
        }
        const int sum = SumOf(highest);
        if (sum > 0) return Drawn(highest, random.Below(sum)).first;
        Assert::Throw("Invalid weighted collection. Remaining items: " + std::to_string(highest.Count()));
        return nullptr;
    }

    /// `elementsCount` counts that make up `totalCount`; each unit falls into any of them alike.
    static std::vector<int> GetRandomDistribution(Random& random, int elementsCount, int totalCount);
    /// `elementsCount` marks, of which `selectedElementsCount` are set; every such choice is equally likely.
    static std::vector<bool> GetRandomSelectDistribution(Random& random, int elementsCount, int selectedElementsCount);

    /// Shares `totalCount` among the keys by their weights. What the whole parts leave over is drawn by weight. All
    /// counts are 0 when all weights are.
    template <class T>
    static ZKDictionary<T, int> GetRandomDistributionElementWeighted(Random& random,
                                                                     const ZKDictionary<T, int>& weights,
                                                                     int totalCount) {
        const int sum = SumOf(weights);
        const float unit = sum > 0 ? static_cast<float>(totalCount) / static_cast<float>(sum) : 0;
        ZKDictionary<T, int> counts;
        int left = totalCount;
        for (const auto& [key, weight] : weights)
            left -= counts.Add(key, static_cast<int>(unit * static_cast<float>(weight)));   // toward zero
        for (; left >= 1 && sum > 0; --left) ++counts.At(Drawn(weights, random.Below(sum)).first);
        return counts;
    }

private:
    template <class T>
    static int SumOf(const ZKDictionary<T, int>& weights) {
        std::int64_t sum = 0;
        for (const auto& [key, weight] : weights) {
            if (weight < 0)
                throw std::out_of_range("A weight is negative: " + std::to_string(weight) + "; use 0 for never");
            sum += weight;
        }
        if (sum > INT32_MAX) throw std::out_of_range("The weights add up to more than an int holds");
        return static_cast<int>(sum);
    }
    /// The entry into whose share `draw` falls, a number below the sum of all weights.
    template <class T>
    static const std::pair<const T, int>& Drawn(const ZKDictionary<T, int>& weights, int draw) {
        auto entry = weights.begin();
        for (; draw >= entry->second; ++entry) draw -= entry->second;
        return *entry;
    }
};

}   // namespace base
