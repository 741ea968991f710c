#pragma once

#include "engine/text/MarkedText.h"

namespace eng {

/// The ink first, then the letters, with dots below those of links.
void paintText(std::span<const PlacedGlyph> glyphs, const MarkedText& text, const TextStyle& style,
    const TextBrush& brush, PaintList& list);

} // namespace eng
