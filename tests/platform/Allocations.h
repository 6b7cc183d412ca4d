#pragma once
#include <cstddef>

/// How often the calling thread has asked for memory with `new` since it began. For tests of what runs in every frame.
std::size_t AllocationCount() noexcept;
