#pragma once

#include "engine/types/Described.h"

namespace eng {

struct ColourKey {
    DESCRIBED(ColourKey)
    FIELD(float, time) = 0; // 0 to 1
    FIELD(Colour, colour); // its alpha doesn't count
};

struct AlphaKey {
    DESCRIBED(AlphaKey)
    FIELD(float, time) = 0;
    FIELD(float, alpha) = 1;
};

/// Colours along a way from 0 to 1, with opacity apart. Keys stand in order of time; white without any.
struct Gradient {
    DESCRIBED(Gradient)
    FIELD(std::vector<ColourKey>, colours);
    FIELD(std::vector<AlphaKey>, alphas);

    Colour at(float time) const;
};

} // namespace eng
