/*
 * Draws one random seed on first use and keeps it for the process.
 */
#include "kit/text/HashUtils.h"

#include <random>

namespace base {

std::int32_t HashUtils::Seed() {
    static const auto seed = static_cast<std::int32_t>(std::random_device{}());
    return seed;
}

}   // namespace base
