#pragma once

#include "engine/render/PaintList.h"
#include "engine/render/Png.h"

/// Draws sprites without a texture and glyphs, over black, one pixel for a canvas unit: what the graphics
/// card should draw, worked out without it.
eng::Picture paintInSoftware(const eng::PaintList& list, eng::Int2 size);
