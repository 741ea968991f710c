/*
 * Paints a bar above its object as two flat rectangles: a ground, and on it a part whose length
 * follows the progress.
 */
#include "battle/agents/enemies/EnemyGameplayBar.h"

#include <array>

namespace Corvane {

using eng::Vec2;
using eng::Vec3;

void EnemyGameplayBar::paint(eng::PaintList& list, const eng::FlatView& view) const
{
    constexpr float Edge = 0.05f; // world units that the ground shows on each side
    constexpr float Lift = 2; // before the bodies that walk in front
    const Vec3 middle = view.lift(object().position() + Vec3(0, m_Height, 0), Lift);
    const Vec2 half = m_Size / 2.f;
    const auto addPart = [&](Vec2 low, Vec2 high, eng::Colour colour) {
        const uint32_t paint = eng::packColour(colour);
        std::array<eng::PaintVertex, 4> corners;
        const Vec2 places[] = {low, {low.x, high.y}, high, {high.x, low.y}};
        for (size_t i = 0; i < corners.size(); ++i)
            corners[i] = {middle + view.right * places[i].x + view.up * places[i].y, {0, 0}, paint};
        addPolygon(list, corners, {});
    };
    addPart(-half - Edge, half + Edge, m_Ground);
    // The left edge stays and the right one moves: with a width of 1.2 and a progress of 0.25 it
    // runs from -0.6 to -0.3.
    addPart(-half, {-half.x + m_Size.x * m_Progress, half.y}, colour());
}

} // namespace Corvane
