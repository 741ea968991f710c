#pragma once

#include "inventory/IItemSettings.h"
#include "settings/GuidReference.h"

namespace Corvane {

/// A kind of news about single things, such as "a new jewel". Items of some kinds raise it by themselves.
struct MiniNotification {
    DESCRIBED(MiniNotification)
    FIELD(int, m_ID) = 0; // by which pages name it
    FIELD(AudioActionSettingsId, Sound); // whenever something of it comes
    FIELD(std::vector<int>, ItemCategories); // of ItemCategory: all their kinds
    FIELD(std::vector<ItemSettingsID>, Items); // single kinds
};

class MiniNotificationSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(MiniNotificationSettings, SettingObject)
public:
    FIELD(std::vector<MiniNotification>, m_MiniNotifications);

    const MiniNotification* GetCategory(int id) const // none for an unknown one
    {
        const auto found = std::ranges::find(m_MiniNotifications, id, &MiniNotification::m_ID);
        return found == m_MiniNotifications.end() ? nullptr : &*found;
    }
    /// What a new item of that kind raises; may be none.
    const MiniNotification* GetNotificationOf(const ItemSettingsID& item) const
    {
        const auto found = std::ranges::find_if(m_MiniNotifications, [&](const MiniNotification& kind) {
            return std::ranges::count(kind.Items, item) > 0
                || (item.IsValid() && std::ranges::count(kind.ItemCategories, item->Category()) > 0);
        });
        return found == m_MiniNotifications.end() ? nullptr : &*found;
    }
};

} // namespace Corvane
