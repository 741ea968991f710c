#include "engine/ui/Layout.h"

namespace Corvane {

/// Makes its panel as high as what it holds.
class FitPanel final : public eng::Component {
    DESCRIBED(FitPanel, eng::Component)
    FIELD(eng::Handle<eng::Rectangle>, m_Room); // the part that grows with the panel
    /// What has to fit into it; none: the room's own text or grid.
    FIELD(eng::Handle<eng::Rectangle>, m_Contents);
    FIELD(float, m_Least) = 0;
    FIELD(float, m_Most) = 0; // 0: as the template has it

    void created() override
    {
        if (m_Most == 0)
            m_Most = Panel().size().y - Stretch();
    }
    void lateUpdate() override
    {
        const eng::Rectangle& contents = m_Contents ? *m_Contents : *m_Room;
        const float around = Panel().size().y - m_Room->size().y;
        const float wanted = around + eng::measure(contents.object(), eng::Axis::Vertical).preferred;
        const float height = std::clamp(wanted, m_Least, m_Most + Stretch());
        if (std::abs(height - Panel().size().y) > 0.5f)
            Panel().setSize(eng::Axis::Vertical, height);
    }
    /// The height that its anchors give it: it follows the window's.
    float Stretch() const
    {
        const eng::Rectangle* parent = Panel().parent();
        return parent ? (Panel().anchorMax().y - Panel().anchorMin().y) * parent->size().y : 0;
    }
    eng::Rectangle& Panel() const { return eng::Rectangle::require(object()); }
};

} // namespace Corvane
