#include "base/ThreadSafeRandom.h"

#include <limits>
#include <mutex>

#include "base/RandomUtils.h"

namespace base {
namespace {

std::uint32_t NextSeed() {
    static std::mutex lock;
    static std::mt19937 global(std::random_device{}());
    const std::lock_guard turn(lock);
    return global();
}

}   // namespace

std::mt19937& ThreadSafeRandom::LocalRandom() {
    thread_local std::mt19937 local(NextSeed());
    return local;
}

int ThreadSafeRandom::Next() { return Below(std::numeric_limits<int>::max()); }
double ThreadSafeRandom::NextDouble() { return RandomUtils::GetRandomNumber(*this); }

void ThreadSafeRandom::NextBytes(std::span<std::uint8_t> buffer) {
    for (std::uint8_t& byte : buffer) byte = static_cast<std::uint8_t>(Draw());
}

}   // namespace base
