#include "minigames/wheel/WheelStand.h"

#include "engine/motion/Tweens.h"

namespace Corvane {

void WheelStand::SetRotation(float clockwise)
{
    m_Rotation = clockwise;
    m_Disc->setLocalAngles({0, 0, clockwise}); // it faces us: its left is our right
}

bool WheelStand::Turn(float clockwise)
{
    const float step = 360.f / static_cast<float>(m_Bulbs);
    const bool passes = std::floor(m_Rotation / step) != std::floor(clockwise / step);
    const float speed = std::min(std::abs(clockwise - m_Rotation) / step, 1.f);
    SetRotation(clockwise);
    if (passes) {
        eng::tween::kill(*m_Arrow);
        m_Arrow->setLocalAngles({0, 0, 4 + 25 * speed});
        eng::tween::rotateLocal(*m_Arrow, eng::Vec3(0), 0.16).ease(eng::Ease::OutBack);
    }
    return passes;
}

float WheelStand::PixelsPerUnit() const
{
    const eng::Vec3 centre = m_Disc->position();
    return std::abs(
        m_Camera->worldToScreen(centre + eng::Vec3(1, 0, 0)).x - m_Camera->worldToScreen(centre).x);
}

} // namespace Corvane
