#include "engine/ui/Graphic.h"
#include "ui/graphics/RoundBands.h"

namespace Corvane {

/// Light round a block with round corners: it begins at the block's edge and fades out at that of its own
/// rectangle.
class GlowGraphic final : public eng::Graphic {
    DESCRIBED(GlowGraphic, eng::Graphic)
    FIELD(float, m_Width) = 60; // from the block to its end
    FIELD(float, m_Radius) = 40; // of the block's corners

    GlowGraphic() { setTakesPointersByDefault(false); }

    void paint(eng::Painter& painter) const override
    {
        const eng::Rect& area = painter.area();
        const eng::Rect block{
            area.x + m_Width, area.y + m_Width, area.width - 2 * m_Width, area.height - 2 * m_Width};
        const BandEdge edges[] = {{0, 1}, {0.25f * m_Width, 0.52f}, {0.55f * m_Width, 0.18f}, {m_Width, 0}};
        PaintRoundBands(painter, block, m_Radius, edges, shownColour());
    }
};

} // namespace Corvane
