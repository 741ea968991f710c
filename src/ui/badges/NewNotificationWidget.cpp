#include "ui/badges/NewNotificationWidget.h"

#include "framework/IContext.h"
#include "ui/badges/INewNotificationService.h"

#include <algorithm>

namespace Corvane {

void NewNotificationWidget::Initialize(IContext& context)
{
    m_NotificationService = context.Services().Require<INewNotificationService>();
}

void NewNotificationWidget::OnShow(bool)
{
    Follow(m_NotificationService->Changed, {this, &NewNotificationWidget::Refresh});
    if (m_RemoveOnShow)
        RemoveNotification();
}

void NewNotificationWidget::SetNotification(const NewNotificationSettingID& id)
{
    m_NotificationSettings = {id};
    Refresh();
}

void NewNotificationWidget::RemoveNotification()
{
    for (const NewNotificationSettingID& id : m_NotificationSettings)
        m_NotificationService->RemoveNotification(id);
}

void NewNotificationWidget::Refresh()
{
    m_Notification->setActive(std::any_of(m_NotificationSettings.begin(), m_NotificationSettings.end(),
        [this](const auto& id) { return m_NotificationService->HasNotification(id); }));
}

} // namespace Corvane
