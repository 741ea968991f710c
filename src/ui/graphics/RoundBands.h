#pragma once

#include "engine/ui/Painter.h"

#include <span>

namespace Corvane {

/// One edge of the bands round a block with round corners.
struct BandEdge {
    float Distance; // from the block
    float Alpha; // 0..1, of the colour; it changes evenly up to the next edge
};

void PaintRoundBands(eng::Painter& painter, const eng::Rect& block, float radius,
    std::span<const BandEdge> edges, eng::Colour colour);

} // namespace Corvane
