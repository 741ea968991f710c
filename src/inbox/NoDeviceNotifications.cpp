#include "core/LogOnce.h"
#include "framework/RegisterService.h"
#include "inbox/IDeviceNotificationService.h"

namespace Corvane {
namespace {

/// Stands in for the device's notices, which don't exist yet: none is ever shown.
class NoDeviceNotifications final : public IDeviceNotificationService {
    void CreateNotification(const NotificationSettingId&, eng::DateTime) override { m_Tell(); }
    void CancelNotifications(const NotificationSettingId&) override { }

    LogOnce m_Tell{"DeviceNotificationService isn't built yet: the device shows no notices"};
};

const RegisterService<NoDeviceNotifications> Registered("DeviceNotificationService");

} // namespace
} // namespace Corvane
