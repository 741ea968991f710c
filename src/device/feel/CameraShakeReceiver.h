#pragma once

#include "core/Lifecycle.h"
#include "engine/objects/Object.h"

namespace Corvane {

struct CameraShake {
    eng::Vec2 Offset{0}; // units to the right and up
    float Roll = 0; // degrees
};

/// Stands on a camera whose object hangs still on another one, and shakes it.
class CameraShakeReceiver final : public eng::Component, public IInitializeWithContext {
    DESCRIBED(CameraShakeReceiver, eng::Component)
    FIELD(float, m_MaxPositionOffset) = 1.5f;
    FIELD(float, m_MaxRotationDegrees) = 6;

public:
    void Initialize(IContext& context) override;
    void Apply(CameraShake shake);

private:
    bool m_IsAtRest = true;
};

} // namespace Corvane
