#pragma once

#include "ui/UiIds.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// A badge that shows while any of its kinds of things is new.
class NewNotificationWidget final : public ScreenWidget {
    DESCRIBED(NewNotificationWidget, ScreenWidget)
    FIELD(std::vector<NewNotificationSettingID>, m_NotificationSettings);
    FIELD(eng::Handle<eng::Object>, m_Notification);
    FIELD(bool, m_RemoveOnShow) = false; // who sees this has looked

public:
    void SetNotification(const NewNotificationSettingID& id);
    void RemoveNotification(); // the player has looked

private:
    void OnShow(bool isOnTop) override;
    bool IsNew() const;
    void Refresh();
};

} // namespace Corvane
