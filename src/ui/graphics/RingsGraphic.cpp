#include "engine/ui/Graphic.h"

namespace Corvane {

struct Ring {
    DESCRIBED(Ring)
    FIELD(float, Inner) = 0; // as shares of the rectangle's half width
    FIELD(float, Outer) = 1;
    FIELD(eng::Colour, Colour);
};

/// Discs and rings round one centre: the sun in the sky, the mark of the current stage.
class RingsGraphic final : public eng::Graphic {
    DESCRIBED(RingsGraphic, eng::Graphic)
    FIELD(std::vector<Ring>, m_Rings);

    RingsGraphic() { setTakesPointersByDefault(false); }

    void paint(eng::Painter& painter) const override
    {
        constexpr uint32_t Steps = 64;
        const eng::Vec2 centre = painter.area().centre(), half = painter.area().size() / 2.f;
        std::vector<eng::PaintVertex> corners;
        std::vector<uint32_t> triangles;
        for (const Ring& ring : m_Rings) {
            const uint32_t colour = eng::packColour(ring.Colour * shownColour());
            const auto start = static_cast<uint32_t>(corners.size());
            for (uint32_t i = 0; i <= Steps; ++i) {
                const float angle = static_cast<float>(i) / Steps * 2 * eng::Pi;
                const eng::Vec2 way = eng::Vec2(std::cos(angle), std::sin(angle)) * half;
                corners.push_back({eng::Vec3(centre + way * ring.Inner, 0), {}, colour});
                corners.push_back({eng::Vec3(centre + way * ring.Outer, 0), {}, colour});
                if (i == Steps)
                    break;
                const uint32_t at = start + 2 * i;
                triangles.insert(triangles.end(), {at, at + 1, at + 3, at, at + 3, at + 2});
            }
        }
        painter.mesh(corners, triangles);
    }
};

} // namespace Corvane
