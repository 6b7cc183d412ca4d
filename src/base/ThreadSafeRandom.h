#pragma once
#include <cstdint>
#include <span>

#include "base/Random.h"

namespace base {

/// Chance for work on any thread: each has a course of its own, so nobody waits and nothing can be replayed.
class ThreadSafeRandom final : public Random {
public:
    ThreadSafeRandom() : Random(0) {}   // its own course is never drawn from

    /// The course of this thread.
    static std::mt19937& LocalRandom();

    /// From 0 on.
    int Next();
    /// From 0 or `minValue` to `maxValue` - 1. An empty range gives its beginning.
    int Next(int maxValue) { return Range(0, maxValue); }
    int Next(int minValue, int maxValue) { return Range(minValue, maxValue); }
    /// From 0 on and below 1.
    double NextDouble();
    void NextBytes(std::span<std::uint8_t> buffer);

protected:
    std::uint32_t Draw() override { return LocalRandom()(); }
};

}   // namespace base
