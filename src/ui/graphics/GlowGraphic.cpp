#include "engine/ui/Graphic.h"

namespace Corvane {

/// Light round a block with round corners: it begins at the block's edge and fades out at that of its own
/// rectangle.
class GlowGraphic final : public eng::Graphic {
    DESCRIBED(GlowGraphic, eng::Graphic)
    FIELD(float, m_Width) = 60; // from the block to its end
    FIELD(float, m_Radius) = 40; // of the block's corners

    GlowGraphic() { setTakesPointersByDefault(false); }

    void paint(eng::Painter& painter) const override
    {
        constexpr int Steps = 8; // of each corner
        constexpr struct {
            float Way, Light;
        } Rings[] = {{0, 1}, {0.25f, 0.52f}, {0.55f, 0.18f}, {1, 0}};
        constexpr uint32_t RingCount = std::size(Rings);
        const eng::Vec2 centre = painter.area().centre();
        const eng::Vec2 corner = painter.area().size() / 2.f - m_Width - m_Radius;
        std::vector<eng::PaintVertex> points;
        std::vector<uint32_t> triangles;
        for (int i = 0; i < 4 * (Steps + 1); ++i) {
            const int quarter = i / (Steps + 1), step = i % (Steps + 1);
            const float angle
                = (static_cast<float>(quarter) + static_cast<float>(step) / Steps) * eng::Pi / 2;
            const eng::Vec2 way(std::cos(angle), std::sin(angle));
            const eng::Vec2 side(quarter == 1 || quarter == 2 ? -1 : 1, quarter < 2 ? 1 : -1);
            for (const auto& ring : Rings) {
                eng::Colour colour = shownColour();
                colour.a *= ring.Light;
                points.push_back(
                    {eng::Vec3(centre + corner * side + way * (m_Radius + ring.Way * m_Width), 0), {},
                        eng::packColour(colour)});
            }
        }
        const auto count = static_cast<uint32_t>(points.size());
        for (uint32_t at = 0; at < count; at += RingCount)
            for (uint32_t ring = 0; ring + 1 < RingCount; ++ring) {
                const uint32_t a = at + ring, b = (at + RingCount) % count + ring;
                triangles.insert(triangles.end(), {a, a + 1, b + 1, a, b + 1, b});
            }
        painter.mesh(points, triangles);
    }
};

} // namespace Corvane
