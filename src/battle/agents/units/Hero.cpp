/*
 * Fires a unit's main attack from where it stands. The cooldown is held back only if something was
 * really attacked and the setting wants it to wait for the hits.
 */
#include "battle/agents/units/Hero.h"

#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/enemies/EnemyBase.h"

namespace Corvane {

bool Hero::OnCooldown(float timeAfterFromCooldown)
{
    const AttackActionSettingId& attack = UnitSetting().AttackActionId;
    AttackData data;
    data.WantedTargetingPosition = data.FirePosition = GetPosition();
    data.SimulationTime = timeAfterFromCooldown;
    data.Muzzle = Muzzle();
    data.KeepsTarget = IsDrawn();
    if (!AttackActionAgent().Attacks().Attack(attack, data, *this))
        return false;
    if (AttackActionAgent().GetActionItem(attack)->Setting.UseCooldownAfterHitCount)
        BlockCooldownWhileItHits();
    return true;
}

void Hero::AttackOnTarget(const EnemyBase* target)
{
    ShowShot();
    // Without a target it faces straight ahead, along z.
    TurnTo(target ? target->GetPosition() - GetPosition() : eng::Vec3(0, 0, 1));
}

} // namespace Corvane
