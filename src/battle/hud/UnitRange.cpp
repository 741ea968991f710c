#include "battle/hud/UnitRange.h"

#include "engine/render/Palette.h"
#include "engine/tasks/Time.h"

namespace Corvane {

using eng::Vec3;

void UnitRange::ShowSector(Vec3 centre, float radius, eng::Vec2 angles)
{
    constexpr int Parts = 48;
    m_Edge.clear();
    const float covered = std::min(angles.y - angles.x, 360.f);
    const bool isWhole = covered >= 360;
    if (!isWhole)
        m_Edge.emplace_back(0);
    for (int i = 0; i < Parts + (isWhole ? 0 : 1); ++i) {
        const float angle = eng::toRadians(angles.x + covered * static_cast<float>(i) / Parts);
        m_Edge.emplace_back(std::sin(angle) * radius, 0, std::cos(angle) * radius);
    }
    Show(centre);
}

void UnitRange::ShowBand(Vec3 centre, float halfWidth, eng::Vec2 distances)
{
    const float half = (distances.y - distances.x) / 2;
    m_Edge = {Vec3(-halfWidth, 0, -half), Vec3(-halfWidth, 0, half), Vec3(halfWidth, 0, half),
        Vec3(halfWidth, 0, -half)};
    Show(centre + Vec3(0, 0, (distances.x + distances.y) / 2));
}

void UnitRange::Show(Vec3 centre)
{
    m_Centre = centre;
    m_Share = 0;
    m_IsWanted = true;
    setEnabled(true);
}

void UnitRange::update()
{
    const float step = eng::realFrameTime() / m_GrowTime;
    m_Share = std::clamp(m_Share + (m_IsWanted ? step : -step), 0.f, 1.f);
    if (m_Share <= 0 && !m_IsWanted)
        setEnabled(false);
}

void UnitRange::paint(eng::PaintList& list, const eng::FlatView& view) const
{
    constexpr float Lift = 1.2f; // over the uneven ground
    const float size = 1 - (1 - m_Share) * (1 - m_Share);
    const Vec3 centre = view.lift(m_Centre, Lift);
    const auto corner = [&](size_t index) { return centre + m_Edge[index % m_Edge.size()] * size; };

    const uint32_t light = eng::packColour(m_Ground);
    for (size_t i = 0; i < m_Edge.size(); ++i) {
        const eng::PaintVertex corners[]
            = {{centre, {0, 0}, light}, {corner(i), {0, 0}, light}, {corner(i + 1), {0, 0}, light}};
        addPolygon(list, corners, {});
    }

    // As many dashes as fit on each straight part, or one on each second part of a curve.
    for (const bool isInk : {true, false}) {
        const eng::Colour colour = isInk ? eng::paletteColour("ink") : this->colour();
        for (size_t i = 0; i < m_Edge.size(); ++i) {
            const Vec3 from = corner(i), way = corner(i + 1) - from;
            const float length = glm::length(way);
            const int dashes = static_cast<int>(length / (m_DashLength * 2));
            for (int dash = 0; dash < dashes; ++dash) {
                const Vec3 start
                    = from + way * ((static_cast<float>(dash) + 0.25f) / static_cast<float>(dashes));
                PaintDash(list, start, start + way * (0.5f / static_cast<float>(dashes)), isInk ? m_Ink : 0,
                    colour);
            }
            if (dashes == 0 && i % 2 == 0)
                PaintDash(list, from, from + way, isInk ? m_Ink : 0, colour);
        }
    }
}

void UnitRange::PaintDash(eng::PaintList& list, Vec3 from, Vec3 to, float more, eng::Colour colour) const
{
    if (from == to)
        return;
    const Vec3 ahead = eng::normalise(to - from);
    const Vec3 aside = Vec3(ahead.z, 0, -ahead.x) * (m_DashWidth / 2 + more);
    const uint32_t packed = eng::packColour(colour);
    from -= ahead * more;
    to += ahead * more;
    const eng::PaintVertex corners[] = {{from - aside, {0, 0}, packed}, {from + aside, {0, 0}, packed},
        {to + aside, {0, 0}, packed}, {to - aside, {0, 0}, packed}};
    addPolygon(list, corners, {});
}

} // namespace Corvane
