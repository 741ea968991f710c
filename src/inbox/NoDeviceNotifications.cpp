#include "engine/base/Log.h"
#include "framework/RegisterService.h"
#include "inbox/IDeviceNotificationService.h"

namespace Corvane {
namespace {

/// Stands in for the device's notices, which don't exist yet: none is ever shown.
class NoDeviceNotifications final : public IDeviceNotificationService {
    void CreateNotification(const NotificationSettingId&, eng::DateTime) override
    {
        if (!std::exchange(m_Told, true))
            eng::logInfo("DeviceNotificationService isn't built yet: the device shows no notices");
    }
    void CancelNotifications(const NotificationSettingId&) override { }
    bool m_Told = false;
};

const RegisterService<NoDeviceNotifications> Registered("DeviceNotificationService");

} // namespace
} // namespace Corvane
