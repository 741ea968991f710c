#pragma once

#include "castle/campaign/CastleSetting.h"
#include "core/Messages.h"

namespace Corvane {

struct BattleCombatTotals;
struct MatchData;

namespace BattleMessages {

/// The run is about to be prepared: who adds to the strength of the player's side gets it ready now.
inline const MessageChannel<StageDifficulty> BATTLE_STARTED("BATTLE_STARTED", 53);

/// The kind of enemy; the number of the attack that killed it, and whether the player had aimed that.
inline const MessageChannel<const EnemySettingId&, int, bool> ENEMY_KILLED("ENEMY_KILLED", 20);

/// All of a wave have been sent; its number counts from 1.
inline const MessageChannel<int> WAVE_ENDED("WAVE_ENDED", 25);

/// Won or lost, with what came of it; before the player sees the result.
inline const MessageChannel<const MatchData&, bool, const BattleCombatTotals&> GameplayBattleCompleted(
    "GameplayBattleCompleted", 15);
/// The player sees the victory.
inline const MessageChannel<> BATTLE_WON("BATTLE_WON", 17);

} // namespace BattleMessages
} // namespace Corvane
