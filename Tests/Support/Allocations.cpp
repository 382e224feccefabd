/*
 * Replaces the program's global new and delete with versions on top of malloc and free that count
 * each call of new, so that tests can compare the count before and after some code.
 */
#include "Tests/Support/Allocations.h"
#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<size_t> sAllocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
    sAllocations.fetch_add(1, std::memory_order_relaxed);
    // malloc(0) may return null, which would look like a failure here, so at least one byte is
    // requested.
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}

// Without this function, the sanitizer would use its own, which doesn't fit the others.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
    sAllocations.fetch_add(1, std::memory_order_relaxed);
    return std::malloc(size ? size : 1);
}

[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }

[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace qd {
size_t CountAllocations() { return sAllocations.load(std::memory_order_relaxed); }
}  // namespace qd
