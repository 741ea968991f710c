#include "engine/render/Camera.h"
#include "engine/ui/Canvases.h"
#include "framework/IServiceProvider.h"
#include "ui/screens/IScreenTransparency.h"
#include "ui/viewport/ViewportGeometry.h"

namespace Corvane {

/// Keeps its camera inside the game's part of the window, and lets it rest while screens hide the whole
/// world.
class ViewportCamera final : public eng::Component, public IScreenTransparency, public ISceneInstaller {
    DESCRIBED(ViewportCamera, eng::Component)
    FIELD(float, m_Width) = 0; // of the world, that it shows at least: on slim screens from farther away
    FIELD(float, m_Bars) = 0; // units of the screen that its upper and lower bar cover: on broad windows it
                              // looks from farther away too, or they would reach into the picture
    FIELD(float, m_Middle) = 0; // of what they leave, above the screen's own one: broad windows keep the
                                // picture there

    void lateUpdate() override
    {
        auto* camera = get<eng::Camera>();
        if (!camera)
            return;
        const eng::Rect screen = eng::Canvases::current().screen();
        camera->setPixelRect(screen);
        if (screen.width <= 0 || (m_Width <= 0 && m_Bars <= 0))
            return;
        using ViewportGeometry::ScreenHeight;
        const eng::Vec2 size(screen.width, screen.height);
        const float height = std::min(size.y / ViewportGeometry::ScreenScale(size), ScreenHeight);
        const float growth = (ScreenHeight - m_Bars) / (height - m_Bars); // of what a unit covers
        camera->setSize(std::max(m_Size * growth * height / ScreenHeight, m_Width / 2 * size.y / size.x));
        if (m_Middle == 0)
            return; // others may move it
        const float rise = m_Middle * (1 - growth) * 2 * m_Size / ScreenHeight;
        object().setLocalPosition(m_Position + object().localRotation() * eng::Vec3(0, rise, 0));
    }
    void SetTransparency(bool transparent) override
    {
        if (auto* camera = get<eng::Camera>())
            camera->setLayers(transparent ? m_Layers : eng::LayerMask());
    }
    void created() override
    {
        m_Layers = get<eng::Camera>()->layers();
        m_Size = get<eng::Camera>()->size();
        m_Position = object().localPosition();
    }

    eng::LayerMask m_Layers;
    float m_Size = 0; // of its camera, as it was made
    eng::Vec3 m_Position{0}; // likewise
};

} // namespace Corvane
