#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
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

class NewNotificationService final : public INewNotificationService, public IStarteableWithContext {
    void OnStart(IContext& context) override { m_Data = context.UserData().Require<NewNotificationData>(); }

    void AddNotification(const NewNotificationSettingID& id) override
    {
        if (!id.IsValid())
            return;
        m_Data->m_SavedNotifications.push_back(id);
        m_Data->Save();
        Changed.tell();
    }
    void RemoveNotification(const NewNotificationSettingID& id) override
    {
        auto& saved = m_Data->m_SavedNotifications;
        const auto found = std::find(saved.begin(), saved.end(), id);
        if (found == saved.end())
            return;
        saved.erase(found);
        m_Data->Save();
        Changed.tell();
    }
    bool HasNotification(const NewNotificationSettingID& id) const override
    {
        const auto& saved = m_Data->m_SavedNotifications;
        return std::find(saved.begin(), saved.end(), id) != saved.end();
    }

    NewNotificationData* m_Data = nullptr;
};

const RegisterService<NewNotificationService> Registered;

} // namespace
} // namespace Corvane
