#include "engine/ui/Graphic.h"

namespace Corvane {

/// Light that shines from the middle to all sides, in so many rays.
class RaysGraphic final : public eng::Graphic {
    DESCRIBED(RaysGraphic, eng::Graphic)
    FIELD(int, m_Count) = 20;

    RaysGraphic() { setTakesPointersByDefault(false); }

    void paint(eng::Painter& painter) const override
    {
        const eng::Vec2 centre = painter.area().centre(), half = painter.area().size() / 2.f;
        const uint32_t colour = eng::packColour(shownColour());
        std::vector<eng::PaintVertex> corners{{eng::Vec3(centre, 0), {}, colour}};
        std::vector<uint32_t> triangles;
        for (int i = 0; i < 2 * m_Count; ++i) {
            const float angle = (static_cast<float>(i) + 0.5f) / static_cast<float>(m_Count) * eng::Pi;
            const eng::Vec2 end = centre + eng::Vec2(std::cos(angle), std::sin(angle)) * half;
            const auto last = static_cast<uint32_t>(corners.size());
            corners.push_back({eng::Vec3(end, 0), {}, colour});
            if (i % 2 == 1)
                triangles.insert(triangles.end(), {0, last - 1, last});
        }
        painter.mesh(corners, triangles);
    }
};

} // namespace Corvane
