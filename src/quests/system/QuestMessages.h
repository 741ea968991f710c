#pragma once

#include "core/Messages.h"
#include "quests/system/QuestIds.h"

namespace Corvane::QuestMessages {

/// How many days the player has played since the vendor's period began.
inline const MessageChannel<const QuestSystemVendorSettingId&, int> VENDOR_LOGIN_UNIQUE_DAYS(
    "VENDOR_LOGIN_UNIQUE_DAYS", 11);
/// A day on which the player plays has begun: how many days in a row he has played now.
inline const MessageChannel<int> DAY_PLAYED("DAY_PLAYED", 15);
/// Its goals are reached; the reward still waits.
inline const MessageChannel<const QuestSettingsId&> QUEST_FINISHED("QUEST_FINISHED", 14);

} // namespace Corvane::QuestMessages
