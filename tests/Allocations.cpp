#include "Allocations.h"

#include <sanitizer/allocator_interface.h>

namespace {

thread_local size_t s_Count = 0;

void count(const volatile void*, size_t)
{
    ++s_Count;
}
void ignore(const volatile void*) { }

} // namespace

Allocations::Allocations()
    : m_before(s_Count)
{
    static const int s_Installed = __sanitizer_install_malloc_and_free_hooks(count, ignore);
    static_cast<void>(s_Installed);
}

size_t Allocations::since() const
{
    return s_Count - m_before;
}
