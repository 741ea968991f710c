#include "engine/render/Camera.h"
#include "engine/ui/Canvases.h"
#include "ui/screens/IScreenTransparency.h"

namespace Corvane {

/// Keeps its camera inside the game's part of the window, and lets it rest while screens hide the whole
/// world.
class ViewportCamera final : public eng::Component, public IScreenTransparency {
    DESCRIBED(ViewportCamera, eng::Component)
    FIELD(float, m_Width) = 0; // of the world, that it shows at least: on slim screens from farther away

    void lateUpdate() override
    {
        auto* camera = get<eng::Camera>();
        if (!camera)
            return;
        const eng::Rect screen = eng::Canvases::current().screen();
        camera->setPixelRect(screen);
        if (m_Width > 0 && screen.width > 0)
            camera->setSize(std::max(m_Size, m_Width / 2 * screen.height / screen.width));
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
