#pragma once

#include "battle/agents/projectiles/MuzzleGlide.h"
#include "engine/render/FlatVisual.h"

#include <array>

namespace Corvane {

/// Shows the player where his next shot will fly: dots up to the first wall, and on from there if it bounces.
/// A ring lies round the first enemy in its way, or where it meets the wall; never on somebody who can't be
/// hurt. What is thrown flies over all that: there it lies where the shot comes down.
class WeaponTrajectory final : public eng::FlatVisual {
    DESCRIBED(WeaponTrajectory, eng::FlatVisual)
    FIELD(float, m_ForwardOffset) = 1; // units from the muzzle to the first dot
    FIELD(float, m_DotDistance) = 1;
    FIELD(float, m_DotSize) = 0.17f; // half its height
    FIELD(eng::Colour, m_RingColour);
    FIELD(float, m_RingRadius) = 1.2f;
    FIELD(float, m_RingWidth) = 0.14f;
    FIELD(float, m_Ink) = 0.06f; // width of all outlines

public:
    struct Shot {
        eng::Vec3 From, Direction; // where it truly flies
        eng::Vec3 Muzzle;
        float ThrownTo; // units away, where it comes down; 0: it flies on
        int Bounces;
        eng::LayerMask Walls, Enemies;
    };
    void ShowTrajectoryLine(const Shot& shot);
    void HideTrajectoryLine() { setEnabled(false); }

private:
    void paint(eng::PaintList& list, const eng::FlatView& view) const override;
    void PaintDot(eng::PaintList& list, const eng::FlatView& view, eng::Vec3 place, eng::Vec3 way) const;
    void PaintRing(eng::PaintList& list, const eng::FlatView& view) const;

    struct Leg {
        eng::Vec3 From{0}, Direction{0};
        float Length = 0;
    };
    std::array<Leg, 2> m_Legs; // the second one after the bounce
    MuzzleGlide m_Glide;
    eng::Vec3 m_Ring{0};
    bool m_HasRing = false;
};

} // namespace Corvane
