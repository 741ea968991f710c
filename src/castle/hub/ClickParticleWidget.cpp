#include "core/Locatable.h"
#include "engine/input/Input.h"
#include "engine/render/ParticleEffect.h"
#include "engine/ui/Rectangle.h"

namespace Corvane {

/// A small burst wherever the player taps, over all screens of its scene.
class ClickParticleWidget final : public eng::Component, public virtual Locatable {
    DESCRIBED(ClickParticleWidget, eng::Component)
    FIELD(eng::Handle<eng::ParticleEffect>, m_Particle);
    FIELD(eng::Handle<eng::Rectangle>, m_CanvasRectTransform); // where it lies
    FIELD(float, m_DragThreshold) = 10; // pixels: fingers that moved farther didn't tap
    std::optional<eng::Vec2> m_PressStartPosition;

    void update() override
    {
        const eng::Input& input = eng::Input::current();
        if (input.wasPressed())
            m_PressStartPosition = input.position();
        else if (m_PressStartPosition && input.wasReleased())
            Release(input.position(), *std::exchange(m_PressStartPosition, {}));
    }

    void Release(eng::Vec2 position, eng::Vec2 pressed)
    {
        const std::optional<eng::Vec2> place = m_CanvasRectTransform->toLocal(position);
        if (!place || glm::distance(position, pressed) > m_DragThreshold)
            return;
        eng::Rectangle::require(m_Particle->object()).setPosition(*place);
        m_Particle->play();
    }
};

} // namespace Corvane
