#pragma once
#include <cstddef>
#include <string>

namespace base {

/// The calls that lead here, innermost first, without this one and the last `skipped` before it.
std::string StackText(std::size_t skipped = 0);

}   // namespace base
