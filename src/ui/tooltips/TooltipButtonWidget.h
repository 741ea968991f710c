#pragma once

#include "ui/LocalizedTermId.h"
#include "ui/tooltips/ExplainedWidget.h"

namespace Corvane {

/// Explains what it stands on, wherever that has no widget to do so.
class TooltipButtonWidget : public ExplainedWidget {
    DESCRIBED(TooltipButtonWidget, ExplainedWidget)
    FIELD(LocalizedTermId, m_Title);
    FIELD(LocalizedTermId, m_Text);
    FIELD(InventoryItemCreateData, m_Item); // instead of the texts

public:
    void SetTitle(const LocalizedTermId& title) { m_Title = title; }

private:
    TooltipScreenSceneryData Explain() const override
    {
        TooltipScreenSceneryData told;
        told.Title = m_Title.GetTranslation();
        told.Text = m_Text.GetTranslation();
        told.Item = m_Item;
        return told;
    }
};

} // namespace Corvane
