#pragma once

#include "engine/objects/Object.h"

namespace Corvane {

struct CameraShake {
    eng::Vec2 Offset{0}; // units to the right and up
    float Roll = 0; // degrees
};

/// Beside a camera whose object hangs still on another one: shakes it.
class CameraShakeReceiver final : public eng::Component {
    DESCRIBED(CameraShakeReceiver, eng::Component)
    FIELD(float, m_MaxPositionOffset) = 1.5f;
    FIELD(float, m_MaxRotationDegrees) = 6;

public:
    static CameraShakeReceiver* Find(); // on a camera that runs now; or none
    void Apply(CameraShake shake);

private:
    bool m_IsAtRest = true;
};

} // namespace Corvane
