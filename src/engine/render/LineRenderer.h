#pragma once

#include "engine/render/FlatVisual.h"

namespace eng {

/// A straight line between two points of the world, as wide from every side.
class LineRenderer final : public FlatVisual {
    DESCRIBED(LineRenderer, FlatVisual)
    FIELD(Vec3, m_from, storedAs("from")) = Vec3(0);
    FIELD(Vec3, m_to, storedAs("to")) = Vec3(0);
    FIELD(float, m_width, storedAs("width")) = 0.1f; // in world units

public:
    Vec3 from() const { return m_from; }
    Vec3 to() const { return m_to; }
    void setEnds(Vec3 from, Vec3 to);
    float width() const { return m_width; }
    void setWidth(float width) { m_width = width; }

    void paint(PaintList& list, const FlatView& view) const override;
};

} // namespace eng
