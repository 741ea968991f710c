#pragma once

#include "core/Deadline.h"
#include "inventory/ClaimedSteps.h"
#include "inventory/InventoryItemCreateData.h"
#include "userdata/DataModule.h"

namespace Corvane {

class ArenaUserData final : public DataModule {
    DESCRIBED(ArenaUserData, DataModule)
public:
    FIELD(int, DailyPlayedCount) = 0; // battles of this day
    FIELD(ClaimedSteps<StepPlaces>, ClaimedRewards); // of this day
    FIELD(Deadline, m_DailyEndTime); // by the player's clock
    FIELD(ItemList, LateRewards); // of the last day: the player has them and doesn't know it
    FIELD(bool, IsPromoted) = false; // the same
    FIELD(int, PromotionRank) = -1; // where to; -1: to where the player stands
    FIELD(ItemList, PromotionRewards);
    FIELD(eng::DateTime, m_LastGeneratedTicketTime); // UTC; the smallest: there is no room for another

    SavedSlot Slot() const override { return {"Arena", 1}; }
};

} // namespace Corvane
