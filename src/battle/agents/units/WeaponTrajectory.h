#pragma once

#include "engine/render/DiscRenderer.h"
#include "engine/render/LineRenderer.h"

namespace Corvane {

/// Shows the player where his next shot will fly: to the first wall, and on from there if it bounces.
class WeaponTrajectory final : public eng::Component {
    DESCRIBED(WeaponTrajectory, eng::Component)
    FIELD(eng::Handle<eng::LineRenderer>, m_FirstLine);
    FIELD(eng::Handle<eng::LineRenderer>, m_LastLine); // after the bounce
    FIELD(eng::Handle<eng::DiscRenderer>, m_Disc); // where it meets the wall
    FIELD(float, m_ForwardOffset) = 1; // units from the muzzle to the start of the line

public:
    void ShowTrajectoryLine(eng::Vec3 from, eng::Vec3 direction, int bounces, eng::LayerMask walls);
    void HideTrajectoryLine();
};

} // namespace Corvane
