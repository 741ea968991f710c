#pragma once

#include "engine/data/Random.h"

namespace eng {

/// As `sharedRandom`, but for what is only seen, heard or felt: from one seed a battle must go the same way,
/// whatever is shown.
Generator& visualRandom();

} // namespace eng
