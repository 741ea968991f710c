#include "ui/graphics/RoundBands.h"

namespace Corvane {

void PaintRoundBands(eng::Painter& painter, const eng::Rect& block, float radius,
    std::span<const BandEdge> edges, eng::Colour colour)
{
    constexpr int Steps = 8; // of each corner
    const eng::Vec2 corner = block.size() / 2.f - radius;
    std::vector<eng::PaintVertex> points;
    std::vector<uint32_t> triangles;
    for (int i = 0; i < 4 * (Steps + 1); ++i) {
        const int quarter = i / (Steps + 1), step = i % (Steps + 1);
        const float angle = (static_cast<float>(quarter) + static_cast<float>(step) / Steps) * eng::Pi / 2;
        const eng::Vec2 way(std::cos(angle), std::sin(angle));
        const eng::Vec2 side(quarter == 1 || quarter == 2 ? -1 : 1, quarter < 2 ? 1 : -1);
        for (const BandEdge& edge : edges)
            points.push_back({eng::Vec3(block.centre() + corner * side + way * (radius + edge.Distance), 0),
                {}, eng::packColour(colour.withAlpha(colour.a * edge.Alpha))});
    }
    const auto count = static_cast<uint32_t>(points.size()), edgeCount = static_cast<uint32_t>(edges.size());
    for (uint32_t at = 0; at < count; at += edgeCount)
        for (uint32_t edge = 0; edge + 1 < edgeCount; ++edge) {
            const uint32_t a = at + edge, b = (at + edgeCount) % count + edge;
            triangles.insert(triangles.end(), {a, a + 1, b + 1, a, b + 1, b});
        }
    painter.mesh(points, triangles);
}

} // namespace Corvane
