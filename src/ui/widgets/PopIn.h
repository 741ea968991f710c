#pragma once

#include "engine/objects/Object.h"

namespace Corvane {

inline constexpr double SecondsBetweenPops = 0.09; // real seconds

/// Lets something that the player has won pop up at its place, as the `number`th of several.
void PopIn(eng::Object& object, size_t number = 0);

} // namespace Corvane
