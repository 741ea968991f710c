/*
 * Opens a tooltip when its object is clicked. Initialize() stores the context that ShowTooltip()
 * needs, and each click gathers the translated texts, the item and the anchor afresh.
 */
#include "core/Lifecycle.h"
#include "engine/ui/PointerHandlers.h"
#include "ui/LocalizedTermId.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/tooltips/Tooltip.h"

namespace Corvane {

/// Explains what it stands on: an icon, a number, a word. Players touch it.
class TooltipButtonWidget final : public ScreenWidget,
                                  public IInitializeWithContext,
                                  public eng::PointerClickHandler {
    DESCRIBED(TooltipButtonWidget, ScreenWidget)
    FIELD(LocalizedTermId, m_Title);
    FIELD(LocalizedTermId, m_Text);
    FIELD(InventoryItemCreateData, m_Item); // instead of the texts
    // Null until Initialize() has run; clicks before that are ignored.
    IContext* m_Context = nullptr;

    void Initialize(IContext& context) override { m_Context = &context; }
    void pointerClicked(eng::PointerData& pointer) override
    {
        if (pointer.isDragging || !m_Context || LiesOnButton(object()))
            return;
        TooltipScreenSceneryData told;
        // Translated at the click, so the panel gets the text as it is at that moment.
        told.Title = m_Title.GetTranslation();
        told.Text = m_Text.GetTranslation();
        told.Item = m_Item;
        told.Anchor = &eng::Rectangle::require(object());
        ShowTooltip(*m_Context, std::move(told));
    }
};

} // namespace Corvane
