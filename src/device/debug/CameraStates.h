#pragma once

#include "engine/render/Camera.h"

#include <memory>
#include <optional>

namespace Corvane {

/// Whether a finger belongs to a part of the window: it must begin there and stay there.
class ViewportPointerCapture {
public:
    bool Sample(const eng::Rect& surface, eng::Vec2 position, bool held, bool began);

private:
    eng::Rect m_Surface;
    bool m_Accepted = false;
};

/// What the player's hands do to a camera in this frame.
struct CameraHands {
    std::optional<eng::Vec2> Drag{}; // pixels; none: no finger
    std::optional<float> Pinch{}; // pixels between two fingers
    float Wheel = 0;
};

/// A way in which a camera moves. It keeps what it has come to while it lives.
class CameraState {
public:
    virtual ~CameraState() = default;
    /// `target` is what it looks at; `time` are real seconds.
    virtual void Update(eng::Camera& camera, const CameraHands& hands, eng::Vec3 target, float time) = 0;
};

/// Turns about its target as the finger turns about it on the screen.
class OrbitCameraState final : public CameraState {
public:
    void Update(eng::Camera& camera, const CameraHands& hands, eng::Vec3 target, float time) override;

private:
    float m_CurrentAngle = 0, m_AbsoluteAngle = 0; // degrees
    bool m_Dragging = false;
};

/// The same from above; two fingers or the wheel bring it closer, and the closer it is, the flatter it looks.
class TopDownOrbitCameraState final : public CameraState {
public:
    explicit TopDownOrbitCameraState(bool autoOrbit = false)
        : m_AutoOrbit(autoOrbit)
    {
    }
    void Update(eng::Camera& camera, const CameraHands& hands, eng::Vec3 target, float time) override;
    float Distance() const { return m_Distance; }

private:
    void Turn(float angle);
    void Zoom(const CameraHands& hands);

    bool m_AutoOrbit; // turns by itself, slowly
    float m_Distance = 55;
    float m_CurrentAngle = 0;
    std::optional<float> m_PrevAngle, m_PrevPinch; // of the last frame; none: a new drag
    std::optional<float> m_FirstSize; // of the camera, seen from the first distance
};

/// Flies along a path as far as the finger draws it.
class TopDownMoveCameraState final : public CameraState {
public:
    explicit TopDownMoveCameraState(std::vector<eng::Vec3> points)
        : m_Points(std::move(points))
        , m_Place(m_Points.front())
    {
    }
    void Update(eng::Camera& camera, const CameraHands& hands, eng::Vec3 target, float time) override;
    eng::Vec3 PlaceAt(float progress) const; // in points of the path

private:
    std::vector<eng::Vec3> m_Points;
    eng::Vec3 m_Place;
    float m_Progress = 0;
    std::optional<eng::Vec2> m_OldValue; // of the drag, in the viewport
};

/// Goes beside its target, and keeps it at the same height of the screen.
class SideScrollCameraState final : public CameraState {
public:
    struct Setup { // units
        float SideXOffset = 0;
        float CameraDistance = 60;
        float CameraHeightOffset = 16;
        float ReferenceWidth = 18;
        float BottomOffset = 16;
    };
    explicit SideScrollCameraState(const Setup& setup)
        : m_Setup(setup)
    {
    }
    void Update(eng::Camera& camera, const CameraHands& hands, eng::Vec3 target, float time) override;

private:
    Setup m_Setup;
};

} // namespace Corvane
