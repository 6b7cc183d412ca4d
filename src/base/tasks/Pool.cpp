/*
 * Recycles freed blocks through free lists, one per size step and thread; larger blocks go
 * straight to the system.
 */
#include "base/tasks/Pool.h"

#include <new>
#include <utility>

#include "base/threads/WorkerThread.h"

namespace base {

#if defined(__has_feature) && __has_feature(address_sanitizer)

void* Pool::Take(std::size_t size) { return ::operator new(size); }
void Pool::GiveBack(void* memory, std::size_t) noexcept { ::operator delete(memory); }
void GivePoolBack() noexcept {}

#else

namespace {

constexpr std::size_t kStep = 64;
constexpr std::size_t kClasses = 32;   // up to 2 KiB; larger frames are rare

struct Block {
    Block* Next;
};
thread_local Block* freeBlocks[kClasses] = {};

// Sizes 1 to 64 give 0, 65 gives 1 and 2048 gives 31; 2049 gives 32, which is past the lists.
std::size_t ClassOf(std::size_t size) { return (size - 1) / kStep; }

}   // namespace

void* Pool::Take(std::size_t size) {
    const std::size_t kind = ClassOf(size);
    if (kind >= kClasses) return ::operator new(size);
    if (Block* block = freeBlocks[kind]) {
        freeBlocks[kind] = block->Next;
        return block;
    }
    // Allocates the full step: a block first taken for 70 bytes may next have to hold 128.
    return ::operator new((kind + 1) * kStep);
}

void Pool::GiveBack(void* memory, std::size_t size) noexcept {
    const std::size_t kind = ClassOf(size);
    if (kind >= kClasses) return ::operator delete(memory);
    // The link is written into the freed block itself. `size` must be the one given to `Take`, or
    // the block joins a list for another size.
    freeBlocks[kind] = new (memory) Block{freeBlocks[kind]};
}

void GivePoolBack() noexcept {
    for (Block*& first : freeBlocks) {
        while (first) ::operator delete(std::exchange(first, first->Next));
    }
}

#endif

}   // namespace base
