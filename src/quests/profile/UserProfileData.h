#pragma once

#include "inventory/IItemSettings.h"
#include "quests/profile/IUserProfileService.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// The name and the look that the player has chosen.
class UserProfileData final : public DataModule {
    DESCRIBED(UserProfileData, DataModule)
public:
    FIELD(std::string, m_Name);
    FIELD(ItemSettingsID, m_IconId);
    FIELD(ItemSettingsID, m_AvatarFrameId);
    FIELD(ItemSettingsID, m_NameFrameId);
    FIELD(ItemSettingsID, m_NameTextColorId);
    FIELD(std::vector<ItemSettingsID>, m_Seen); // they bear no badge any more

    SavedSlot Slot() const override { return {"Profile", 1}; }

    ItemSettingsID& Worn(ProfilePart part)
    {
        return *std::array{
            &m_IconId, &m_AvatarFrameId, &m_NameFrameId, &m_NameTextColorId}[static_cast<size_t>(part)];
    }
};

} // namespace Corvane
