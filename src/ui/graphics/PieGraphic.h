#pragma once

#include "engine/ui/Graphic.h"

namespace Corvane {

/// The share of a disc that has passed, from the top on as clocks go.
class PieGraphic final : public eng::Graphic {
    DESCRIBED(PieGraphic, eng::Graphic)
    FIELD(float, m_Share) = 1;

    PieGraphic() { setTakesPointersByDefault(false); }

public:
    void SetShare(float share);
    void paint(eng::Painter& painter) const override;
};

} // namespace Corvane
