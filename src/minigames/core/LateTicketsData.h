#pragma once

#include "inventory/InventoryItemCreateData.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// Tickets that were bought in time, and came when their game was over: the store may take days. They wait
/// for its next run.
class LateTicketsData final : public DataModule {
    DESCRIBED(LateTicketsData, DataModule)
public:
    FIELD(ItemList, m_Tickets);

    SavedSlot Slot() const override { return {"LateTickets", 1}; }

    int GetCount(const ItemSettingsID& ticket) const
    {
        int count = 0;
        for (const InventoryItemCreateData& late : m_Tickets)
            count = AddCounts(count, late.Sid == ticket ? late.Count : 0);
        return count;
    }
    void Forget(const ItemSettingsID& ticket) // they are like all others from now on
    {
        if (std::erase_if(m_Tickets, [&](const InventoryItemCreateData& late) { return late.Sid == ticket; })
            > 0)
            MarkAsDirty();
    }
};

} // namespace Corvane
