#pragma once
#include <cstdint>
#include <random>
#include <utility>
#include <vector>

#include "base/Object.h"

namespace base {

/// Where chance comes from. Take a `Random&` in the constructor: who makes it with a known seed can replay a whole
/// battle, on every machine alike. A test that wants one certain outcome overrides the two virtual draws, through which
/// all others go.
class Random : public virtual Object {
public:
    /// A different course each time.
    Random();
    explicit Random(std::uint32_t seed) : _seed(seed), _generator(seed) {}

    /// What made this course; worth a line in the log of a battle.
    std::uint32_t Seed() const noexcept { return _seed; }

    /// A whole number from 0 to `count` - 1, each equally likely. `count` must be positive.
    virtual int Below(int count);
    /// From 0 to 1, both included.
    virtual float Unit();

    /// From `first` to `end` - 1. An empty range gives `first`.
    int Range(int first, int end);
    /// Both ends included.
    float Range(float lowest, float highest);

    struct Point {
        float X, Y;
    };
    /// Anywhere in the circle with radius 1, evenly spread over its area.
    Point InUnitCircle();

    template <class T>
    void Shuffle(std::vector<T>& items) {
        for (std::size_t left = items.size(); left > 1; --left) {
            using std::swap;
            swap(items[left - 1], items[static_cast<std::size_t>(Below(static_cast<int>(left)))]);
        }
    }

protected:
    /// 32 bits by chance, from which everything is made.
    virtual std::uint32_t Draw() { return _generator(); }

private:
    std::uint32_t _seed;
    std::mt19937 _generator;   // its numbers are the same everywhere; the standard's distributions are not
};

}   // namespace base
