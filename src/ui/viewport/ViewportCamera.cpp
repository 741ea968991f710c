#include "engine/render/Camera.h"
#include "engine/ui/Canvases.h"
#include "ui/screens/IScreenTransparency.h"

namespace Corvane {

/// Keeps its camera inside the game's part of the window, and lets it rest while screens hide the whole
/// world.
class ViewportCamera final : public eng::Component, public IScreenTransparency {
    DESCRIBED(ViewportCamera, eng::Component)

    void lateUpdate() override
    {
        if (auto* camera = get<eng::Camera>())
            camera->setPixelRect(eng::Canvases::current().screen());
    }
    void SetTransparency(bool transparent) override
    {
        if (auto* camera = get<eng::Camera>())
            camera->setLayers(transparent ? m_Layers : eng::LayerMask());
    }
    void created() override { m_Layers = get<eng::Camera>()->layers(); }

    eng::LayerMask m_Layers;
};

} // namespace Corvane
