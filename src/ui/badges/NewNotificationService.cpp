#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/badges/NewNotificationData.h"
#include "ui/badges/NewNotificationSetting.h"

#include <algorithm>

namespace Corvane {
namespace {

class NewNotificationService final : public INewNotificationService, public UsesContext {
    void AddNotification(const NewNotificationSettingID& id) override
    {
        if (!id.IsValid())
            return;
        Data().m_SavedNotifications.push_back(id);
        Data().Save();
        Changed.tell();
    }
    void RemoveNotification(const NewNotificationSettingID& id) override
    {
        auto& saved = Data().m_SavedNotifications;
        const auto found = std::find(saved.begin(), saved.end(), id);
        if (found == saved.end())
            return;
        saved.erase(found);
        Data().Save();
        Changed.tell();
    }
    bool HasNotification(const NewNotificationSettingID& id) const override
    {
        const auto& saved = Data().m_SavedNotifications;
        return std::find(saved.begin(), saved.end(), id) != saved.end();
    }

    NewNotificationData& Data() const { return UserData<NewNotificationData>(); }
};

const RegisterService<NewNotificationService> Registered;

} // namespace
} // namespace Corvane
