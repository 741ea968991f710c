#pragma once

#include <cstddef>

namespace bench {

/// How often the program has taken memory since its start, on all threads.
size_t allocations();

} // namespace bench
