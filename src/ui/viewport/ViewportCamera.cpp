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

    void lateUpdate() override
    {
        auto* camera = get<eng::Camera>();
        if (!camera)
            return;
        const eng::Rect screen = eng::Canvases::current().screen();
        camera->setPixelRect(screen);
        if (m_Width > 0 && screen.width > 0)
            camera->setSize(std::max(m_Size * Distance({screen.width, screen.height}),
                m_Width / 2 * screen.height / screen.width));
    }
    float Distance(eng::Vec2 screen) const
    {
        using namespace ViewportGeometry;
        const float height = screen.y / ScreenScale(screen);
        return std::max(height / ScreenHeight * (ScreenHeight - m_Bars) / (height - m_Bars), 1.f);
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
    }

    eng::LayerMask m_Layers;
    float m_Size = 0; // of its camera, as it was made
};

} // namespace Corvane
