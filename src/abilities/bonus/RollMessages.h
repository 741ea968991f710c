#pragma once

#include "abilities/AbilityIds.h"
#include "core/Messages.h"

namespace Corvane::RollMessages {

inline const MessageChannel<> DICE_REROLLED("DiceRerolled", 26); // new cards were bought in a battle
inline const MessageChannel<const BonusAbilitySettingId&> BONUS_ABILITY_USED("BONUS_ABILITY_USED", 28);
inline const MessageChannel<const BonusAbilitySettingId&> EXCLUSIVE_CARD_SHOWN("EXCLUSIVE_CARD_SHOWN", 29);

} // namespace Corvane::RollMessages
