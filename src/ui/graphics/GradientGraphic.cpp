#include "engine/ui/Graphic.h"

namespace Corvane {

struct GradientStop {
    DESCRIBED(GradientStop)
    FIELD(float, At) = 0; // 0: the top, 1: the bottom
    FIELD(eng::Colour, Colour);
};

/// Colours that run into each other from the top to the bottom: skies, and dusk behind titles.
class GradientGraphic final : public eng::Graphic {
    DESCRIBED(GradientGraphic, eng::Graphic)
    FIELD(std::vector<GradientStop>, m_Stops);

    GradientGraphic() { setTakesPointersByDefault(false); }

    void paint(eng::Painter& painter) const override
    {
        const eng::Rect& area = painter.area();
        for (size_t i = 1; i < m_Stops.size(); ++i) {
            const GradientStop &above = m_Stops[i - 1], &below = m_Stops[i];
            const float top = area.top() - above.At * area.height, low = area.top() - below.At * area.height;
            const uint32_t first = eng::packColour(above.Colour * shownColour());
            const uint32_t second = eng::packColour(below.Colour * shownColour());
            const eng::PaintVertex corners[]
                = {{{area.x, top, 0}, {}, first}, {{area.right(), top, 0}, {}, first},
                    {{area.right(), low, 0}, {}, second}, {{area.x, low, 0}, {}, second}};
            constexpr uint32_t triangles[] = {0, 1, 2, 0, 2, 3};
            painter.mesh(corners, triangles);
        }
    }
};

} // namespace Corvane
