#include "engine/base/Log.h"
#include "framework/RegisterService.h"
#include "ui/badges/INewNotificationService.h"

namespace Corvane {
namespace {

/// Keeps no badges yet: it says once that somebody wanted one.
class NewNotificationService final : public INewNotificationService {
    void AddNotification(const NewNotificationSettingID&) override
    {
        if (!m_Told)
            eng::logInfo("NewNotificationService isn't built yet: badges don't appear");
        m_Told = true;
    }
    void RemoveNotification(const NewNotificationSettingID&) override { }
    bool HasNotification(const NewNotificationSettingID&) const override { return false; }

    bool m_Told = false;
};

const RegisterService<NewNotificationService> Registered;

} // namespace
} // namespace Corvane
