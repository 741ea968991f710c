#pragma once

#include "engine/ui/Graphic.h"

namespace eng {

/// Shows the particle effect on its object in the canvas, in the order of the elements. The effect's lengths
/// are then in canvas units.
class EffectView final : public Graphic {
    DESCRIBED(EffectView, Graphic)
public:
    void paint(Painter& painter) const override;

protected:
    void lateUpdate() override;

private:
    bool m_wasPlaying = false;
};

} // namespace eng
