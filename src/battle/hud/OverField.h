#pragma once

#include "engine/ui/Rectangle.h"

namespace Corvane {

/// Moves a part of a screen to where players see that place of the battlefield.
void PutOverField(eng::Rectangle& part, eng::Vec3 place);

} // namespace Corvane
