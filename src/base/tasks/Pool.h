#pragma once
#include <cstddef>

namespace base {

/// Memory for coroutine frames and task results. What is given back is kept for the next frame of that size, so that a
/// running scene asks the system for none. (Under the address sanitizer each block is the system's own, so that it sees
/// a frame used after its end.)
class Pool {
public:
    static void* Take(std::size_t size);
    static void GiveBack(void* memory, std::size_t size) noexcept;
};

}   // namespace base
