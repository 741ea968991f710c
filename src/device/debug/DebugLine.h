#pragma once

#include "engine/ui/Label.h"

namespace Corvane {

/// A line of text for developers in the upper left corner, over everything else and through all scenes. The
/// first row is 0.
eng::Label& CreateDebugLine(const char* name, int row);

} // namespace Corvane
