/*
 * Counts heap allocations for each thread, through the address sanitizer's hooks or a replaced
 * operator new. An Allocations object remembers the count at its start, and since() gives the
 * difference.
 */
#include "Allocations.h"

#include <cstdlib>
#include <new>

namespace {

thread_local size_t s_Count = 0;

} // namespace

#if __has_feature(address_sanitizer) // it has its own allocator, and tells of all calls

#include <sanitizer/allocator_interface.h>

namespace {

void count(const volatile void*, size_t)
{
    ++s_Count;
}
void ignore(const volatile void*) { }
void install()
{
    // A static is initialised once, so further objects don't install the hooks again.
    static const int s_Installed = __sanitizer_install_malloc_and_free_hooks(count, ignore);
    static_cast<void>(s_Installed);
}

} // namespace

#else

namespace {

void install() { }

} // namespace

void* operator new(size_t size)
{
    ++s_Count;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}

#endif

Allocations::Allocations()
    : m_before(s_Count)
{
    install();
}

size_t Allocations::since() const
{
    return s_Count - m_before;
}
