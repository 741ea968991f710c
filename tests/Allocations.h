#pragma once

#include <cstddef>

/// Counts what this thread takes from the heap from now on.
class Allocations {
public:
    Allocations();
    size_t since() const;

private:
    size_t m_before;
};
