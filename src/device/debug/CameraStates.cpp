/*
 * Holds the ways in which the debug camera moves, and the test whether a finger belongs to the
 * camera's part of the window. Each Update turns the hands' input of one frame into a change of
 * the state's own angle, distance or progress, and then sets the camera anew from that and the
 * target. Drags and pinches count as differences from the last frame, so their first frame only
 * sets the starting value.
 */
#include "device/debug/CameraStates.h"

#include <cmath>

namespace Corvane {

using eng::Vec2;
using eng::Vec3;

namespace {

void Look(eng::Camera& camera, Vec3 from, Vec3 at)
{
    camera.object().setPosition(from);
    camera.object().setForward(at - from);
}

/// Of a point about the target, as both are seen: 0 to 360 degrees.
float AngleAround(const eng::Camera& camera, Vec3 target, Vec2 point)
{
    const Vec2 way = point - Vec2(camera.worldToScreen(target));
    return eng::toDegrees(std::atan2(way.y, way.x)) + 180;
}

} // namespace

bool ViewportPointerCapture::Sample(const eng::Rect& surface, Vec2 position, bool held, bool began)
{
    if (began || !held) {
        m_Surface = surface;
        m_Accepted = held && surface.contains(position);
    } else {
        // Once refused, a held finger stays refused until the next press, even if it comes back
        // inside. A change of the surface ends the drag too.
        m_Accepted = m_Accepted && m_Surface == surface && surface.contains(position);
    }
    return m_Accepted;
}

void OrbitCameraState::Update(eng::Camera& camera, const CameraHands& hands, Vec3 target, float)
{
    constexpr Vec3 CameraOffset(0, 34, -55);
    const bool wasDragging = std::exchange(m_Dragging, hands.Drag.has_value());
    if (m_Dragging) {
        const float angle = AngleAround(camera, target, *hands.Drag);
        // From 359 to 1 degrees this adds -358, which is the same rotation as +2, so the wrap
        // needs no care here.
        if (wasDragging) // else it would jump
            m_CurrentAngle += angle - m_AbsoluteAngle;
        m_AbsoluteAngle = angle;
    }
    Look(camera, target + eng::fromAngles({0, m_CurrentAngle, 0}) * CameraOffset, target);
}

void TopDownOrbitCameraState::Turn(float angle)
{
    const float way = m_PrevAngle ? angle - *m_PrevAngle : 0;
    // From 350 to 10 degrees the difference is -340, which becomes +20.
    m_CurrentAngle += way > 180 ? way - 360 : way < -180 ? way + 360 : way; // the short way
    m_PrevAngle = angle;
}

void TopDownOrbitCameraState::Zoom(const CameraHands& hands)
{
    constexpr float Nearest = 20, Farthest = 200, Steps = 25;
    const float pinched = hands.Pinch && m_PrevPinch ? *m_PrevPinch - *hands.Pinch : 0;
    m_PrevPinch = hands.Pinch;
    // Fingers moving apart give a negative value and so bring the camera closer. A pinch counts
    // for at most one step a frame, and a step is 180 / 25 = 7.2 units.
    const float steps = std::clamp(pinched, -1.f, 1.f) - hands.Wheel;
    m_Distance = std::clamp(m_Distance + steps * (Farthest - Nearest) / Steps, Nearest, Farthest);
}

void TopDownOrbitCameraState::Update(eng::Camera& camera, const CameraHands& hands, Vec3 target, float)
{
    constexpr float FirstDistance = 55, Lowest = 20, Highest = 60; // degrees above the ground
    constexpr float Nearest = 20, Farthest = 200;
    constexpr float OwnTurn = 0.5f; // degrees a frame
    if (!m_FirstSize)
        m_FirstSize = camera.size();
    if (m_AutoOrbit)
        m_CurrentAngle += OwnTurn;
    else if (hands.Drag)
        Turn(AngleAround(camera, target, *hands.Drag));
    else
        m_PrevAngle.reset();
    Zoom(hands);
    // At a distance of 55 this is 20 + 40 * 35 / 180, about 27.8 degrees.
    const float pitch = std::lerp(Lowest, Highest, (m_Distance - Nearest) / (Farthest - Nearest));
    const eng::Quat rotation = eng::fromAngles({pitch, m_CurrentAngle, 0});
    camera.object().setRotation(rotation);
    camera.object().setPosition(target - rotation * Vec3(0, 0, m_Distance));
    camera.setSize(
        *m_FirstSize * m_Distance / FirstDistance); // without perspective that's all one sees of it
}

Vec3 TopDownMoveCameraState::PlaceAt(float progress) const
{
    const size_t last = m_Points.size() - 1;
    const float along = std::clamp(progress, 0.f, static_cast<float>(last));
    // A progress of 1.25 is a quarter of the way from point 1 to point 2. At the last point, the
    // min below keeps the index in range. The path needs at least one point.
    const auto point = static_cast<size_t>(along);
    return eng::mix(m_Points[point], m_Points[std::min(point + 1, last)], along - static_cast<float>(point));
}

void TopDownMoveCameraState::Update(eng::Camera& camera, const CameraHands& hands, Vec3, float time)
{
    constexpr float MoveSpeed = 6, LerpSpeed = 5;
    constexpr Vec3 CameraOffset(0, 30, -50);
    if (hands.Drag) {
        const Vec2 now(camera.screenToViewport(Vec3(*hands.Drag, 0)));
        const Vec2 way = m_OldValue.value_or(now) - now;
        // A drag by a fifth of the viewport to the left moves 6 * 0.2 * 0.5 = 0.6 points ahead.
        m_Progress = std::clamp(
            m_Progress + MoveSpeed * (way.x + way.y) * 0.5f, 0.f, static_cast<float>(m_Points.size() - 1));
        m_OldValue = now;
    } else {
        m_OldValue.reset();
    }
    // Covers a share of what is left: a tenth in a frame of 0.02 s. The clamp keeps a long frame
    // from overshooting.
    m_Place = eng::mix(m_Place, PlaceAt(m_Progress), std::clamp(time * LerpSpeed, 0.f, 1.f));
    Look(camera, m_Place + CameraOffset, m_Place);
}

void SideScrollCameraState::Update(eng::Camera& camera, const CameraHands&, Vec3 target, float)
{
    // With a width of 18 and an aspect of 0.5 the height is 36, so the camera looks at 18 - 16 = 2
    // units above the target.
    const float height = m_Setup.ReferenceWidth / camera.aspect();
    const float x = target.x + m_Setup.SideXOffset;
    Look(camera, {x, target.y + m_Setup.CameraHeightOffset, -m_Setup.CameraDistance},
        {x, target.y + height * 0.5f - m_Setup.BottomOffset, target.z});
}

} // namespace Corvane
