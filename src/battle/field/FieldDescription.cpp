/*
 * Picks the start line for a layout and keeps positions inside the field; the clamps read the
 * chosen points, so Initialize must come first.
 */
#include "battle/field/FieldDescription.h"

namespace Corvane {

using eng::Vec3;

void FieldDescription::Initialize(FieldType fieldType)
{
    const auto points = std::ranges::find(m_FieldPoints, fieldType, &FieldTypePoints::FieldType);
    if (points == m_FieldPoints.end())
        throw eng::Error(
            eng::ErrorKind::InvalidState, "the battlefield has no points for " + eng::nameOf(fieldType));
    // Points into m_FieldPoints, so that list must not change afterwards.
    m_SelectedPoints = &*points;
}

Vec3 FieldDescription::ClampToField(Vec3 position) const
{
    const Vec3 left = GetStartSideLeft();
    return {std::max(left.x, std::min(position.x, GetStartSideRight().x)), position.y,
        std::max(left.z, std::min(position.z, GetFarEnemyMiddleTarget().z))};
}

Vec3 FieldDescription::ClampMove(Vec3 from, Vec3 to) const
{
    Vec3 place = ClampToField(to);
    // With the far end at z 40, a step from 45 to 43 keeps 43, and one from 45 to 50 stops at 45.
    place.z = std::max(place.z, std::min(from.z, to.z));
    return place;
}

} // namespace Corvane
