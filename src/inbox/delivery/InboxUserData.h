#pragma once

#include "inbox/delivery/InboxMessage.h"
#include "userdata/DataModule.h"

#include <algorithm>

namespace Corvane {

class InboxUserData final : public DataModule {
    DESCRIBED(InboxUserData, DataModule)
public:
    FIELD(std::vector<InboxReadState>, m_Inboxes);

    const InboxReadState* Find(const std::string& inboxId) const
    {
        const auto found = std::ranges::find(m_Inboxes, inboxId, &InboxReadState::InboxId);
        return found == m_Inboxes.end() ? nullptr : &*found;
    }
    void Replace(InboxReadState state) // or add it
    {
        const auto old = std::ranges::find(m_Inboxes, state.InboxId, &InboxReadState::InboxId);
        if (old == m_Inboxes.end())
            m_Inboxes.push_back(std::move(state));
        else
            *old = std::move(state);
        MarkAsDirty();
    }

    SavedSlot Slot() const override { return {"Inbox", 1}; }
};

} // namespace Corvane
