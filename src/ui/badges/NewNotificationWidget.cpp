#include "ui/badges/NewNotificationWidget.h"

#include "framework/IContext.h"
#include "ui/badges/INewNotificationService.h"

#include <algorithm>

namespace Corvane {

void NewNotificationWidget::OnShow(bool)
{
    Follow(Service<INewNotificationService>().Changed, {this, &NewNotificationWidget::Refresh});
}

void NewNotificationWidget::SetNotification(const NewNotificationSettingID& id)
{
    m_NotificationSettings = {id};
    Refresh();
}

void NewNotificationWidget::RemoveNotification()
{
    for (const NewNotificationSettingID& id : m_NotificationSettings)
        Service<INewNotificationService>().RemoveNotification(id);
}

bool NewNotificationWidget::IsNew() const
{
    return std::any_of(m_NotificationSettings.begin(), m_NotificationSettings.end(),
        [this](const auto& id) { return Service<INewNotificationService>().HasNotification(id); });
}

void NewNotificationWidget::Refresh()
{
    while (m_RemoveOnShow && IsNew())
        RemoveNotification();
    m_Notification->setActive(IsNew());
}

} // namespace Corvane
