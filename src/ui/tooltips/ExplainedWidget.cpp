/*
 * Answers a click with a tooltip: ShowExplanation() takes the content from Explain(), drops it if
 * empty and passes it to Tell().
 */
#include "ui/tooltips/ExplainedWidget.h"

#include "ui/tooltips/Tooltip.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

namespace {

bool LiesOnButton(const eng::Object& object)
{
    // Parents count too, and so does a button that has just clicked, even if it is no longer
    // interactable.
    for (const eng::Object* at = &object; at; at = at->parent())
        if (const auto* button = at->get<GuiButton>();
            button && (button->isInteractable() || button->HasJustClicked()))
            return true;
    return false;
}

} // namespace

void ExplainedWidget::pointerClicked(eng::PointerData& pointer)
{
    if (pointer.isDragging || (!eng::is<eng::PointerDownHandler>(this) && LiesOnButton(object())))
        return;
    ShowExplanation();
}

void ExplainedWidget::ShowExplanation()
{
    TooltipScreenSceneryData told = Explain();
    if (told.Title.empty() && told.Text.empty() && told.Rewards.empty() && told.Item.Sid.IsEmpty())
        return;
    // An heir may name another anchor in Explain(); the widget itself is the fallback.
    if (!told.Anchor)
        told.Anchor = &eng::Rectangle::require(object());
    Tell(std::move(told));
}

void ExplainedWidget::Tell(TooltipScreenSceneryData told)
{
    ShowTooltip(Context(), std::move(told));
}

} // namespace Corvane
