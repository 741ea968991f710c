#pragma once

#include "core/Locatable.h"
#include "device/DeviceIds.h"
#include "engine/data/DateTime.h"

namespace Corvane {

/// Notices that the device shows while the game is closed.
class IDeviceNotificationService : public virtual Locatable {
public:
    virtual void CreateNotification(const NotificationSettingId& id, eng::DateTime utc) = 0;
    virtual void CancelNotifications(const NotificationSettingId& id) = 0; // all that wait
};

} // namespace Corvane
