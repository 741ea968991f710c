#pragma once

#include "engine/types/Described.h"

namespace eng {

/// A box of grid cells: its lowest corner, and how many there are along each axis.
struct IntBox {
    DESCRIBED(IntBox)
    FIELD(Int3, position) = Int3(0);
    FIELD(Int3, size) = Int3(0);

    bool operator==(const IntBox&) const = default;
};

} // namespace eng
