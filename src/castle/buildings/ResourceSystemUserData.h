#pragma once

#include "engine/data/DateTime.h"
#include "settings/SettingsID.h"
#include "userdata/DataModule.h"

namespace Corvane {

class ResourcesVendorSetting;
using ResourcesVendorSettingId = SettingsID<ResourcesVendorSetting>;

ENUMERATION(ResourceVendorState, None, Locked, Build, Building, Active)

/// How one building stands. Times are UTC.
struct ResourceVendorData {
    DESCRIBED(ResourceVendorData)
    FIELD(ResourcesVendorSettingId, m_VendorId);
    FIELD(ResourceVendorState, m_State) = ResourceVendorState::Locked;
    FIELD(int, m_VendorLevel) = 1;
    FIELD(bool, m_UpgradeInProgress) = false;
    FIELD(eng::DateTime, m_TimeLeft); // when it's built, or the upgrade done
    FIELD(int, m_Ready) = 0; // pieces that wait for the player
    FIELD(eng::DateTime, m_NextTime); // when the next one joins them. The smallest: none is made
};

class ResourceSystemUserData final : public DataModule {
    DESCRIBED(ResourceSystemUserData, DataModule)
public:
    FIELD(std::vector<ResourceVendorData>, m_Vendors);

    SavedSlot Slot() const override { return {"ResourceSystemUserData", 1}; }
};

} // namespace Corvane
