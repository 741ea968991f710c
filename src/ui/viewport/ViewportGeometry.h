#pragma once

#include "engine/base/Values.h"

#include <span>

namespace Corvane {

/// Rectangles of the display, in pixels from its bottom left corner. An aspect is height by width.
namespace ViewportGeometry {

/// The largest rectangle of an allowed aspect, in the middle of what a band at the bottom leaves. Empty when
/// it leaves nothing.
eng::Rect Fit(eng::Vec2 display, float bottomReservation, float minimumAspect, float maximumAspect);
eng::Rect Intersect(const eng::Rect& one, const eng::Rect& other);
/// As shares of the container, 0..1.
eng::Rect RelativeTo(const eng::Rect& part, const eng::Rect& container);

/// Pixels to a unit of the screens, which are made for 1080 by 1920. Broad windows scale them by their height
/// too, so that tall screens still fit.
float ScreenScale(eng::Vec2 view);
constexpr float ScreenHeight = 1920;

} // namespace ViewportGeometry

} // namespace Corvane
