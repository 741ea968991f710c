#pragma once

#include "abilities/AbilityIds.h"
#include "battle/BattleIds.h"

namespace Corvane {

class GameAttackActionAgent;
class IContext;
class UnitInventoryItem;

/// What a weapon or a hero does to a crowd if a battle began now: all barrels, pulses, pierced enemies,
/// blasts and critical hits count. An estimate, by which players compare weapons and upgrades. 0 for who
/// doesn't attack.
double GetDamageASecond(IContext& context, const UnitInventoryItem& card, int levelsAbove = 0);
/// The same for one attack of somebody who is ready for battle.
double GetDamageASecond(
    GameAttackActionAgent& agent, const AttackActionSettingId& attack, const AttributeSettingId& cooldown);
/// What one hit of an attack that this card's shots can set off takes, with all its pulses.
double GetDamageOfHit(IContext& context, const UnitInventoryItem& card, const AttackActionSettingId& attack);
/// What a bonus to that attribute still adds to each hit, of what it would add alone: all bonuses act on the
/// same base. 1 for those that don't change damage.
double GetShareOfBonus(IContext& context, const UnitInventoryItem& card, const AttributeSettingId& bonus);

} // namespace Corvane
