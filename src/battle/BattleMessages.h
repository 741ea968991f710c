#pragma once

#include "core/Messages.h"
#include "settings/SettingIds.h"

namespace Corvane::BattleMessages {

/// The kind of enemy; the number of the attack that killed it, and whether the player had aimed that.
inline const MessageChannel<const EnemySettingId&, int, bool> ENEMY_KILLED("ENEMY_KILLED", 20);

} // namespace Corvane::BattleMessages
