/*
 * Puts a frame together: the cameras in their order, starting at the last one that hides those
 * before it, then the interface on top. For a camera it draws solid bodies, dark spots, a glow of
 * haze and flat pictures. These steps share OpenGL's state, so their order matters. A capture
 * sends one camera through the same steps without counting a frame.
 */
#include "engine/render/Renderer.h"

#include "engine/objects/Callback.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/MainLight.h"
#include "engine/render/ParticleEffect.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include <array>

namespace eng {

namespace {

bool coversFrame(const Camera& camera)
{
    const Rect rect = camera.pixelRect();
    const Vec2 frame(Camera::windowSize());
    // A camera without layers isn't drawn, so it can't hide others; with a clear alpha of 0 the
    // colours below it stay.
    return camera.layers().bits != 0 && camera.clearColour().a > 0 && rect.x <= 0 && rect.y <= 0
        && rect.right() >= frame.x && rect.top() >= frame.y;
}

} // namespace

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
    if (m_frame > 0 && Camera::running().empty() && overlays.empty())
        return; // between two scenes the last frame stays, instead of a black one
    ++m_frame;
    m_device.beginFrame();
    // Comes before the cameras' rectangles are asked for, as coversFrame compares them with this
    // size.
    Camera::setWindowSize(m_device.size());
    const auto& cameras = Camera::running();
    auto first = cameras.end(); // that one sees anything of: a result screen covers the whole battle
    // Goes back from the last camera and stops at one that covers the frame, or at the first if
    // none does. If the second of three covers it, the second and third are drawn.
    while (first != cameras.begin() && !coversFrame(**--first))
        ;
    for (; first != cameras.end(); ++first)
        if ((*first)->layers().bits != 0)
            drawCamera(**first, inWorld);
    drawOverlays(overlays);
    m_device.endFrame();
}

void Renderer::setQuality(int level)
{
    if (std::exchange(m_quality, level) == level)
        return;
    using enum SolidPainter::Outlined;
    constexpr struct {
        int samples, shadowSize; // a pixel; of the sun's picture
        SolidPainter::Outlined outlined;
        float particles;
    } qualities[] = {{1, 0, Creatures, 0.5f}, {2, 2048, All, 1}, {4, 4096, All, 1}};
    const auto& quality = qualities[std::clamp(level, 0, 2)];
    m_device.setSamples(quality.samples);
    m_solids.setShadowSize(quality.shadowSize);
    m_solids.setOutlined(quality.outlined);
    ParticleEffect::setDensity(quality.particles);
}

FloatPicture Renderer::capture(Camera& camera, Int2 size)
{
    const Int2 window = Camera::windowSize();
    const Rect view = camera.view();
    const Colour ground = camera.clearColour();
    // Holds the old values, so they are read before the three calls below change them.
    const Subscription asItWas([&] {
        Camera::setWindowSize(window);
        camera.setView(view);
        camera.setClearColour(ground);
    });
    Camera::setWindowSize(size);
    camera.setView({0, 0, 1, 1});
    // With an alpha of 0 drawCamera clears depth alone and leaves the colours as it finds them.
    camera.setClearColour({0, 0, 0, 0});
    return m_device.capture(size, [&] { drawCamera(camera, {}); });
}

void Renderer::drawCamera(const Camera& camera, std::span<const PaintPart> inWorld)
{
    const Rect rect = camera.pixelRect();
    // Edges are rounded, not sizes, so two cameras that meet at 640.4 also meet in whole pixels,
    // without gap or overlap.
    const Int2 low(nearestInt(rect.x), nearestInt(rect.y)),
        high(nearestInt(rect.right()), nearestInt(rect.top()));
    if (high.x <= low.x || high.y <= low.y)
        return;
    // Comes first, as it may draw shadows into another framebuffer, with its own viewport and the
    // scissor test off.
    m_solids.prepare(camera, m_frame);
    m_device.drawToFrame();
    glViewport(low.x, low.y, high.x - low.x, high.y - low.y);
    glScissor(low.x, low.y, high.x - low.x, high.y - low.y);
    // glClear heeds the scissor rectangle but not the viewport; without this a camera would wipe
    // the whole frame.
    glEnable(GL_SCISSOR_TEST);
    const Colour clear = camera.clearColour();
    glClearColor(clear.r, clear.g, clear.b, 1);
    // drawSpots leaves depth writing off, and glClear can't reset the depth then.
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT | (clear.a > 0 ? GL_COLOR_BUFFER_BIT : 0u));

    m_solids.draw(camera);
    drawSpots(camera);
    drawHaze(camera);
    m_flats.draw(camera, inWorld, m_frame);
    glDisable(GL_SCISSOR_TEST);
}

void Renderer::drawSpots(const Camera& camera)
{
    m_solids.paintSpots(m_spots);
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_FALSE);
    PaintPart part;
    part.list = &m_spots;
    m_paint.draw(part, camera.matrix());
}

void Renderer::drawHaze(const Camera& camera)
{
    const MainLight* light = MainLight::running();
    if (!light || light->hazeColour().a <= 0)
        return;
    // Light that travels to the camera's right comes from its left, so the glow sits there: around
    // -1.2 with a reach of 2.4 it spans -3.6 to 1.2.
    const bool isLeft = glm::dot(light->object().forward(), camera.object().right()) > 0;
    const Vec2 centre(isLeft ? -1.2f : 1.2f, -0.44f), reach(2.4f, 1.15f); // in the view's -1 to 1
    m_haze.clear();
    std::array<PaintVertex, 4> corners;
    for (size_t i = 0; i < 4; ++i) {
        const Vec2 side(i == 1 || i == 2 ? 1 : -1, i > 1 ? 1 : -1);
        corners[i] = {Vec3(centre + side * reach, 0), side, packColour(light->hazeColour()), PaintKind::Glow};
    }
    m_haze.add(corners, std::array<uint32_t, 6>{0, 1, 2, 0, 2, 3}, {}, {}, {});
    glDisable(GL_DEPTH_TEST);
    PaintPart part;
    part.list = &m_haze;
    m_paint.draw(part, Mat4(1));
}

void Renderer::drawOverlays(std::span<const PaintPart> overlays)
{
    const Vec2 size(m_device.size());
    glViewport(0, 0, m_device.size().x, m_device.size().y);
    glDisable(GL_DEPTH_TEST);
    constexpr float Depth = 10'000; // elements that turn over come forward
    const Mat4 toFrame = glm::ortho(0.f, size.x, 0.f, size.y, -Depth, Depth);
    for (const PaintPart& part : overlays)
        m_paint.draw(part, toFrame);
}

} // namespace eng
