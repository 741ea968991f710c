#pragma once

#include "engine/ui/Rectangle.h"

namespace Corvane {

/// Moves a part of a screen to where players see that place of the battlefield.
void PutOverField(eng::Rectangle& part, eng::Vec3 place);
/// Whether players see it lower on the screen than that part.
bool IsSeenBelow(const eng::Rectangle& part, eng::Vec3 place);

} // namespace Corvane
