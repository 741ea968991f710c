#pragma once

#include "core/Deadline.h"
#include "userdata/DataModule.h"

namespace Corvane {

class RaidData final : public DataModule {
    DESCRIBED(RaidData, DataModule)
public:
    FIELD(Deadline, m_FreeResetTimer); // UTC: when the prices of raids begin anew

    SavedSlot Slot() const override { return {"RaidData", 1}; }
};

} // namespace Corvane
