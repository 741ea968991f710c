#include "cards/screens/CardUnlockArrowGraphic.h"

namespace Corvane {

namespace {

/// Triangles of one colour.
class Shapes {
public:
    explicit Shapes(eng::Colour colour)
        : m_Colour(eng::packColour(colour))
    {
    }
    void AddLine(eng::Vec2 from, eng::Vec2 to, float halfWidth) // a little longer, to fill the corners
    {
        const eng::Vec2 along = glm::normalize(to - from) * halfWidth, across(-along.y, along.x);
        AddQuad(from - along - across, from - along + across, to + along + across, to + along - across);
    }
    void AddDashes(eng::Vec2 from, eng::Vec2 to, float halfWidth, float dash, float distance)
    {
        const float length = glm::distance(from, to);
        const eng::Vec2 way = (to - from) / length;
        for (float at = 0; at < length && distance > 0; at += distance)
            AddLine(from + way * at, from + way * std::min(at + dash, length), halfWidth);
    }
    void AddHead(eng::Vec2 tip, eng::Vec2 way, float size, float outline)
    {
        const eng::Vec2 across(-way.y, way.x);
        const eng::Vec2 back = tip - way * (size + outline), side = across * (size * 0.62f + outline * 1.4f);
        AddQuad(back + side, tip + way * (outline * 1.6f), back - side, back);
    }
    void PaintTo(eng::Painter& painter) const { painter.mesh(m_Corners, m_Triangles); }

private:
    void AddQuad(eng::Vec2 a, eng::Vec2 b, eng::Vec2 c, eng::Vec2 d)
    {
        const auto first = static_cast<uint32_t>(m_Corners.size());
        for (const eng::Vec2 corner : {a, b, c, d})
            m_Corners.push_back({eng::Vec3(corner, 0), {}, m_Colour});
        m_Triangles.insert(m_Triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }

    const uint32_t m_Colour;
    std::vector<eng::PaintVertex> m_Corners;
    std::vector<uint32_t> m_Triangles;
};

} // namespace

void CardUnlockArrowGraphic::SetRoutes(std::vector<Route> routes)
{
    m_Routes = std::move(routes);
    changed();
}

void CardUnlockArrowGraphic::paint(eng::Painter& painter) const
{
    const eng::Vec2 middle = painter.area().centre();
    for (const auto& [colour, outline] : {std::pair(m_OutlineColour, m_Outline), {shownColour(), 0.f}}) {
        Shapes shapes(colour);
        for (const Route& route : m_Routes) {
            const std::vector<eng::Vec2>& corners = route.Corners;
            const eng::Vec2 way = glm::normalize(corners.back() - corners[corners.size() - 2]);
            for (size_t i = 1; i < corners.size(); ++i) {
                const eng::Vec2 from = middle + corners[i - 1],
                                to = middle + corners[i] - (i + 1 < corners.size() ? 0 : m_HeadSize) * way;
                const float halfWidth = m_LineWidth / 2 + outline;
                if (from == to)
                    continue;
                if (route.IsDashed)
                    shapes.AddDashes(from, to, halfWidth, m_Dash, m_DashDistance);
                else
                    shapes.AddLine(from, to, halfWidth);
            }
            shapes.AddHead(middle + corners.back(), way, m_HeadSize, outline);
        }
        shapes.PaintTo(painter);
    }
}

} // namespace Corvane
