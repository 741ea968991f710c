/*
 * Replaces the global new and delete, so that an atomic number goes up with each request to
 * operator new, from whichever thread it comes.
 */
#include "Allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

namespace {

std::atomic<size_t> s_Count = 0;

// 20 bytes at an alignment of 16 become (20 + 15) / 16 * 16 = 32.
void* take(size_t size, size_t alignment)
{
    // Relaxed is enough, as no other data depends on this number.
    s_Count.fetch_add(1, std::memory_order_relaxed);
    // aligned_alloc wants whole multiples
    if (void* memory = std::aligned_alloc(alignment, (size + alignment - 1) / alignment * alignment))
        return memory;
    throw std::bad_alloc();
}

} // namespace

size_t bench::allocations()
{
    return s_Count;
}

void* operator new(size_t size)
{
    return take(size, __STDCPP_DEFAULT_NEW_ALIGNMENT__);
}
void* operator new(size_t size, std::align_val_t alignment)
{
    return take(size, static_cast<size_t>(alignment));
}
// free also takes what aligned_alloc gave, so all forms of delete can ignore size and alignment.
void operator delete(void* memory) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, std::align_val_t) noexcept
{
    std::free(memory);
}
void operator delete(void* memory, size_t, std::align_val_t) noexcept
{
    std::free(memory);
}
