#pragma once

#include "engine/ui/Graphic.h"

namespace Corvane {

/// A long flag. Where what it stands for ends, it has a swallowtail.
class PennantGraphic final : public eng::Graphic {
    DESCRIBED(PennantGraphic, eng::Graphic)
    FIELD(std::string, m_Hue) = "sky"; // of the palette
    FIELD(bool, m_HasTail) = true;

public:
    void Set(std::string_view hue, bool hasTail);
    void paint(eng::Painter& painter) const override;

private:
    void PaintShape(eng::Painter& painter, const eng::Rect& area, eng::Colour left, eng::Colour right) const;
};

} // namespace Corvane
