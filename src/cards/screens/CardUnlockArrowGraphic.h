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
    FIELD(float, m_Dash) = 14; // of dashed ones
    FIELD(float, m_DashDistance) = 30; // from the beginning of one to the next

public:
    CardUnlockArrowGraphic() { setTakesPointersByDefault(false); }

    struct Route {
        std::vector<eng::Vec2> Corners; // the last part ends with the head
        bool IsDashed = false; // another way leads there, too
    };
    void SetRoutes(std::vector<Route> routes);

    void paint(eng::Painter& painter) const override;

private:
    std::vector<Route> m_Routes;
};

} // namespace Corvane
