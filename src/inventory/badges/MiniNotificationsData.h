#pragma once

#include "userdata/DataModule.h"

namespace Corvane {

/// The things of one category that players haven't seen.
struct MiniNotificationInfo {
    DESCRIBED(MiniNotificationInfo)
    FIELD(int, ID) = 0;
    FIELD(std::vector<int>, SubIds);
};

class MiniNotificationsData final : public DataModule {
    DESCRIBED(MiniNotificationsData, DataModule)
public:
    FIELD(std::vector<MiniNotificationInfo>, m_MiniNotifications); // only those with any
    FIELD(std::vector<int>, m_NewInventoryItems); // unique ids

    SavedSlot Slot() const override { return {"Notif", 1}; }

    const MiniNotificationInfo* Find(int category) const
    {
        const auto found = std::ranges::find(m_MiniNotifications, category, &MiniNotificationInfo::ID);
        return found == m_MiniNotifications.end() ? nullptr : &*found;
    }
};

} // namespace Corvane
