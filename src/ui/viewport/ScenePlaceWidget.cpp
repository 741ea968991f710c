#include "engine/ui/Canvases.h"

namespace Corvane {

/// Keeps its rectangle, whose parent fills the screen, over a place of the scene behind it.
class ScenePlaceWidget final : public eng::Component {
    DESCRIBED(ScenePlaceWidget, eng::Component)
    FIELD(eng::Vec3, m_Place);
    eng::Vec2 m_Shown{-1};

    void enabled() override { eng::Canvases::current().beforeDraw.add({this, &ScenePlaceWidget::Follow}); }
    void disabled() override
    {
        eng::Canvases::current().beforeDraw.remove({this, &ScenePlaceWidget::Follow});
    }

    void Follow()
    {
        const auto cameras = eng::Camera::running();
        const auto camera = std::ranges::find_if(
            cameras, [](const eng::Camera* each) { return each->layers().contains(0); }); // not the sky's
        if (camera == cameras.end())
            return;
        const eng::Vec2 place((*camera)->worldToViewport(m_Place));
        if (place == m_Shown)
            return;
        m_Shown = place;
        eng::Rectangle::require(object()).setAnchors(place, place);
    }
};

} // namespace Corvane
