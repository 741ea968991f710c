/*
 * Shows an element's icon and remembers the element, so that Explain can later build the tooltip
 * from it.
 */
#include "abilities/attributes/ElementWidget.h"

#include "abilities/attributes/ElementSetting.h"
#include "core/ui/ImageExtensions.h"

namespace Corvane {

void ElementWidget::SetElement(const ElementSettingId& element)
{
    m_Element = element;
    const bool isShown = element.IsValid() && !element->Icon.isEmpty();
    object().setActive(isShown);
    // Nobody waits for the load: SetElement doesn't report when the sprite has arrived.
    if (isShown)
        eng::detach(LoadSprite(object().get<eng::Image>(), element->Icon));
}

TooltipScreenSceneryData ElementWidget::Explain() const
{
    TooltipScreenSceneryData told;
    if (!m_Element.IsValid())
        return told;
    told.Icon = m_Element->Icon;
    told.Title = m_Element->Description.GetTranslation();
    told.Text = m_Text.GetTranslation();
    return told;
}

} // namespace Corvane
