#pragma once

#include "castle/buildings/ResourcesVendorSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

ENUMERATION(ResourceVendorState, None, Locked, Build, Building, Active)

/// A building whose pieces were only counted.
struct OldResourceVendorData {
    DESCRIBED(OldResourceVendorData)
    FIELD(ResourcesVendorSettingId, m_VendorId);
    FIELD(ResourceVendorState, m_State) = ResourceVendorState::Locked;
    FIELD(int, m_VendorLevel) = 1;
    FIELD(bool, m_UpgradeInProgress) = false;
    FIELD(eng::DateTime, m_TimeLeft);
    FIELD(int, m_Ready) = 0;
    FIELD(eng::DateTime, m_NextTime); // the smallest: none is made
};

/// The buildings as the first versions of the game saved them; only read, to make ResourceSystemUserData.
class OldResourceSystemUserData final : public DataModule {
    DESCRIBED(OldResourceSystemUserData, DataModule)
public:
    FIELD(std::vector<OldResourceVendorData>, m_Vendors);

    SavedSlot Slot() const override { return {"ResourceSystemUserData", 1}; }
};

} // namespace Corvane
