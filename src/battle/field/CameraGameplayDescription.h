#pragma once

#include "core/Locatable.h"
#include "engine/render/Camera.h"

namespace Corvane {

ENUMERATION(ESpecialGameMode, Default, ArenaElite)

struct FieldTypeCamera {
    DESCRIBED(FieldTypeCamera)
    FIELD(ESpecialGameMode, FieldType) = ESpecialGameMode::Default;
    FIELD(float, Size) = 19; // half the height that is seen, in units
};

/// Carries the camera, and says how much of the field a mode shows. Slim windows show more of its far end, so
/// that none of its width is missing.
class CameraGameplayDescription final : public eng::Component, public virtual Locatable {
    DESCRIBED(CameraGameplayDescription, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera);
    FIELD(std::vector<FieldTypeCamera>, m_FieldTypeCameras);
    FIELD(float, m_HalfWidth) = 0; // units to each side that are always seen

public:
    void Initialize(ESpecialGameMode mode);
    static float GetArenaEliteCameraSize(float aspect); // of the screen: height by width

private:
    void created() override;
    void update() override;
    void Fit();
    float SizeOfMode() const;

    ESpecialGameMode m_Mode = ESpecialGameMode::Default;
    float m_Aspect = 0; // for which the camera is set
    eng::Vec3 m_Place{0}; // where this stands in the scene
};

} // namespace Corvane
