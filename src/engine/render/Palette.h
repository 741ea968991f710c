#pragma once

#include "engine/base/Values.h"

#include <map>
#include <string>
#include <string_view>

namespace eng {

/// A colour of data/palette.json: "gold", "gold-light", "gold-dark", "ink". Throws for an unknown name. Any
/// thread.
Colour paletteColour(std::string_view name);

using Colours = std::map<std::string, Colour, std::less<>>; // by their names
/// The text of that file. Throws for what is no colour, and names it.
Colours readPalette(std::string_view json);

} // namespace eng
