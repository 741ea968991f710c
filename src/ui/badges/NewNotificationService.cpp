#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/badges/INewNotificationService.h"
#include "ui/badges/NewNotificationSetting.h"
#include "userdata/DataModule.h"

#include <algorithm>

namespace Corvane {
namespace {

class NewNotificationData final : public DataModule {
    DESCRIBED(NewNotificationData, DataModule)
public:
    FIELD(std::vector<NewNotificationSettingID>, m_SavedNotifications); // once for each new thing

    SavedSlot Slot() const override { return {"NewNotification", 1}; }
};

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
