#pragma once

#include "engine/render/FlatVisual.h"

namespace Corvane {

/// The ground on which a unit finds its enemies: light, with dashes along its edge. It grows out of the unit,
/// and shrinks into it.
class UnitRange final : public eng::FlatVisual {
    DESCRIBED(UnitRange, eng::FlatVisual)
    FIELD(float, m_DashLength) = 1.5f; // world units, as all here
    FIELD(float, m_DashWidth) = 0.26f;
    FIELD(float, m_Ink) = 0.07f; // round each dash
    FIELD(eng::Colour, m_Ground); // of the light
    FIELD(float, m_GrowTime) = 0.25f; // real seconds

public:
    /// Degrees to both sides, as seen from there towards the enemies.
    void ShowSector(eng::Vec3 centre, float radius, eng::Vec2 angles);
    /// Across the whole field, from the nearest to the farthest.
    void ShowBand(eng::Vec3 centre, float halfWidth, eng::Vec2 distances);
    void Hide() { m_IsWanted = false; }
    bool IsShown() const { return m_IsWanted; }

private:
    void Show(eng::Vec3 centre);
    void update() override;
    void paint(eng::PaintList& list, const eng::FlatView& view) const override;
    void PaintDash(eng::PaintList& list, eng::Vec3 from, eng::Vec3 to, float more, eng::Colour colour) const;

    std::vector<eng::Vec3> m_Edge; // from the centre, closed
    eng::Vec3 m_Centre{0};
    float m_Share = 0; // of its full size
    bool m_IsWanted = false;
};

} // namespace Corvane
