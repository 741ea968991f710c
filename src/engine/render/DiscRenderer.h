#pragma once

#include "engine/render/FlatVisual.h"

namespace eng {

/// A disc that lies on the ground, about its object.
class DiscRenderer final : public FlatVisual {
    DESCRIBED(DiscRenderer, FlatVisual)
    FIELD(float, m_radius, storedAs("radius")) = 1; // scaled with the object

public:
    float radius() const { return m_radius; }
    void setRadius(float radius) { m_radius = radius; }

    void paint(PaintList& list, const FlatView& view) const override;
};

} // namespace eng
