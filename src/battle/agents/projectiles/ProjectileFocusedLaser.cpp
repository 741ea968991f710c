/*
 * Keeps the spawn index and damage multiplier of one main target, by which StrikeTarget tells it
 * from others on the line; UpdateTarget therefore has to come before AttackTarget.
 */
#include "battle/agents/projectiles/ProjectileFocusedLaser.h"

#include "battle/agents/enemies/EnemyBase.h"

namespace Corvane {

void ProjectileFocusedLaser::UpdateTarget(const EnemyBase& target, eng::Vec3 muzzle)
{
    m_PrimaryTargetSpawnIndex = target.GetSpawnIndex();
    SetMuzzle(muzzle);
    SetEnd(target.GetPosition());
    Emitter().SetEnable(true);
}

void ProjectileFocusedLaser::AttackTarget(float targetDamageMultiplier)
{
    // Stored before the strike, because StrikeTarget reads it.
    m_PrimaryTargetDamageMultiplier = targetDamageMultiplier;
    Emitter().PlayBeam();
    Strike();
}

void ProjectileFocusedLaser::StrikeTarget(IEnemyTarget& target, eng::Vec3 hitPosition, eng::Vec3 direction)
{
    const bool isPrimary = target.GetSpawnIndex() == m_PrimaryTargetSpawnIndex;
    HitEnemy(target, hitPosition, direction,
        isPrimary ? std::optional(m_PrimaryTargetDamageMultiplier) : std::nullopt);
}

void ProjectileFocusedLaser::EndAttack()
{
    Hide();
    // The attack that follows begins at the far end of the beam.
    EndOfLife(EndEffect::Hidden, End(), 0, End());
}

} // namespace Corvane
