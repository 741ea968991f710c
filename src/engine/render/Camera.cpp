/*
 * Converts points between world, viewport and window pixels, and lists the running cameras in
 * drawing order. Window pixels pass through the viewport on their way to and from the world. The
 * shared window size feeds `pixelRect`, and through it `aspect`, so a resize changes the results
 * without any update here.
 */
#include "engine/render/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

namespace eng {

namespace {

std::vector<Camera*> s_running;

} // namespace

void Camera::enabled()
{
    s_running.push_back(this);
}

void Camera::disabled()
{
    std::erase(s_running, this);
}

std::span<Camera* const> Camera::running()
{
    // Sorted at each call, as depths may change at any time. The span is good only until a camera
    // is switched on or off.
    std::sort(s_running.begin(), s_running.end(), [](const Camera* a, const Camera* b) {
        return std::pair(a->m_depth, a->id()) < std::pair(b->m_depth, b->id());
    });
    return s_running;
}

void Camera::setReach(float nearest, float farthest)
{
    m_near = nearest;
    m_far = farthest;
}

Rect Camera::pixelRect() const
{
    const Vec2 window(s_windowSize);
    return {m_view.x * window.x, m_view.y * window.y, m_view.width * window.x, m_view.height * window.y};
}

void Camera::setPixelRect(const Rect& pixels)
{
    const Vec2 window(s_windowSize);
    m_view = {pixels.x / window.x, pixels.y / window.y, pixels.width / window.x, pixels.height / window.y};
}

float Camera::aspect() const
{
    const Rect rect = pixelRect();
    // A rectangle without height counts as square, to avoid dividing by zero.
    return rect.height > 0 ? rect.width / rect.height : 1;
}

Vec3 Camera::worldToViewport(Vec3 point) const
{
    // The conjugate undoes the camera's rotation. With size 10 and a full 540 by 960 window, the
    // aspect is 0.5625, so a point 5.625 to the right lands at x = 1.
    const Vec3 seen = glm::conjugate(object().rotation()) * (point - object().position());
    return {0.5f + seen.x / (2 * m_size * aspect()), 0.5f + seen.y / (2 * m_size), seen.z};
}

Vec3 Camera::viewportToWorld(Vec3 point) const
{
    const Vec3 seen((point.x - 0.5f) * 2 * m_size * aspect(), (point.y - 0.5f) * 2 * m_size, point.z);
    return object().position() + object().rotation() * seen;
}

Vec3 Camera::screenToViewport(Vec3 point) const
{
    const Rect rect = pixelRect();
    return {(point.x - rect.x) / rect.width, (point.y - rect.y) / rect.height, point.z};
}

Vec3 Camera::viewportToScreen(Vec3 point) const
{
    const Rect rect = pixelRect();
    return {rect.x + point.x * rect.width, rect.y + point.y * rect.height, point.z};
}

Vec3 Camera::worldToScreen(Vec3 point) const
{
    return viewportToScreen(worldToViewport(point));
}

Vec3 Camera::screenToWorld(Vec3 point) const
{
    return viewportToWorld(screenToViewport(point));
}

Ray Camera::screenRay(Vec2 point) const
{
    return {screenToWorld(Vec3(point, m_near)), object().forward()};
}

Mat4 Camera::matrix() const
{
    const float width = m_size * aspect();
    // Left-handed: depth grows forwards, with `m_near` at -1 and `m_far` at 1.
    const Mat4 project = glm::orthoLH_NO(-width, width, -m_size, m_size, m_near, m_far);
    const Mat4 look = glm::mat4_cast(glm::conjugate(object().rotation()));
    return project * glm::translate(look, -object().position());
}

} // namespace eng
