#include "battle/agents/units/WeaponTrajectory.h"

#include "engine/collision/Colliders.h"

namespace Corvane {

using eng::Vec3;

void WeaponTrajectory::ShowTrajectoryLine(Vec3 from, Vec3 direction, int bounces, eng::LayerMask walls)
{
    constexpr float Longest = 50, AfterBounce = 10;
    eng::Hit hit;
    const bool meetsWall = eng::Colliders::current().ray({from, direction}, Longest, walls, {&hit, 1}) > 0;
    m_FirstLine->setEnds(
        from + direction * m_ForwardOffset, meetsWall ? hit.point : from + direction * Longest);
    m_FirstLine->setEnabled(true);
    m_Disc->setEnabled(meetsWall);
    m_LastLine->setEnabled(meetsWall && bounces > 0);
    if (!meetsWall)
        return;
    m_Disc->object().setPosition(hit.point);
    const Vec3 reflected = glm::reflect(direction, hit.normal);
    m_LastLine->setEnds(
        hit.point, hit.point + eng::normalise(Vec3(reflected.x, 0, reflected.z)) * AfterBounce);
}

void WeaponTrajectory::HideTrajectoryLine()
{
    m_FirstLine->setEnabled(false);
    m_LastLine->setEnabled(false);
    m_Disc->setEnabled(false);
}

} // namespace Corvane
