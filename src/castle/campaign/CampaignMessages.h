#pragma once

#include "castle/CastleIds.h"
#include "castle/campaign/StageStars.h"
#include "core/Messages.h"

namespace Corvane::CampaignMessages {

inline const MessageChannel<> BATTLE_END_DOUBLE_REWARD("BATTLE_END_DOUBLE_REWARD", 18);
/// A victory: with all three stars, and the share of the wall's health that was left.
inline const MessageChannel<const StageSettingId&, bool, float> FINISH_STAGE("FINISH_STAGE", 21);
/// The stage that was won, and the one that it opened.
inline const MessageChannel<const StageSettingId&, const StageSettingId&> NEW_STAGE_UNLOCKED(
    "NEW_STAGE_UNLOCKED", 22);
inline const MessageChannel<StageClearRewardType> STAGE_CHEST_OPENED("STAGE_CHEST_OPENED", 34);
inline const MessageChannel<> VISIT_CASTLE("VISIT_CASTLE", 43); // its page is shown
inline const MessageChannel<> CASTLE_UPGRADED("CASTLE_UPGRADED", 47);

} // namespace Corvane::CampaignMessages
