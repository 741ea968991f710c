#include "events/arena/ArenaElementGroupWidget.h"

#include "abilities/attributes/ElementSetting.h"
#include "events/IEventeryService.h"
#include "events/arena/ArenaEventBehaviour.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void ArenaElementGroupWidget::OnShow(bool)
{
    if (!m_EventSettingId.IsEmpty())
        Show(m_EventSettingId);
}

void ArenaElementGroupWidget::Show(const EventeryEventSettingId& event)
{
    std::vector<ElementSettingId> elements;
    if (const auto* arena = Service<IEventeryService>().GetBehaviour<ArenaEventBehaviour>(event))
        elements = arena->GetPossibleElements();
    if (elements.empty())
        elements = Settings<ElementSettingCollection>().GetAllSettingIds();
    std::erase_if(elements, [](const ElementSettingId& element) { return element->Icon.isEmpty(); });
    const auto icons
        = PopulateChildWidgets(*m_Content, *m_Element, elements.size(), Widgets(), Surplus::Hide);
    for (size_t i = 0; i < icons.size(); ++i)
        icons[i]->SetElement(elements[i]);
}

} // namespace Corvane
