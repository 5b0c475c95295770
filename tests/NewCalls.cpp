/*
 * Replaces the global operator new and delete so that tests can count the calls of each thread and
 * the bytes held by the whole program. Every new goes through Allocate and every delete through
 * Free. Both measure a block with malloc_usable_size, so what was added is later subtracted
 * exactly.
 */
#include "NewCalls.hpp"
#include "engine/Run.hpp"
#include <atomic>
#include <cstdlib>
#include <malloc.h>
#include <new>

static thread_local size_t calls = 0;
static std::atomic<size_t> bytes = 0;
size_t NewCalls() { return calls; }
size_t AllocatedBytes() { return bytes; }
// The assignment is what matters: it hands NewCalls to FrameCost during static initialization, and
// the constant only gives it a place to run.
[[maybe_unused]] static const bool countsFrames = (FrameCost::countAllocations = NewCalls);

static void* Allocate(size_t size, size_t alignment = alignof(std::max_align_t)) noexcept {
    ++calls;
    void* memory =
        std::aligned_alloc(alignment, size == 0 ? alignment : (size + alignment - 1) / alignment * alignment);
    // A null block measures 0, so a failed allocation adds nothing, and deleting null subtracts
    // nothing.
    bytes += malloc_usable_size(memory);
    return memory;
}

static void Free(void* memory) {
    bytes -= malloc_usable_size(memory);
    std::free(memory);
}

static void* OrThrow(void* memory) {
    if (!memory) throw std::bad_alloc();
    return memory;
}

// All forms: the graphics driver uses some of them, and they must fit each other.
using std::align_val_t, std::nothrow_t;
void* operator new(size_t size) { return OrThrow(Allocate(size)); }
void* operator new[](size_t size) { return OrThrow(Allocate(size)); }
void* operator new(size_t size, align_val_t to) { return OrThrow(Allocate(size, size_t(to))); }
void* operator new[](size_t size, align_val_t to) { return OrThrow(Allocate(size, size_t(to))); }
void* operator new(size_t size, const nothrow_t&) noexcept { return Allocate(size); }
void* operator new[](size_t size, const nothrow_t&) noexcept { return Allocate(size); }
void operator delete(void* memory) noexcept { Free(memory); }
void operator delete[](void* memory) noexcept { Free(memory); }
void operator delete(void* memory, size_t) noexcept { Free(memory); }
void operator delete[](void* memory, size_t) noexcept { Free(memory); }
void operator delete(void* memory, align_val_t) noexcept { Free(memory); }
void operator delete[](void* memory, align_val_t) noexcept { Free(memory); }
void operator delete(void* memory, size_t, align_val_t) noexcept { Free(memory); }
void operator delete[](void* memory, size_t, align_val_t) noexcept { Free(memory); }
void operator delete(void* memory, const nothrow_t&) noexcept { Free(memory); }
void operator delete[](void* memory, const nothrow_t&) noexcept { Free(memory); }
