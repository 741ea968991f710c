#include "events/hub/EventTileWidget.h"

#include "core/ui/ImageExtensions.h"
#include "events/calendar/EventCalendarService.h"
#include "events/calendar/EventCalendarSettings.h"

namespace Corvane {

void EventTileWidget::Show(const EventCalendarInfo& event, eng::DateTime now)
{
    const bool isOpen = event.IsUnlocked && !event.IsUpcoming(now);
    m_Event = event;
    m_Face->setHue(isOpen && event.Type.IsValid() ? event.Type->GroupHue : "stone");
    m_Name->SetText(event.GetTitle());
    eng::detach(LoadSprite(m_Icon, event.Banner.isEmpty() ? event.Icon : event.Banner));
    m_TimeGroup->setActive(event.IsUnlocked);
    m_Timer->SetEndTime(event.IsUpcoming(now) ? event.Start : event.End);
    m_Fact->SetText(event.IsUnlocked ? event.Fact : event.Unlock);
    m_LockGroup->setActive(!event.IsUnlocked);
    m_Notification->setActive(isOpen && (event.HasNotification || event.IsNew));
    m_Button->SetListener({this, &EventTileWidget::Open});
}

void EventTileWidget::Open()
{
    Service<EventCalendarService>().Open(m_Event);
}

} // namespace Corvane
