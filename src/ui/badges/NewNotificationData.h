#pragma once

#include "ui/badges/INewNotificationService.h"
#include "userdata/DataModule.h"

namespace Corvane {

class NewNotificationData final : public DataModule {
    DESCRIBED(NewNotificationData, DataModule)
public:
    FIELD(std::vector<NewNotificationSettingID>, m_SavedNotifications); // once for each new thing

    SavedSlot Slot() const override { return {"NewNotification", 1}; }
};

} // namespace Corvane
