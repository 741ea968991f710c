#pragma once

#include "inventory/InventoryItemCreateData.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// Tickets that no end of their game turns into something else, until the player has opened its next run.
/// They were bought in time and came when it was over (the store may take days), came before the player had
/// looked at the run that is on, or by a clock that may have been late.
class LateTicketsData final : public DataModule {
    DESCRIBED(LateTicketsData, DataModule)
public:
    FIELD(ItemList, m_Tickets);

    SavedSlot Slot() const override { return {"LateTickets", 1}; }

    void Add(const InventoryItemCreateData& tickets)
    {
        const auto late = std::ranges::find(m_Tickets, tickets.Sid, &InventoryItemCreateData::Sid);
        if (late == m_Tickets.end())
            m_Tickets.push_back(tickets);
        else
            late->Count = AddCounts(late->Count, tickets.Count);
        MarkAsDirty(); // with what has brought them
    }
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
