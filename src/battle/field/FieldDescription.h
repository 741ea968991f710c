#pragma once

#include "battle/agents/attacks/VolleyGeometry.h"
#include "battle/field/FieldLayout.h"
#include "core/Locatable.h"
#include "engine/base/Values.h"
#include "engine/objects/Component.h"

namespace Corvane {

struct FieldTypePoints {
    DESCRIBED(FieldTypePoints)
    FIELD(Corvane::FieldType, FieldType) = Corvane::FieldType::Basic;
    FIELD(eng::Handle<eng::Object>, StartLeft); // the ends of the line in front of the wall
    FIELD(eng::Handle<eng::Object>, StartRight);
};

/// The battlefield, by the marks that designers placed in its scene: x across, y up, z from the wall to where
/// the enemies come from.
class FieldDescription final : public eng::Component, public virtual Locatable {
    DESCRIBED(FieldDescription, eng::Component)
public:
    FIELD(eng::Handle<eng::Object>, m_FarMiddleTarget); // the far end
    FIELD(eng::Handle<eng::Object>, m_NormalShootPlane); // their heights count
    FIELD(eng::Handle<eng::Object>, m_GroundShootPlane);
    FIELD(std::vector<FieldTypePoints>, m_FieldPoints);
    FIELD(eng::Handle<eng::Object>, m_CastleTargetingCenter);

    /// At the preparation of every run. Throws for a layout without points.
    void Initialize(FieldType fieldType);

    eng::Vec3 GetNormalShootingPlanePosition() const { return m_NormalShootPlane->position(); }
    eng::Vec3 GetGroundShootingPlanePosition() const { return m_GroundShootPlane->position(); }
    eng::Vec3 GetFarEnemyMiddleTarget() const { return m_FarMiddleTarget->position(); }
    eng::Vec3 GetCastleTargetingCenter() const { return m_CastleTargetingCenter->position(); }
    eng::Vec3 GetStartSideLeft() const { return m_SelectedPoints->StartLeft->position(); }
    eng::Vec3 GetStartSideRight() const { return m_SelectedPoints->StartRight->position(); }
    VolleyGeometry::StartLine GetStartLine() const { return {GetStartSideLeft(), GetStartSideRight()}; }
    float GetFieldWidth() const { return glm::distance(GetStartSideLeft(), GetStartSideRight()); }
    eng::Vec3 ClampToField(eng::Vec3 position) const; // keeps its height
    /// Likewise, but who stands beyond the far end, where enemies enter, isn't drawn in by it.
    eng::Vec3 ClampMove(eng::Vec3 from, eng::Vec3 to) const;

private:
    const FieldTypePoints* m_SelectedPoints = nullptr;
};

} // namespace Corvane
