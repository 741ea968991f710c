/*
 * Paints a flat disc as a polygon of 48 corners, set out around the object in its own ground plane
 * and carried into the world by toWorld, then lifted a little towards the viewer.
 */
#include "engine/render/DiscRenderer.h"

#include <array>

namespace eng {

namespace {

constexpr float Lift = 0.05f; // above the ground, but below feet

} // namespace

void DiscRenderer::paint(PaintList& list, const FlatView& view) const
{
    std::array<PaintVertex, 48> corners;
    const uint32_t paint = packColour(colour());
    for (size_t i = 0; i < corners.size(); ++i) {
        // Steps of 7.5 degrees: the last corner is at 352.5, as the polygon closes itself.
        const float angle = static_cast<float>(i) * 2 * Pi / static_cast<float>(corners.size());
        const Vec3 point(std::sin(angle) * m_radius, 0, std::cos(angle) * m_radius);
        corners[i] = {view.lift(object().toWorld(point), Lift), {0, 0}, paint};
    }
    addPolygon(list, corners, {});
}

} // namespace eng
