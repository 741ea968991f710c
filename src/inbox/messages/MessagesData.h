#pragma once

#include "engine/data/DateTime.h"
#include "inbox/messages/MessageSettings.h"
#include "userdata/DataModule.h"

#include <algorithm>

namespace Corvane {

/// 1 for yes: stored as the parts of one vector.
struct MessageMarks {
    DESCRIBED(MessageMarks)
    FIELD(int, IsSeen, eng::storedAs("x")) = 0;
    FIELD(int, IsCollected, eng::storedAs("y")) = 0; // its reward
    FIELD(int, IsExpired, eng::storedAs("z")) = 0;
};

/// A message that has arrived.
struct MessageData {
    DESCRIBED(MessageData)
    FIELD(MessageSettingId, m_MessageSettingId);
    FIELD(MessageMarks, Data);
    FIELD(bool, m_RewardEligible) = false;
    FIELD(eng::DateTime, m_ActivatedAtUtc);
    FIELD(eng::DateTime, m_ExpiresAtUtc);
};

class MessagesData final : public DataModule {
    DESCRIBED(MessagesData, DataModule)
public:
    /// For good, also of messages that this version of the game doesn't have: where it does, their gifts
    /// would be given again.
    FIELD(std::vector<MessageData>, m_MessageData);

    MessageData* Find(const MessageSettingId& id) // none before its first arrival
    {
        const auto found = std::ranges::find(m_MessageData, id, &MessageData::m_MessageSettingId);
        return found == m_MessageData.end() ? nullptr : &*found;
    }

    SavedSlot Slot() const override { return {"newsData", 1}; }
};

} // namespace Corvane
