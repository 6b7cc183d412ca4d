#pragma once
#include <cstdint>

namespace base {

/// Joins hash codes into one. The result differs from run to run and must not be stored.
class HashUtils {
public:
    template <class... Hashes>
    static std::int32_t Combine(std::int32_t h1, std::int32_t h2, Hashes... more) {
        return Fold(Seed(), h1, h2, more...);
    }
    static constexpr std::int32_t CombineImpl(std::int32_t h1, std::int32_t h2) {
        const auto bits = static_cast<std::uint32_t>(h1);
        const std::uint32_t rotated = bits << 5 | bits >> 27;
        return static_cast<std::int32_t>((rotated + bits) ^ static_cast<std::uint32_t>(h2));
    }

private:
    static std::int32_t Seed();
    static std::int32_t Fold(std::int32_t hash) { return hash; }
    template <class... Hashes>
    static std::int32_t Fold(std::int32_t hash, std::int32_t next, Hashes... more) {
        return Fold(CombineImpl(hash, next), more...);
    }
};

}   // namespace base
