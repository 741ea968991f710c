#include "engine/ui/Canvas.h"
#include "ui/viewport/ViewportGeometry.h"

namespace Corvane {

/// The canvas of the game's screens.
class ViewportCanvas final : public eng::Canvas {
    DESCRIBED(ViewportCanvas, eng::Canvas)

    float computeScale(eng::Vec2 view) const override { return ViewportGeometry::ScreenScale(view); }
};

} // namespace Corvane
