#pragma once

#include "device/DeviceIds.h"
#include "engine/data/DateTime.h"
#include "userdata/DataModule.h"

namespace Corvane {

struct DeviceNotificationUserData {
    DESCRIBED(DeviceNotificationUserData)
    FIELD(NotificationSettingId, Id);
    FIELD(eng::DateTime, End); // local
    FIELD(int, SysId) = -1; // the device's
};

/// The reminders that wait on the device, and whether the player wants any.
class NotificationsData final : public DataModule {
    DESCRIBED(NotificationsData, DataModule)
public:
    FIELD(bool, IsEnabled, eng::storedAs("E")) = true;
    FIELD(std::vector<DeviceNotificationUserData>, m_Notifications);

    SavedSlot Slot() const override { return {"DevNotif", 1}; }
};

} // namespace Corvane
