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

/// Says how much of the field a mode shows. The elite arena shows all of it on every screen.
class CameraGameplayDescription final : public eng::Component, public virtual Locatable {
    DESCRIBED(CameraGameplayDescription, eng::Component)
    FIELD(eng::Handle<eng::Camera>, m_Camera);
    FIELD(std::vector<FieldTypeCamera>, m_FieldTypeCameras);

public:
    void Initialize(ESpecialGameMode mode);
    static float GetArenaEliteCameraSize(float aspect); // of the screen: height by width

private:
    void update() override;
    float m_Aspect = 0; // for which the camera is set; 0: for every one
};

} // namespace Corvane
