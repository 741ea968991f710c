#include "engine/input/Input.h"
#include "engine/objects/Object.h"
#include "engine/ui/Canvases.h"

namespace Corvane {

/// Turns what stands on it as a finger draws across the screen. One that began on a control turns nothing.
class TurnedByFinger final : public eng::Component {
    DESCRIBED(TurnedByFinger, eng::Component)
    FIELD(float, m_Turn) = 300; // degrees, from one edge of the screen to the other

    void update() override
    {
        const eng::Input& input = eng::Input::current();
        const eng::Rect screen = eng::Canvases::current().screen();
        const float x = input.position().x;
        if (input.wasPressed())
            m_IsHeld = screen.contains(input.position()) && !input.isOverUI(input.pointer());
        else if (input.isPressed() && m_IsHeld && screen.width > 0)
            object().setLocalRotation(
                eng::fromAngles({0, (m_LastX - x) / screen.width * m_Turn, 0}) * object().localRotation());
        m_LastX = x;
    }

    bool m_IsHeld = false;
    float m_LastX = 0;
};

} // namespace Corvane
