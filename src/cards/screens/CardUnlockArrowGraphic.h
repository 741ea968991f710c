#pragma once

#include "engine/ui/Graphic.h"

namespace Corvane {

/// Arrows from cards to those that they open. Places are measured from the middle of its rectangle.
class CardUnlockArrowGraphic final : public eng::Graphic {
    DESCRIBED(CardUnlockArrowGraphic, eng::Graphic)
    FIELD(eng::Colour, m_OutlineColour);
    FIELD(float, m_LineWidth) = 10;
    FIELD(float, m_Outline) = 5;
    FIELD(float, m_HeadSize) = 34;

public:
    CardUnlockArrowGraphic() { setTakesPointersByDefault(false); }

    using Route = std::vector<eng::Vec2>; // its corners; the last part ends with the head
    void SetRoutes(std::vector<Route> routes);

    void paint(eng::Painter& painter) const override;

private:
    std::vector<Route> m_Routes;
};

} // namespace Corvane
