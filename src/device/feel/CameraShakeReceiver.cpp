/*
 * Turns a summed shake into the local position and roll of its own object, within the limits of
 * its fields.
 */
#include "device/feel/CameraShakeReceiver.h"

#include "engine/render/Camera.h"

namespace Corvane {

CameraShakeReceiver* CameraShakeReceiver::Find()
{
    for (const eng::Camera* camera : eng::Camera::running())
        if (auto* receiver = camera->object().get<CameraShakeReceiver>())
            return receiver;
    return nullptr;
}

void CameraShakeReceiver::Apply(CameraShake shake)
{
    const float length = glm::length(shake.Offset);
    const bool isAtRest = length < 1e-5f && shake.Roll == 0;
    // Skips only the second calm call in a row: the first must still put the camera back.
    if (isAtRest && m_IsAtRest)
        return;
    m_IsAtRest = isAtRest;
    // Shortens the whole vector, which keeps its direction.
    if (length > m_MaxPositionOffset)
        shake.Offset *= m_MaxPositionOffset / length;
    const float roll = std::clamp(shake.Roll, -m_MaxRotationDegrees, m_MaxRotationDegrees);
    object().setLocalPosition({shake.Offset, 0});
    object().setLocalRotation(eng::fromAngles({0, 0, roll}));
}

} // namespace Corvane
