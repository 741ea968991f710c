#pragma once

#include "core/Locatable.h"
#include "device/DeviceIds.h"
#include "engine/data/DateTime.h"

namespace Corvane {

/// Reminders that the device shows while the game is closed.
class IDeviceNotificationService : public virtual Locatable {
public:
    virtual void CreateNotification(const NotificationSettingId& id, eng::DateTime utc) = 0;
    virtual void CancelNotifications(const NotificationSettingId& id) = 0; // all that wait
    virtual bool IsNotificationPlanned(const NotificationSettingId& id) const = 0;

    virtual bool IsEnabled() const = 0; // the player wants them, and the device allows it
    virtual void SetNotificationState(bool enabled) = 0;
};

} // namespace Corvane
