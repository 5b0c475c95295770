#include "engine/core/Heap.hpp"
#include <cstdint>
#include <cstdlib>
#include <malloc.h>
#include <sys/mman.h>

constexpr size_t ROOM = 512 << 20;   // addresses only, until they are used; beyond it the heap grows as ever
constexpr uintptr_t LARGE_PAGE = 2 << 20;

void UseLargePages() {
    if (!mallopt(M_MMAP_MAX, 0)) return;   // another allocator, such as a sanitizer's
    mallopt(M_ARENA_MAX, 1);
    mallopt(M_TRIM_THRESHOLD, int(2 * ROOM));
    void* room = std::malloc(ROOM);
    if (!room) return;
    const uintptr_t first = (uintptr_t(room) + LARGE_PAGE - 1) / LARGE_PAGE * LARGE_PAGE;
    madvise(reinterpret_cast<void*>(first), ROOM - LARGE_PAGE, MADV_HUGEPAGE);
    std::free(room);
}
