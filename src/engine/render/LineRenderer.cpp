/*
 * Paints a line as a rectangle turned to the viewer. Its ends are world points, so moving the
 * object doesn't move it.
 */
#include "engine/render/LineRenderer.h"

namespace eng {

namespace {

constexpr float Lift = 0.3f;

} // namespace

void LineRenderer::setEnds(Vec3 from, Vec3 to)
{
    m_from = from;
    m_to = to;
}

void LineRenderer::paint(PaintList& list, const FlatView& view) const
{
    // Half the width to each side: 0.05 for a width of 0.1.
    const Vec3 aside = normalise(glm::cross(m_to - m_from, view.ahead)) * (m_width / 2);
    const uint32_t paint = packColour(colour());
    const auto corner = [&](Vec3 point) { return PaintVertex{view.lift(point, Lift), {0, 0}, paint}; };
    const PaintVertex corners[]
        = {corner(m_from - aside), corner(m_from + aside), corner(m_to + aside), corner(m_to - aside)};
    addPolygon(list, corners, {});
}

} // namespace eng
