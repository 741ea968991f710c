#pragma once

#include "engine/base/Values.h"

#include <string_view>

namespace eng {

/// A colour of data/palette.json: "gold", "gold-light", "gold-dark", "ink". Throws for an unknown name. Any
/// thread.
Colour paletteColour(std::string_view name);

} // namespace eng
