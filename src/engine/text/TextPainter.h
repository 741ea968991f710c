#pragma once

#include "engine/text/MarkedText.h"

namespace eng {

void paintText(std::span<const PlacedGlyph> glyphs, std::span<const TextSpan> spans, const TextStyle& style,
    const TextBrush& brush, PaintList& list);

} // namespace eng
