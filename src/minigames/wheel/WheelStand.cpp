#include "minigames/wheel/WheelStand.h"

#include "engine/motion/Tweens.h"
#include "engine/tasks/Time.h"

namespace Corvane {

namespace {

/// How the bulbs take turns.
struct LightPlay {
    float StepSeconds;
    bool AllAtOnce; // else every second one
    float Seconds; // then they rest
};
constexpr LightPlay LightPlays[]
    = {{0.8f, false, 0}, {0.12f, false, 0}, {0.22f, true, 1.6f}, {0.1f, false, 1.2f}, {0.14f, true, 3}};

} // namespace

void WheelStand::Shine(Lights lights)
{
    m_Lights = lights;
    m_LightSeconds = 0;
}

void WheelStand::update()
{
    m_LightSeconds += eng::frameTime();
    const LightPlay* play = &LightPlays[static_cast<size_t>(m_Lights)];
    if (play->Seconds > 0 && m_LightSeconds > play->Seconds) {
        Shine(Lights::Rest);
        play = &LightPlays[0];
    }
    const bool isEven = static_cast<int>(m_LightSeconds / play->StepSeconds) % 2 == 0;
    m_Wheel->showJoint(m_Wheel->joint("even"), isEven);
    m_Wheel->showJoint(m_Wheel->joint("odd"), isEven == play->AllAtOnce);
}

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
