/*
 * Replaces the global forms of `new` and `delete`, so that tests can count how often a thread asks
 * for memory. Each `new` ends in Take, which counts and then calls malloc or aligned_alloc; the
 * throwing forms pass through TakeOrThrow on the way. Each `delete` is a plain free, which is
 * right for memory from either source.
 */
#include "platform/Allocations.h"

#include <cstdlib>
#include <new>

namespace {

// One counter for each thread: it needs no lock, and work on other threads cannot disturb a test.
// Freeing does not lower it.
thread_local std::size_t count = 0;

/// To the byte: the address sanitizer has to see who writes just behind the end.
void* Take(std::size_t size, std::size_t alignment = alignof(std::max_align_t)) noexcept {
    count++;
    // malloc may answer null for zero bytes, which TakeOrThrow would take for a lack of memory, so
    // at least one byte is asked for.
    if (alignment <= alignof(std::max_align_t)) return std::malloc(size ? size : 1);
    // The size passed on is a multiple of the alignment and above zero. With an alignment of 64, a
    // size of 0 becomes 64, and 65 becomes 128.
    return std::aligned_alloc(alignment, (size + alignment) / alignment * alignment);
}
void* TakeOrThrow(std::size_t size, std::size_t alignment = alignof(std::max_align_t)) {
    if (void* memory = Take(size, alignment)) return memory;
    throw std::bad_alloc();
}

}   // namespace

std::size_t AllocationCount() noexcept { return count; }

// All forms at once: the sanitizers' own would not match those that are left out.
void* operator new(std::size_t size) { return TakeOrThrow(size); }
void* operator new[](std::size_t size) { return TakeOrThrow(size); }
void* operator new(std::size_t size, const std::nothrow_t&) noexcept { return Take(size); }
void* operator new[](std::size_t size, const std::nothrow_t&) noexcept { return Take(size); }
void* operator new(std::size_t size, std::align_val_t by) { return TakeOrThrow(size, std::size_t(by)); }
void* operator new[](std::size_t size, std::align_val_t by) { return TakeOrThrow(size, std::size_t(by)); }
void* operator new(std::size_t size, std::align_val_t by, const std::nothrow_t&) noexcept {
    return Take(size, std::size_t(by));
}
void* operator new[](std::size_t size, std::align_val_t by, const std::nothrow_t&) noexcept {
    return Take(size, std::size_t(by));
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete[](void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete[](void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete(void* memory, const std::nothrow_t&) noexcept { std::free(memory); }
void operator delete[](void* memory, const std::nothrow_t&) noexcept { std::free(memory); }
void operator delete(void* memory, std::align_val_t) noexcept { std::free(memory); }
void operator delete[](void* memory, std::align_val_t) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t, std::align_val_t) noexcept { std::free(memory); }
void operator delete[](void* memory, std::size_t, std::align_val_t) noexcept { std::free(memory); }
void operator delete(void* memory, std::align_val_t, const std::nothrow_t&) noexcept { std::free(memory); }
void operator delete[](void* memory, std::align_val_t, const std::nothrow_t&) noexcept { std::free(memory); }
