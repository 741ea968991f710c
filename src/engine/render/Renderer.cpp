#include "engine/render/Renderer.h"

#include "engine/render/Camera.h"
#include "engine/render/Device.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

namespace eng {

Renderer::Renderer(Device& device)
    : m_device(device)
    , m_solids(device)
    , m_paint(device)
{
    Camera::setWindowSize(device.size());
}

Renderer::~Renderer() = default;

void Renderer::draw(std::span<const PaintPart> inWorld, std::span<const PaintPart> overlays)
{
    ++m_frame;
    m_device.beginFrame();
    Camera::setWindowSize(m_device.size());
    for (const Camera* camera : Camera::running())
        if (camera->layers().bits != 0)
            drawCamera(*camera, inWorld);
    drawOverlays(overlays);
    m_device.endFrame();
}

void Renderer::drawCamera(const Camera& camera, std::span<const PaintPart> inWorld)
{
    const Rect rect = camera.pixelRect();
    const Int2 low(nearestInt(rect.x), nearestInt(rect.y)),
        high(nearestInt(rect.right()), nearestInt(rect.top()));
    if (high.x <= low.x || high.y <= low.y)
        return;
    m_solids.prepare(camera, m_frame);
    m_device.drawToFrame();
    glViewport(low.x, low.y, high.x - low.x, high.y - low.y);
    glScissor(low.x, low.y, high.x - low.x, high.y - low.y);
    glEnable(GL_SCISSOR_TEST);
    const Colour clear = camera.clearColour();
    glClearColor(clear.r, clear.g, clear.b, 1);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT | (clear.a > 0 ? GL_COLOR_BUFFER_BIT : 0u));

    m_solids.draw(camera);

    m_flats.draw(camera, inWorld, m_frame);
    glDisable(GL_SCISSOR_TEST);
}

void Renderer::drawOverlays(std::span<const PaintPart> overlays)
{
    const Vec2 size(m_device.size());
    glViewport(0, 0, m_device.size().x, m_device.size().y);
    glDisable(GL_DEPTH_TEST);
    const Mat4 toFrame = glm::ortho(0.f, size.x, 0.f, size.y);
    for (const PaintPart& part : overlays)
        m_paint.draw(part, toFrame);
}

} // namespace eng
