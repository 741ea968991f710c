#include "ui/graphics/PieGraphic.h"

namespace Corvane {

void PieGraphic::SetShare(float share)
{
    if (std::exchange(m_Share, share) != share)
        changed();
}

void PieGraphic::paint(eng::Painter& painter) const
{
    constexpr int Steps = 64;
    const eng::Vec2 centre = painter.area().centre(), half = painter.area().size() / 2.f;
    const uint32_t colour = eng::packColour(shownColour());
    std::vector<eng::PaintVertex> corners{{eng::Vec3(centre, 0), {}, colour}};
    std::vector<uint32_t> triangles;
    for (int i = 0; i <= Steps; ++i) {
        const float angle = 2 * eng::Pi * std::clamp(m_Share, 0.f, 1.f) * static_cast<float>(i) / Steps;
        const eng::Vec2 end = centre + eng::Vec2(std::sin(angle), std::cos(angle)) * half;
        const auto last = static_cast<uint32_t>(corners.size());
        corners.push_back({eng::Vec3(end, 0), {}, colour});
        if (i > 0)
            triangles.insert(triangles.end(), {0, last - 1, last});
    }
    painter.mesh(corners, triangles);
}

} // namespace Corvane
