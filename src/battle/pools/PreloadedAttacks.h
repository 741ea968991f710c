#pragma once

#include "battle/BattleIds.h"

#include <vector>

namespace Corvane {

class IContext;
class ProjectileAttackActionSetting;

/// The attack and those that it can set off, each once. Left out are those that only a bonus switches on:
/// whoever gives the bonus loads them.
std::vector<const ProjectileAttackActionSetting*> GetPreloadedAttacks(const AttackActionSettingId& attack);

/// Whether templates for slow devices are wanted.
bool IsSlowDevice(IContext& context);

} // namespace Corvane
